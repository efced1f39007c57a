#pragma once

#include "game/events/race/UIPopupRanking.h"

// The race is over: the player's place, what it brings, and all thirty on one picture.
class UIPopupRankingEnd : public UIPopupBase {
    COMPONENT(UIPopupRankingEnd, UIPopupBase)

public:
    void Init();

private:
    Routine Celebrate();
    Routine Take();
    void OnClickOK();
    void OnClickCheckRank();

    Ref<SceneObject> photo, podium, others, shelf, take, list, flash;
    Ref<UIRaceRunner> me;
    Ref<UIRewardRow> prize;
    std::optional<CloseBan> ban;
    GoodsDisplaysAbovePopups counters;
};

#pragma once

#include "engine/scene/Answer.h"
#include "game/events/race/UIPopupRanking.h"

// An honest question: before the player leaves the race, or gets other wishes, he sees what he gives up for it.
class UIPopupRankingAsk : public UIPopupBase {
    COMPONENT(UIPopupRankingAsk, UIPopupBase)

public:
    static Answer<bool> WantsToLeave();
    static Answer<bool> WantsOtherWishes();

private:
    template <class Fill>
    static Answer<bool> Ask(Fill fill);
    void ShowWhatGoes();
    void ShowWishes();
    void Destroyed() override;
    void OnClickYes();

    Ref<SceneObject> leave, others;
    Answer<bool> said;
};

#pragma once

#include "engine/scene/Callback.h"
#include "game/economy/UIRewardRow.h"
#include "game/town/InteractionObject.h"
#include "game/town/SpotRewardInfoManager.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Watcher.h"

// A place in the town where a small gift may lie. Its object's name is what it's saved under.
class SpotRewardPoint : public InteractionObject {
    COMPONENT(SpotRewardPoint, InteractionObject)

public:
    int day = 1; // of the story, from which on the player gets there

    // What lies there now.
    void RefreshView();

private:
    Routine React() override;
    void GetReward();

    Ref<SceneObject> normalSpotIcon, specialSpotIcon;
};

// Stands above all these places. From a quest on it keeps gifts there.
class SpotRewardPointManager : public Watcher {
    COMPONENT(SpotRewardPointManager, Watcher)

public:
    std::string unlockQuest;

private:
    void Refresh() override;
};

// A larger gift: it opens after a film. Whoever closes this gives it away.
class UIPopupSpecialSpotReward : public UIPopupBase {
    COMPONENT(UIPopupSpecialSpotReward, UIPopupBase)

public:
    void SetPopup(const Rewards& rewards, Callback<> onWatched);

private:
    void OnClickGet();
    Routine Watch();

    Ref<UIRewardRow> rewardRoot;
    Callback<> onWatched;
    RoutineHandle watching;
};

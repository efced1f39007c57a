#pragma once

#include "engine/animation/ClipPlayer.h"
#include "game/economy/Earn.h"
#include "game/economy/RewardIcons.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIPopupBase.h"

// The squirrel's counter. What he serves is the player's at once; for a film there is the same again.
class UIPopupDailyReward : public UIPopupBase {
    COMPONENT(UIPopupDailyReward, UIPopupBase)

private:
    void Started() override { StartRoutine(Serve()); }
    Routine Serve();
    void Close() override { OnClickReceive(); } // for the back key there is one way out, too
    void Show();
    void OnClickReceive() { isTaken = watching.Done(); }
    void OnClickAds();
    Routine Watch();

    Ref<Label> sign;
    Ref<AnimationPlayer> serving;
    Ref<UIRewardIcon> sample;
    Ref<SceneObject> buttons, next;
    Ref<UIButtonController> buttonAds;

    std::vector<Earned> samples; // the second one is the same again
    bool isTaken = false;
    RoutineHandle watching;
};

#pragma once

#include "engine/animation/Particles.h"
#include "engine/ui/ProgressBar.h"
#include "game/economy/RewardItem.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIPopupBase.h"

// How far the next level is and what it brings. The player goes up from here.
class UIPopupUserLevel : public UIPopupBase {
    COMPONENT(UIPopupUserLevel, UIPopupBase)

private:
    void Initialization() override;
    void Refresh();
    void TryLevelUp();
    Routine GoOnAfter(Ref<UIPopupBase> receipt);

    Ref<UIButtonController> levelUpButton;
    Ref<Label> levelText, infoText, expText;
    Ref<ProgressBar> expProgressbar;
    Ref<SceneObject> next, rewardsRoot; // what the next level brings
    Ref<SceneObject> trophy;            // the last one has been reached
    Ref<Particles> levelUpEffect;
    std::vector<RewardItemView> rewards;
    bool isBusy = false; // with the receipt
};

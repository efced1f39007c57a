#pragma once

#include "engine/animation/Particles.h"
#include "engine/ui/ProgressBar.h"
#include "game/economy/Rewards.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIPopupBase.h"

// How far the next level is and what it brings. The player goes up from here.
class UIPopupUserLevel : public UIPopupBase {
    COMPONENT(UIPopupUserLevel, UIPopupBase)

public:
    // Shows what a level has brought, if there is somebody who does. This popup goes on when that one has closed.
    inline static std::function<UIPopupBase*(const Rewards& rewards)> showReceipt = [](auto&) { return nullptr; };

private:
    void Initialization() override;
    void Refresh();
    void TryLevelUp();
    Routine GoOnAfter(Ref<UIPopupBase> receipt);

    Ref<UIButtonController> levelUpButton;
    Ref<Label> levelText, infoText, expText;
    Ref<ProgressBar> expProgressbar;
    Ref<SceneObject> rewardsRoot;
    Ref<Particles> levelUpEffect;
    bool isBusy = false; // with the receipt
};

#pragma once

#include "engine/ui/Label.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIPopupBase.h"

// Leafs through the floors of the bees' hotel: what their guests miss, and what all of it brings.
class UIPopupWeekendEventEditor : public UIPopupBase {
    COMPONENT(UIPopupWeekendEventEditor, UIPopupBase)

public:
    void Show(int board); // of the table; beyond its end it begins anew

private:
    void Initialization() override { Show(0); }
    void OnClickLeft() { Show(index - 1); }
    void OnClickRight() { Show(index + 1); }

    Ref<Label> boardInfoText;
    Ref<UIRewardRow> totalReward;
    Ref<SceneObject> honeyComb;
    int index = 0;
};

#pragma once

#include "game/economy/Earn.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIPopupBase.h"

// An event is over. What the player has had for it flies to its counters when he goes.
class UIPopupGoodbye : public UIPopupBase {
    COMPONENT(UIPopupGoodbye, UIPopupBase)

public:
    void Close() override;

protected:
    void Show(const Earned& won);

private:
    Ref<SceneObject> gains; // there if it has brought something
    Ref<UIRewardRow> prizes;
    Ref<UIButtonController> take;
    Earned won;
    GoodsDisplaysAbovePopups counters;
};

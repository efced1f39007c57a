#pragma once

#include "engine/ui/Label.h"
#include "game/economy/Earn.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIPopupBase.h"

// The table is cleared, but for the bowl in which the cat sleeps. What the player has had at the end flies to its
// counters when he goes.
class UIPopupAnniversaryEnd : public UIPopupBase {
    COMPONENT(UIPopupAnniversaryEnd, UIPopupBase)

public:
    void Init(bool allHaveEaten, const Earned& won);
    void Close() override;

private:
    Ref<Label> words;
    Ref<UIRewardRow> prizes;
    Earned won;
    GoodsDisplaysAbovePopups counters;
};

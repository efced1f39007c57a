#pragma once

#include "engine/ui/Button.h"
#include "game/board/InGameInventory.h"
#include "game/economy/Pay.h"
#include "game/ui/UIPopupBase.h"

// What is in the bag. A tap sends a block back to the board; further slots are bought and accepted here.
class UIPopupInventory : public UIPopupBase {
    COMPONENT(UIPopupInventory, UIPopupBase)

private:
    void Initialization() override;
    void Refresh();
    void AddSlot();
    void AddSlotOffers();
    void SendToBoard(Block& block, SceneObject& slot);
    void OnFilter(size_t index);
    bool Shows(const Block& block) const;
    std::vector<Toggle*> Filters() const { return filters->AllBelow<Toggle>(); }
    Routine WatchDiscount();
    Routine ShowEnd();

    Ref<InGameInventory> bag;
    Ref<SceneObject> slots;
    std::vector<Ref<Block>> shown; // in the first of them
    Ref<SceneObject> filters;      // a toggle for each BlockCategory; the first one, None, stands for all
    Ref<SceneObject> discount;
    Ref<Label> discountText, timeText;
    int discountPercent = 0; // as the player sees it
};

// Another slot that can be had.
class UIInventorySlotOffer : public Component {
    COMPONENT(UIInventorySlotOffer, Component)

public:
    // Without one it costs nothing.
    void SetPrice(const Price& now, int usually);

private:
    Ref<Label> price, fullPrice;
};

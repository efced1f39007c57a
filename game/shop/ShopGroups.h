#pragma once

#include "game/shop/ShopSlots.h"
#include "game/ui/ScrollHelpers.h"

// A part of the shop, with all that it sells of one kind. It is there while `Refresh` finds something to show.
class UIShopGroupBase : public Component {
    COMPONENT(UIShopGroupBase, Component)

public:
    ShopType ShopGroupType() const { return shopGroupType; }
    virtual bool Refresh() { return false; }

protected:
    ShopType shopGroupType = ShopType::NONE;
};

// Cards side by side. Thistle's shelf also gets other things when the player asks for them.
class UIShopGroupProduct : public UIShopGroupBase {
    COMPONENT(UIShopGroupProduct, UIShopGroupBase)

public:
    bool Refresh() override;
    std::vector<UIShopSlotProduct*> SlotList() const { return cards->object->AllBelow<UIShopSlotProduct>(); }
    void PlayOpening();

private:
    void Enabled() override {
        if (refreshButton) StartRoutine(WatchRefreshButton());
    }
    Routine WatchRefreshButton();
    void ShowRefreshButton();
    void OnClickBtnRefresh() { StartRoutine(Restock()); }
    Routine Restock();

    Ref<UIRecycleObject> cards;
    Ref<UIChip> timer;                     // until all of it is replaced
    Ref<UIButtonController> refreshButton; // as the one above it only in the shop
    DateTime replacedAt;
};

// Packs, a page for each.
class UIShopGroupPack : public UIShopGroupBase {
    COMPONENT(UIShopGroupPack, UIShopGroupBase)

public:
    bool Refresh() override;

private:
    Ref<ScrollSnapRect> pages;
    Ref<SceneObject> packs, dots;
    std::vector<const ShopInfo*> shown;
};

// A line that leads to what costs less for a while.
class UIShopGroupDiscountEvent : public UIShopGroupBase {
    COMPONENT(UIShopGroupDiscountEvent, UIShopGroupBase)

public:
    bool Refresh() override;

private:
    void OnClickGoTo();

    Ref<UIChip> timer;
};

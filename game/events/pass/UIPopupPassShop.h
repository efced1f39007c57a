#pragma once

#include "game/events/pass/PassViews.h"
#include "game/shop/ShopGroups.h"
#include "game/ui/UILayoutControl.h"

// The eighth cushion: what it costs, what it brings this player at once, and what only later.
class UIPopupPassShop : public UIPopupStall {
    COMPONENT(UIPopupPassShop, UIPopupStall)

public:
    // None if it isn't for sale.
    static UIPopupPassShop* Open();

private:
    void Started() override;
    void Refresh() override;
    void OnSold() override;
    void Show(SceneObject& list, int firstStep, int lastStep) const;

    Ref<UIShopSlotBase> cushion;
    Ref<SceneObject> house, atOnce, later, after;
    Ref<UIChip> time;
    Ref<Label> end;
};

// One thing of what it brings.
class PassGot : public Component {
    COMPONENT(PassGot, Component)

public:
    void Show(const std::string& icon, const std::string& text, const std::string& style);

private:
    Ref<Box> plate;
    Ref<Image> picture;
    Ref<Label> count;
};

// The cushion itself, as the stall sells it.
class PassItemSlot : public UIShopSlotBase {
    COMPONENT(PassItemSlot, UIShopSlotBase)

    void Refresh() override { ShowPrice(); }
    Vec2 GetSlotPosition(int) const override { return object->WorldCentre(); }
};

// In the shop a line leads to the month, where it is sold, unless one leads to what costs less for a while.
class UIShopGroupPass : public UIShopGroupBase {
    COMPONENT(UIShopGroupPass, UIShopGroupBase)

public:
    bool Refresh() override;

private:
    void OnClickGoTo();

    Ref<UIChip> timer;
    Ref<Image> house, coat;
};

// On the counter of the HUD it lies beside the other offers.
class UILayoutPassItem : public UILayoutChildBase {
    COMPONENT(UILayoutPassItem, UILayoutChildBase)

public:
    bool IsVisible() override { return PassEventManager::Instance().CushionOnSale(); }
    void AfterVisible() override;
    void OnClickLayoutChild() override { UIPopupPassShop::Open(); }

private:
    Ref<UIChip> timer;
};

#pragma once

#include "game/events/doors/GambleEventManager.h"
#include "game/shop/ShopSlots.h"
#include "game/ui/UILayoutControl.h"

// The squirrel's baskets, one in the other: only the outermost can be opened, and then the next one looks out of it.
class UIPackGambleSlot : public UIShopSlotBase {
    COMPONENT(UIPackGambleSlot, UIShopSlotBase)

public:
    // The first is the outermost.
    void Show(const std::vector<const ShopInfo*>& baskets);
    Vec2 GetSlotPosition(int) const override { return contents->object->WorldCentre(); }
    void OnPurchaseComplete() override { GambleEventManager::Instance().BasketOpened(*shopInfo); }

private:
    Ref<ObjectGroupActivate> left; // by their number
    Ref<Label> words;
    Ref<UIPackSlotItem> contents;
};

// Something that the cat has moved out of, and how one comes by it.
class UISecondHandHouse : public Component {
    COMPONENT(UISecondHandHouse, Component)

public:
    void Show(const GambleEventManager::SecondHand& house);

private:
    void OnClickIcon();
    void OnClickTake();

    Ref<Image> picture;
    Ref<Label> month, doors;
    Ref<ObjectGroupActivate> tags; // later, with this event's doors, to take, and his already
    GambleEventManager::SecondHand its;
};

// What the squirrel has on his shelves. None of it costs money.
class UIPopupPackGamble : public UIPopupStall {
    COMPONENT(UIPopupPackGamble, UIPopupStall)

public:
    void Initialization() override;
    void Refresh() override;

private:
    Ref<UIChip> time;
    Ref<UIPackGambleSlot> baskets;
    Ref<SceneObject> houses;
};

// The way there, for as long as he has a basket to open.
class UILayoutPackGambleIcon : public UILayoutChildBase {
    COMPONENT(UILayoutPackGambleIcon, UILayoutChildBase)

public:
    bool IsVisible() override { return !GambleEventManager::Instance().Baskets().empty(); }
    void AfterVisible() override { timer->CountTo(GambleEventManager::Instance().End()); }
    void OnClickLayoutChild() override;

private:
    Ref<UIChip> timer;
};

#pragma once

#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/shop/UIPopupStall.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIChip.h"
#include "game/ui/Widgets.h"

// A thing that one gets, and how much of it. It bears a small i if a touch tells more.
class UIPackSlotItem : public Component {
    COMPONENT(UIPackSlotItem, Component)

public:
    void Show(const ShopPackage& ware, bool isAlone = false); // a single block says by itself that it is one
    void SetGrey(bool grey);
    Vec2 GetPositionIcon() const { return goodsIcon->object->WorldCentre(); }

private:
    void OnClick() { tellMore(); }

    Ref<Image> goodsIcon;
    Ref<Label> countText;
    Ref<SceneObject> infoObj;
    Ref<Box> plate; // in the colour of its kind, if there is one
    std::function<void()> tellMore;
};

// What all that is for sale has in common: it knows what it sells, and a button with the price.
class UIShopSlotBase : public Component, public IShopSlot {
    COMPONENT(UIShopSlotBase, Component)

public:
    void InitSlot(const ShopInfo& item) {
        shopInfo = &item;
        Refresh();
    }
    const ShopInfo* GetShopInfo() const override { return shopInfo; }
    void OnPurchaseComplete() override;
    virtual void Refresh() {}

protected:
    void ShowPrice(); // green is free, blue costs goods, orange money
    void OnClickBtnBuy();

    const ShopInfo* shopInfo = nullptr;
    Ref<UIButtonController> buyButton;
};

// A card with one thing.
class UIShopSlotProduct : public UIShopSlotBase {
    COMPONENT(UIShopSlotProduct, UIShopSlotBase)

public:
    void Refresh() override;
    Vec2 GetSlotPosition(int) const override { return ware->GetPositionIcon(); }

private:
    void ShowMarks();
    void ShowLater(const ShopBlockSetting& place);
    void OnClickBtnAdd() { StartRoutine(BuyPlace()); }
    Routine BuyPlace();

    Ref<SceneObject> root, later; // it, or the place where it will lie
    Ref<UIPackSlotItem> ware;
    Ref<SceneObject> btnFreeNoti;
    Ref<UIChip> fact, mark, discount;
    Ref<SceneObject> struck; // over the fact: that was before
    Ref<Label> laterText;
    Ref<SceneObject> laterLock;
    Ref<UIButtonController> btnAddObj;
};

// Several things for one price.
class UIPackSlot : public UIShopSlotBase {
    COMPONENT(UIPackSlot, UIShopSlotBase)

public:
    void Refresh() override;
    Vec2 GetSlotPosition(int index) const override;
    void OnPurchaseComplete() override;

private:
    void ShowWares(UIRecycleObject& list, bool daily) const;

    Ref<Label> titleText, descriptText, limitText;
    Ref<UIChip> timer;
    Ref<UIRecycleObject> wares, daily; // at once, and on each day, if it is one of those
    Ref<Box> background;
};

#pragma once

#include "game/economy/ShopShortcuts.h"
#include "game/shop/ShopGroups.h"

// The shop: a list of its parts below an awning whose flaps lead to them.
class UIPopupShop : public UIPopupStall, public IPopupShop {
    COMPONENT(UIPopupShop, UIPopupStall)

public:
    void SetFocusGroup(ShopType group) override;
    void Refresh() override;

private:
    void Initialization() override;
    void Started() override { StartRoutine(Open()); }
    void LateUpdate() override;
    Routine Open();
    void OnClickRestore() { StartRoutine(Restore()); }
    Routine Restore();
    UIShopGroupBase* Find(ShopType group) const;
    void GoTo(ShopType group, float seconds);
    ShopType InSight() const;

    Ref<ScrollView> scroll;
    Ref<SceneObject> flaps;
    int enterShopGroupId = 0; // packs that are shown by themselves now and then
    ShopType focusGroup = ShopType::NONE;
    bool isOpen = false;
};

// The mark on a flap.
class UIShopFlap : public Component {
    COMPONENT(UIShopFlap, Component)

public:
    ShopType ShopGroupType() const { return shopGroupType; }
    void Show(bool isThere, bool isInSight);

private:
    void OnClick() { ShopShortcuts::ShowPopupShop(shopGroupType); }

    ShopType shopGroupType = ShopType::NONE;
    Ref<SceneObject> icon;
    bool hangsLow = false;
};

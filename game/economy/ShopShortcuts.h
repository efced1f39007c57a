#pragma once

#include "game/economy/ShopType.h"

class UIPopupBase;

// The popup "UIPopupShop", as far as others know it.
class IPopupShop {
public:
    virtual ~IPopupShop() = default;
    virtual void SetFocusGroup(ShopType group) = 0;
};

// The ways to the shop.
struct ShopShortcuts {
    // Whether the player has come so far.
    static bool CheckOnShopBtn();
    // Both open it unless it is open.
    static IPopupShop* ShowPopupShop(ShopType group = ShopType::NONE);
    static UIPopupBase* ShowPopupEnergyCharge();
};

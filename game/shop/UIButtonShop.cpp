/*
 * Sets the shop's button and its two marks anew from the shop's state at each refresh, and opens
 * the shop on a tap.
 */
#include "game/shop/UIButtonShop.h"

#include "game/economy/ShopShortcuts.h"
#include "game/shop/ShopInfoManager.h"

REGISTER(UIButtonShop, root, notiObj, discountObj, OnClickShop)

void UIButtonShop::Refresh() {
    auto& shop = ShopInfoManager::Instance();
    root->SetActive(ShopShortcuts::CheckOnShopBtn());
    notiObj->SetActive(shop.HasShopPurchaseFreeItem());
    discountObj->SetActive(shop.IsVisibleShopDiscount());
}

void UIButtonShop::OnClickShop() { ShopShortcuts::ShowPopupShop(); }

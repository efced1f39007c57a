#include "game/shop/UIButtonShop.h"

#include "game/economy/ShopShortcuts.h"
#include "game/shop/ShopInfoManager.h"

REGISTER(UIButtonShop, root, notiObj, discountObj, OnClickShop)

Routine UIButtonShop::Watch() {
    co_await NextFrame(); // a new scene has yet to load its modules
    auto& shop = ShopInfoManager::Instance();
    for (;; co_await Seconds(1)) {
        root->SetActive(ShopShortcuts::CheckOnShopBtn());
        notiObj->SetActive(shop.HasShopPurchaseFreeItem());
        discountObj->SetActive(shop.IsVisibleShopDiscount());
    }
}

void UIButtonShop::OnClickShop() { ShopShortcuts::ShowPopupShop(); }

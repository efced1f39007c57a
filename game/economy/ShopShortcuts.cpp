/*
 * Opens the shop and the energy popup, and reuses one that is already open instead of stacking a
 * second.
 */
#include "game/economy/ShopShortcuts.h"

#include "game/core/Features.h"
#include "game/ui/UIManager.h"

bool ShopShortcuts::CheckOnShopBtn() { return Features::isQuestCleared("Q_001_04"); }

IPopupShop* ShopShortcuts::ShowPopupShop(ShopType group) {
    auto& ui = *UIManager::Instance();
    if (auto energy = ui.FindPopup<UIPopupBase>("UIPopupEnergyCharge")) energy->Close();
    if (!ui.FindPopup<IPopupShop>()) ui.OpenPopup<UIPopupBase>("UIPopupShop");
    auto shop = ui.FindPopup<IPopupShop>();
    // The shop is looked up by its interface after opening, and the caller gets null if there is
    // none.
    if (shop) shop->SetFocusGroup(group);
    return shop;
}

UIPopupBase* ShopShortcuts::ShowPopupEnergyCharge() {
    auto& ui = *UIManager::Instance();
    auto open = ui.FindPopup<UIPopupBase>("UIPopupEnergyCharge");
    return open ? open : ui.OpenPopup<UIPopupBase>("UIPopupEnergyCharge");
}

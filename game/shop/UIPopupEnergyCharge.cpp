/*
 * Sells energy and tells how long it takes to fill up by itself. On opening it decides once about
 * the helper's line, then fills the cards and starts a loop that keeps words and time up to date.
 */
#include "game/shop/UIPopupEnergyCharge.h"

#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/economy/EnergyManager.h"
#include "game/shop/PackPopups.h"
#include "game/shop/ShopInfoManager.h"

REGISTER(UIPopupEnergyCharge, words, asleep, rest, cards, supportRoot, supportItemCountText, OnClickSeeMore)

void UIPopupEnergyCharge::Initialization() {
    UIPopupStall::Initialization();
    ShowHelper();
    Refresh();
    StartRoutine(Watch());
}

// Whoever has one hears what she brings. Others aren't pressed to.
void UIPopupEnergyCharge::ShowHelper() {
    supportRoot->SetActive(false);
    // If several rows fit, the last one's count remains.
    for (auto helper : ShopInfoManager::Instance().GetSupportPacks())
        for (auto& row : helper->packageList)
            if (row.goods == ShopGoodsType::ENERGY && !helper->IsExpired()) {
                supportRoot->SetActive(true);
                supportItemCountText->Say(TextHelper::GetFormatText("energy_each_day", row.count));
            }
}

Routine UIPopupEnergyCharge::Watch() {
    // The wait stands in the loop's step, so the first pass fills the texts at once.
    for (;; co_await Seconds(1)) {
        const bool isEmpty = !EnergyManager::HasEnergy();
        const int left = EnergyManager::Instance()->GetFullChargeLeftSeconds();
        words->text = TextHelper::GetText(isEmpty ? "energy_empty" : left > 0 ? "energy_some" : "energy_full");
        asleep->SetActive(isEmpty);
        // The parent goes too, so that no empty frame remains around the time.
        rest->object->Parent()->SetActive(left > 0);
        rest->Say(left > 0 ? TextHelper::GetFormatText("energy_full_in", TimeFormatter::ToShortText(left)) : "");
    }
}

void UIPopupEnergyCharge::OnClickSeeMore() {
    if (IsCloseBanned()) return;
    Close();
    UIPopupPackBase::OpenSupport();
}

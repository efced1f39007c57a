/*
 * Decides when the HUD's pack icons are in sight, what their timers show and what a tap opens.
 * Nothing is kept here: what is on sale is looked up again each time, and when a timer runs out it
 * marks the layout dirty. The visit step at the end lets the columns open one popup unasked.
 */
#include "game/shop/PackIcons.h"

#include "game/core/VisitSteps.h"
#include "game/economy/ShopShortcuts.h"
#include "game/shop/ShopInfoManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"

REGISTER(UILayoutPackIcon, popupPackType, shopGroupId, title, timer, OnClickLayoutChild)
REGISTER(UILayoutPackSupport, timer, OnClickLayoutChild)
REGISTER(UILayoutGridRowDiscountIcon, timer, discountText)

static ShopInfoManager& Shop() { return ShopInfoManager::Instance(); }

// The icon counts to the latest end, so it lasts as long as one of its packs does. An empty list
// gives a default DateTime.
static DateTime LastEnd(const std::vector<const ShopInfo*>& items) {
    DateTime end;
    for (auto item : items) end = std::max(end, item->GetOfferEnd());
    return end;
}

std::vector<const ShopInfo*> UILayoutPackIcon::Visible() const {
    if (!ShopShortcuts::CheckOnShopBtn()) return {};
    auto items = Shop().GetShopInfosByGroupId(shopGroupId, true);
    std::erase_if(items, [](auto item) { return !item->IsOnSale(); });
    return items;
}

void UILayoutPackIcon::AfterVisible() {
    title->text = UIPopupPackBase::Title(popupPackType);
    for (auto item : Visible()) item->Seen();
    timer->CountTo(LastEnd(Visible()), [] { UILayoutControl::SetDirtyLayout(); });
}

// AddSlot in the popup raises viewCount to at least 1, so what has been listed there no longer
// counts as new.
bool UILayoutPackIcon::HasNewChild() {
    return UIPopupPackBase::MayOpenItself() &&
           std::ranges::any_of(Visible(), [](auto item) { return item->User().viewCount == 0; });
}

void UILayoutPackIcon::OnClickLayoutChild() {
    auto items = Visible();
    // The last sale may have ended since the icon was laid out; then the column is laid out again
    // and no empty popup opens.
    if (items.empty()) return UILayoutControl::SetDirtyLayout();
    UIPopupPackBase::Open(popupPackType, items);
}

bool UILayoutPackSupport::IsVisible() { return ShopShortcuts::CheckOnShopBtn() && !Shop().GetSupportPacks().empty(); }

void UILayoutPackSupport::AfterVisible() {
    timer->CountTo(LastEnd(Shop().GetSupportPacks()), [] { UILayoutControl::SetDirtyLayout(); });
}

void UILayoutGridRowDiscountIcon::AfterVisible() {
    const Discount discount = GridRowPacks::discount();
    discountText->text = fmt::format("-{}%", discount.percent);
    timer->CountTo(discount.until, [] { UILayoutControl::SetDirtyLayout(); });
}

// Something new in a column shows itself once.
VISIT_STEP(Icons) {
    // The turn is used up even if no column has anything new to show.
    if (std::exchange(*UIPopupPackBase::hadTurn, true)) co_return;
    co_await Unasked::Show([]() -> UIPopupBase* {
        auto ui = UIManager::Instance();
        // The first column that opens something ends the search, and its popup is then the top
        // one.
        for (auto column : ui->object->AllBelow<UILayoutControl>())
            if (column->ShowNewChildPopup()) return ui->GetTopPopup();
        return nullptr;
    });
}

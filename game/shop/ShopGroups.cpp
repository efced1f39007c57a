/*
 * Builds the parts of the shop window from what ShopInfoManager lists and keeps them up to date. A
 * group asks it for the offers of its kind, fills cards, packs or a line with them, and answers
 * false when there is nothing to show. The shelf of blocks can also be restocked from here:
 * question, film and payment come one after the other, and then the cards are filled again.
 */
#include "game/shop/ShopGroups.h"

#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/ShopShortcuts.h"
#include "game/platform/RewardVideo.h"
#include "game/shop/ShopInfoManager.h"
#include "game/shop/UIPopupShop.h"
#include "game/ui/UIManager.h"

REGISTER(UIShopGroupBase, shopGroupType)
REGISTER(UIShopGroupProduct, cards, timer, refreshButton, OnClickBtnRefresh)
REGISTER(UIShopGroupPack, pages, packs, dots)
REGISTER(UIShopGroupDiscountEvent, timer, OnClickGoTo)

static ShopInfoManager& Shop() { return ShopInfoManager::Instance(); }

bool UIShopGroupProduct::Refresh() {
    auto items = Shop().GetShopInfoList(shopGroupType);
    std::erase_if(items, [](auto item) {
        auto place = Shop().GetShopBlockSetting(item->shopID);
        return place && !place->IsVisible();
    });
    cards->SetActiveCount(int(items.size()));
    for (size_t i = 0; i < items.size(); ++i) cards->GetItem(int(i))->Get<UIShopSlotProduct>()->InitSlot(*items[i]);
    // The first item with a period gives the time for the whole group. Without one replacedAt is
    // year 1, which also keeps the refresh button hidden, as the minutes left are then far below
    // 5.
    auto timed = std::ranges::find_if(items, &ShopInfo::HasPeriod);
    const bool isReplaced = timed != items.end() && shopGroupType != ShopType::JEWEL; // of those only some cost less
    replacedAt = isReplaced ? (*timed)->GetOfferEnd() : DateTime();
    if (timer) timer->CountTo(replacedAt, {this, [this] { Refresh(); }});
    if (refreshButton) ShowRefreshButton();
    return !items.empty();
}

// Free refreshes run out and films become available without any call of Refresh, so price and
// colour are looked at again each second.
Routine UIShopGroupProduct::WatchRefreshButton() {
    for (;; co_await Seconds(1)) ShowRefreshButton();
}

void UIShopGroupProduct::PlayOpening() {
    // The cards pop up in turn: the first after 0.12 seconds, the second after 0.15, the fifth
    // after 0.24.
    float delay = 0.12f;
    for (auto slot : SlotList()) {
        slot->object->scale = {};
        Tween::Scale(*slot->object, 1, 0.22f).With(Ease::OutBack).Delay(delay);
        delay += 0.03f;
    }
}

// Not shortly before there are other things anyway.
void UIShopGroupProduct::ShowRefreshButton() {
    const bool isWorthIt = (replacedAt - TimeManager::Instance().GetNow()).TotalMinutes() >= 5;
    refreshButton->object->SetActive(shopGroupType == ShopType::BLOCK && isWorthIt);
    const Price price = Shop().GetRestockPrice();
    refreshButton->SetColor(price.amount > 0 ? ButtonColor::Blue : ButtonColor::Green);
    const std::string text = TextHelper::GetText("refresh");
    refreshButton->SetText(price.amount > 0 ? text + " " + price.ToText()
                                            : (Shop().IsRestockForFilm() ? RewardVideo::sign() : "") + text);
}

Routine UIShopGroupProduct::Restock() {
    const Price price = Shop().GetRestockPrice();
    if (!GoodsManager::Instance().CanUseGoods(price.kind, price.amount)) co_return;
    Question question(TextHelper::GetText("can_you_refresh"));
    question.title = "refresh";
    question.picture = "Shop";
    if (price.amount > 0) question.price = price.ToText();
    if (Shop().IsRestockForFilm()) question.note = RewardVideo::Note();
    // The shelf may be replaced while the question is open. He would then pay to lose what has
    // just come, so a changed end stops it.
    const DateTime end = replacedAt;
    if (!co_await UIManager::Instance()->Ask(question) || end != replacedAt) co_return;
    if (Shop().IsRestockForFilm())
        if (!*co_await RewardVideo::show("SHOP_SUPRISE_ADS")) co_return;
    if (!Shop().Restock(price)) co_return;
    Refresh();
    PlayOpening();
}

bool UIShopGroupPack::Refresh() {
    auto items = Shop().GetShopInfoList(shopGroupType);
    std::erase_if(items, [](auto item) { return !item->IsPurchasable(); });
    // The same offers keep their slots, and with them the page that the player has turned to.
    // Others are built anew from page 0.
    if (items == shown) {
        for (auto pack : packs->AllBelow<UIPackSlot>()) pack->Refresh();
        return !items.empty();
    }
    shown = items;
    packs->DestroyChildren();
    dots->DestroyChildren();
    for (auto item : items) {
        Layouts::Create("shop/Pack", packs).Get<UIPackSlot>()->InitSlot(*item);
        if (items.size() > 1) Layouts::Create("PageDot", dots);
    }
    pages->JumpToPage(0);
    return !items.empty();
}

bool UIShopGroupDiscountEvent::Refresh() {
    // This also makes sure that GetSale isn't null when its end is read below.
    if (!Shop().IsVisibleShopDiscount()) return false;
    timer->CountTo(Shop().GetSale()->endDate, {this, [this] { object->GetAbove<UIPopupShop>()->OnOffersChange(); }});
    return true;
}

void UIShopGroupDiscountEvent::OnClickGoTo() {
    const auto cheaper = Shop().GetShopDiscountShopInfos();
    auto found = std::ranges::find_if(cheaper, &ShopInfo::IsVisible);
    if (found != cheaper.end()) ShopShortcuts::ShowPopupShop((*found)->shopType);
}

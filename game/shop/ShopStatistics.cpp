/*
 * Turns a finished sale into events for the statistics, and translates the shop's own kinds into
 * the names used there. A sale is reported in two steps: first one switch on the kind of offer
 * sends what was bought, then a loop over its wares sends what the player got from it. Wares of a
 * pack take a road of their own, which also reports things that are no currency. Nothing is kept
 * between calls.
 */
#include "game/shop/ShopStatistics.h"

#include "game/core/AppEventName.h"

// An empty result means that paying for this kind has no name in the statistics, so a caller has
// to check before using it.
std::optional<SpendItem> ShopStatistics::SpendItemOf(ShopType type) {
    switch (type) {
        case ShopType::ENERGY:
            return SpendItem::SHOP_ENERGY;
        case ShopType::COIN:
            return SpendItem::SHOP_COIN;
        case ShopType::DAILY:
            return SpendItem::SHOP_DAILY_BLOCK;
        case ShopType::BLOCK:
            return SpendItem::SHOP_SURPRISE_BLOCK;
        case ShopType::BLOCK_CHARACTER_STORY:
            return SpendItem::SHOP_CHARACTER_STORY_BLOCK;
        default:
            return {};
    }
}

// Coins are earned by playing, so what they pay for counts as INGAME. FREE has no case of its own
// and comes out of the default.
EarnSource ShopStatistics::SourceOf(const ShopInfo& item) {
    switch (item.Purchase()) {
        case PurchaseType::ADS:
            return EarnSource::ADS;
        case PurchaseType::JEWEL:
            return EarnSource::JEWEL;
        case PurchaseType::COIN:
            return EarnSource::INGAME;
        case PurchaseType::CASH:
            return EarnSource::IAP;
        default:
            return EarnSource::FREE;
    }
}

// Blocks have no goods kind, so they are told apart by `goods` and send their id along. A pack
// paid with money that holds 500 jewels and 3 of a block sends 500 as currency with INAPPPURCHASE,
// then a "BLOCK" event with val 3. What has neither a kind nor a branch here, such as ADS_REMOVE,
// sends nothing.
static void SoldInPack(const ShopPackage& row, EarnSource source) {
    using enum AppEventName;
    const UserGoodsKind kind = GoodsKindOf(row.goods);
    if (kind == UserGoodsKind::Jewel || kind == UserGoodsKind::Coin)
        AppEventLog::SendEarnVirtualCurrency(
            kind, row.count, source == EarnSource::IAP ? EarnPlacement::INAPPPURCHASE : EarnPlacement::SHOP, source);
    else if (row.goods == ShopGoodsType::BLOCK)
        AppEventLog::SendEventAction(SHOP_PACKAGE_ITEM, "BLOCK", {{"block", row.val}, {"val", row.count}});
    else if (row.goods == ShopGoodsType::BLOCK_CHARACTER_STORY)
        AppEventLog::SendEventAction(SHOP_PACKAGE_ITEM, "BLOCK_CHARACTER_STORY",
                                     {{"block_char_story", row.val}, {"val", row.count}});
    else if (kind != UserGoodsKind::None)
        AppEventLog::SendEventAction(SHOP_PACKAGE_ITEM, NameOf(row.goods), row.count);
}

void ShopStatistics::Sold(const ShopInfo& item, const Price& price, EarnSource source) {
    using enum AppEventName;
    // The test for 1 below takes this count to include the sale being reported, so the purchase
    // has to be booked before.
    const int today = item.User().todayCount;
    const bool isFilm = source == EarnSource::ADS;
    switch (item.shopType) {
        case ShopType::JEWEL:
        case ShopType::COIN:
            AppEventLog::SendEventAction(item.shopType == ShopType::JEWEL ? SHOP_JEWEL_BUY : SHOP_COIN_BUY, "",
                                         item.GetTotalGoodsCount());
            break;
        case ShopType::ENERGY:
            // Energy that was neither filmed nor paid with jewels has no event here; the loop at
            // the end still reports it.
            if (isFilm) AppEventLog::SendEventAction(SHOP_ENERGY_AD, "", today);
            if (source == EarnSource::JEWEL) AppEventLog::SendEventAction(SHOP_ENERGY_JEWEL, "", price.amount);
            break;
        case ShopType::DAILY:
            AppEventLog::SendEventAction(SHOP_DAILY_BUY, item.GoodsID(), price.amount);
            break;
        case ShopType::BLOCK:
            // The first of a day is sent instead of SHOP_BLOCK_BUY, not besides it: the number of
            // sales is the sum of both.
            AppEventLog::SendEventAction(today == 1 ? SHOP_BLOCK_FIRST_DAILY : SHOP_BLOCK_BUY, item.GoodsID(),
                                         price.amount);
            break;
        case ShopType::BLOCK_CHARACTER_STORY:
            AppEventLog::SendEventAction(SHOP_CHARACTER_BLOCK_BUY, item.GoodsID(), today);
            // This one comes on top of the event above, so the two mustn't be added up.
            if (isFilm) AppEventLog::SendEventAction(SHOP_CHARACTER_BLOCK_BUY_AD, "", today);
            break;
        default:
            if (auto product = item.IapInfoData())
                AppEventLog::SendEventAction(SHOP_PACKAGE, product->ProductID(), item.shopID);
            else
                AppEventLog::SendEventAction(SHOP_BUY, std::to_string(item.shopID));
    }
    for (auto& ware : item.Wares())
        if (!item.packageList.empty())
            SoldInPack(ware, source);
        else if (const UserGoodsKind kind = GoodsKindOf(ware.goods); kind != UserGoodsKind::None)
            AppEventLog::SendEarnVirtualCurrency(kind, ware.count, EarnPlacement::SHOP, source);
}

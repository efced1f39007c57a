/*
 * Looks the product up in the catalogue and derives the end from its goods; an unknown product
 * ends at paid, like what is used up.
 */
#include "game/shop/LastingPurchase.h"

DateTime EndOfPurchase(const ShopCatalogue& shop, const std::string& productId, DateTime paid) {
    const ShopInfo* item = shop.GetShopInfoByProductId(productId);
    if (!item) return paid;
    if (item->goods == ShopGoodsType::ADS_REMOVE) return paid.AddDays(item->count);
    const bool isForBag = std::ranges::count(item->packageList, ShopGoodsType::INVEN_SLOT, &ShopPackage::goods);
    // Either of a row's two items may be the one that was paid for.
    const bool isForBoard = std::ranges::any_of(shop.GetAllGridRowPackages(), [&](auto& row) {
        return row.normalShopID == item->shopID || row.discountShopID == item->shopID;
    });
    return isForBag || isForBoard ? DateTime{INT64_MAX} : paid;
}

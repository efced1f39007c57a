/*
 * Finds the two offers of a pack, picks the one that is for sale, and tells whether the pack is
 * bought or due. It also supplies GridRowPacks with the number of bought packs and the current
 * discount.
 */
#include "game/shop/GridRowPackage.h"

#include "game/board/InGameGridExpand.h"
#include "game/shop/ShopInfoManager.h"

MEMBERS(GridRowPackage, productID, normalShopID, discountShopID, previousProductID)

static ShopInfoManager& Shop() { return ShopInfoManager::Instance(); }

static const bool connected = GridRowPacks::bought.Set([] {
    return int(std::ranges::count_if(Shop().GetAllGridRowPackages(), &GridRowPackage::IsBought));
}) && GridRowPacks::discount.Set([] {
    auto& sale = AppConfig::Instance().GetGridRowDiscountConfig();
    auto row = Shop().GetNextGridRowPackage();
    // Asks for DiscountShopInfo directly, since CurrentShopInfo would come back here for the
    // discount. Without a sale or a next pack it is 0.
    const int percent = sale.Discount > 0 && row ? row->DiscountShopInfo()->GetDiscountPercent() : 0;
    return Discount{percent, sale.Start, sale.End + TimeSpan{1}}; // its last moment still counts
});

const ShopInfo* GridRowPackage::NormalShopInfo() const { return catalogue->GetShopInfoByID(normalShopID); }
const ShopInfo* GridRowPackage::DiscountShopInfo() const { return catalogue->GetShopInfoByID(discountShopID); }
const ShopInfo* GridRowPackage::CurrentShopInfo() const {
    return GridRowPacks::discount().IsValid() ? DiscountShopInfo() : NormalShopInfo();
}
const ShopInfo* GridRowPackage::OtherShopInfo() const {
    return CurrentShopInfo() == NormalShopInfo() ? DiscountShopInfo() : NormalShopInfo();
}

// Who has paid for the same one on two phones has the next one for it.
bool GridRowPackage::IsBought() const {
    // Payments are counted over all packs, at either price, and fill the packs in the order of
    // productID. With packs 1, 2 and 3 and two payments for pack 1, paid is 2: pack 2 has one
    // before it and counts as bought, pack 3 has two and doesn't.
    int paid = 0, before = 0;
    for (auto& pack : catalogue->GetAllGridRowPackages()) {
        paid += pack.NormalShopInfo()->User().totalCount + pack.DiscountShopInfo()->User().totalCount;
        before += pack.productID < productID;
    }
    return paid > before;
}

bool GridRowPackage::IsVisible() const {
    auto& all = catalogue->GetAllGridRowPackages();
    auto previous = std::ranges::find(all, previousProductID, &GridRowPackage::productID);
    // An unknown previousProductID keeps the pack hidden.
    const bool isTurn = previousProductID == 0 || (previous != all.end() && previous->IsBought());
    return isTurn && !IsBought() && NormalShopInfo()->IsVisible();
}

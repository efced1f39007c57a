/*
 * Reads the shop's tables once, in the constructor, joins the rows that belong to an item into
 * that item, and answers lookups from then on. Lookups hand out pointers into the catalogue's own
 * vectors, so these must not grow, shrink or be sorted again after loading. Only SetLocalPrice
 * changes anything later, and it writes into existing products.
 */
#include "game/shop/ShopCatalogue.h"

#include "game/core/JsonTableAsset.h"

// Keeps the order of the rows. The pointers are good only as long as the vector that was passed in
// stays as it is.
template <class Row, class Test>
static std::vector<const Row*> Filter(const std::vector<Row>& rows, Test test) {
    std::vector<const Row*> found;
    for (auto& row : rows)
        if (std::invoke(test, row)) found.push_back(&row);
    return found;
}

ShopCatalogue::ShopCatalogue() {
    const JsonTableAsset table("ShopInfoExcel");
    auto read = [&]<class Row>(std::vector<Row>& rows, const char* sheet) {
        rows = table.Read<std::vector<Row>>(sheet);
    };
    // The items have to be there before add runs below, since it looks each row's item up among
    // them.
    read(items, "ShopInfo");
    read(products, "IapInfo");
    read(blocks, "ShopBlock");
    read(blockSettings, "ShopBlockSetting");
    read(gridRowPackages, "GridRowPackage");
    storyBlocks = Table<ShopCharacterStoryBlock>("ShopInfoExcel.CharacterStory", "ShopCharacterStoryBlock");
    std::ranges::stable_sort(gridRowPackages, {}, &GridRowPackage::productID);

    // A row whose shopID no item has is skipped. Three ShopPackage rows for item 12 give it three
    // packages, because they are appended; of two ShopDiscountInfo rows for it the later one wins,
    // because it is assigned.
    auto add = [&]<class Row>(const char* sheet, auto put) {
        for (auto& row : table.Read<std::vector<Row>>(sheet))
            if (auto item = std::ranges::find(items, row.shopID, &ShopInfo::shopID); item != items.end())
                put(*item, row);
    };
    add.operator()<ShopPackage>("ShopPackage", [](auto& item, auto& row) { item.packageList.push_back(row); });
    add.operator()<ShopUnlockDateInfo>("ShopUnlockDateInfo",
                                       [](auto& item, auto& row) { item.unlockDates.push_back(row); });
    add.operator()<ShopUnlockPriceInfo>("ShopUnlockPriceInfo",
                                        [](auto& item, auto& row) { item.unlockPriceInfo = row; });
    add.operator()<ShopDiscountInfo>("ShopDiscountInfo", [](auto& item, auto& row) { item.discountInfo = row; });
    // Items and rows point back to this very object, so a copy of the catalogue would hold rows
    // that still point to the first one.
    for (auto& item : items) item.catalogue = this;
    for (auto& row : gridRowPackages) row.catalogue = this;
}

const ShopInfo* ShopCatalogue::GetShopInfoByID(int shopID) const { return FindRow(items, &ShopInfo::shopID, shopID); }

// The result has the table's order, not that of shopIDs: {7, 3} gives 3 first if it stands first
// there. Unknown numbers are left out, and one given twice doesn't add its item twice.
std::vector<const ShopInfo*> ShopCatalogue::GetShopInfoByIDs(const std::vector<int>& shopIDs) const {
    return Filter(items, [&](auto& item) { return std::ranges::count(shopIDs, item.shopID) > 0; });
}

const ShopInfo* ShopCatalogue::GetShopInfoByIapID(int iapID) const { return FindRow(items, &ShopInfo::iapID, iapID); }

// Goes from the store's text to iapID and from there to the item; null if there is no such product
// or no item sells it.
const ShopInfo* ShopCatalogue::GetShopInfoByProductId(const std::string& productID) const {
    auto product = GetIABByProduct(productID);
    return product ? GetShopInfoByIapID(product->iapID) : nullptr;
}

std::vector<const ShopInfo*> ShopCatalogue::GetShopInfosByGroupId(int groupID, bool onlyUsed) const {
    auto group = Filter(
        items, [&](auto& item) { return item.groupID == groupID && (!onlyUsed || item.IsUsedOnThisPlatform()); });
    // Items with the same sort stay in the table's order.
    std::ranges::stable_sort(group, {}, &ShopInfo::sort);
    return group;
}

std::vector<const ShopInfo*> ShopCatalogue::GetShopInfoListByType(ShopType type) const {
    auto list = Filter(items, [&](auto& item) { return item.shopType == type; });
    // This sort isn't stable, so shopID settles ties: (1, 12) comes before (1, 30).
    std::ranges::sort(list, {}, [](auto item) { return std::pair(item->sort, item->shopID); });
    return list;
}

const IapInfo* ShopCatalogue::GetIABByID(int iapID) const { return FindRow(products, &IapInfo::iapID, iapID); }
const IapInfo* ShopCatalogue::GetIABByProduct(const std::string& productID) const {
    return FindRow(products, &IapInfo::ProductID, productID);
}
void ShopCatalogue::SetLocalPrice(const std::string& productID, std::string price, double amount) {
    // Ends because the replacement contains no plain space; "1 500 kr" loses both of its own.
    for (size_t at; (at = price.find(' ')) != price.npos;) price.replace(at, 1, "\u00a0"); // no line ends in it
    // An unknown product changes nothing.
    for (auto& product : products)
        if (product.ProductID() == productID) product.priceLocal = price, product.amountLocal = amount;
}

const ShopBlock* ShopCatalogue::GetShopBlockById(const std::string& id) const {
    return FindRow(blocks, &ShopBlock::id, id);
}

const ShopBlockSetting* ShopCatalogue::GetShopBlockSetting(int shopID) const {
    return FindRow(blockSettings, &ShopBlockSetting::shopID, shopID);
}

const ShopCharacterStoryBlock* ShopCatalogue::GetShopCharacterStoryBlockById(const std::string& id) const {
    return FindRow(storyBlocks, &ShopCharacterStoryBlock::id, id);
}

std::vector<const ShopCharacterStoryBlock*> ShopCatalogue::GetShopCharacterStoryBlockList(
    const std::string& questID) const {
    return Filter(storyBlocks, [&](auto& block) { return block.questID == questID; });
}

// A block counts from its useDay on, that day included, but only while its weight for the day is
// above 0.
std::vector<const ShopBlock*> ShopCatalogue::GetShopBlocksOfDay(int day) const {
    return Filter(blocks, [&](auto& block) { return block.useDay <= day && block.Weight(day) > 0; });
}

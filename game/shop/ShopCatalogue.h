#pragma once

#include "game/shop/GridRowPackage.h"
#include "game/shop/ShopInfo.h"

// All that there ever is for sale, as the tables of content/tables/ShopInfoExcel say it. Lookups know nothing of what
// isn't in them.
class ShopCatalogue {
public:
    ShopCatalogue();
    ShopCatalogue(const ShopCatalogue&) = delete; // what lies in it knows it

    const std::vector<ShopInfo>& GetShopInfoListAll() const { return items; }
    const ShopInfo* GetShopInfoByID(int shopID) const;
    std::vector<const ShopInfo*> GetShopInfoByIDs(const std::vector<int>& shopIDs) const;
    const ShopInfo* GetShopInfoByIapID(int iapID) const;
    const ShopInfo* GetShopInfoByProductId(const std::string& productID) const;
    // In the order in which they are shown.
    std::vector<const ShopInfo*> GetShopInfosByGroupId(int groupID, bool onlyUsed) const;
    std::vector<const ShopInfo*> GetShopInfoListByType(ShopType type) const;

    const std::vector<IapInfo>& GetIABListAll() const { return products; }
    const IapInfo* GetIABByID(int iapID) const;
    const IapInfo* GetIABByProduct(const std::string& productID) const;
    void SetLocalPrice(const std::string& productID, std::string price, double amount); // as the store says it

    // What may lie on the shelf of the day, and the places there that open later.
    const ShopBlock* GetShopBlockById(const std::string& id) const;
    std::vector<const ShopBlock*> GetShopBlocksOfDay(int day) const;
    const ShopBlockSetting* GetShopBlockSetting(int shopID) const;

    // What may lie on the shelf of the story boards.
    const ShopCharacterStoryBlock* GetShopCharacterStoryBlockById(const std::string& id) const;
    std::vector<const ShopCharacterStoryBlock*> GetShopCharacterStoryBlockList(const std::string& questID) const;

    const std::vector<GridRowPackage>& GetAllGridRowPackages() const { return gridRowPackages; }

private:
    std::vector<ShopInfo> items;
    std::vector<IapInfo> products;
    std::vector<ShopBlock> blocks;
    std::vector<ShopBlockSetting> blockSettings;
    std::vector<ShopCharacterStoryBlock> storyBlocks;
    std::vector<GridRowPackage> gridRowPackages;
};

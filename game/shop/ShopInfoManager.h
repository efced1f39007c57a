#pragma once

#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/server/AppConfig.h"
#include "game/shop/ShopCatalogue.h"
#include "game/shop/ShopHooks.h"

// The shop: what it sells, what the player has bought, and the one place where he gets it.
class ShopInfoManager : public Singleton<ShopInfoManager>, public ShopCatalogue, public ISaveLoad {
public:
    // What a section shows now. A shelf whose time is over, or that is sold out, gets other things.
    std::vector<const ShopInfo*> GetShopInfoList(ShopType type);

    // Of offers that are nobody's yet there is a fresh one.
    UserShopInfo& GetUserShopInfo(int shopID);
    // False if that payment has been taken already.
    bool AddUserPurchaseInfo(const UserPurchaseInfo& info);
    int CountPayments() const { return int(data->purchaseList.size()); }
    const UserPurchaseInfo* GetUserPurchaseInfo(const std::string& transactionID) const;
    // Once, for saves of the first version: what has been sold in two parts since. Whether there was something to do.
    bool VersionMigration();

    // Takes the price, gives the goods, notes it, and saves all of that in one go. False, and nothing happens, if the
    // player can't pay or the offer isn't there any more. Films and money come before.
    bool PurchaseShopItem(const ShopOffer& offer);
    bool PurchaseShopItem(const ShopInfo& item) { return PurchaseShopItem(ShopOffer(item)); }
    // For a payment that the game's server has checked, whatever has become of the offer meanwhile. False if the player
    // has got this one already.
    bool PurchaseShopItem(const ShopInfo& item, const UserPurchaseInfo& payment);
    // What lasts of a payment for another town, and for no longer than there. False if he has it already.
    bool RestoreShopItem(const ShopInfo& item, const std::string& transactionID, DateTime paidAt);
    // For nothing, as part of something won.
    void GiveShopItem(int shopID);
    const std::optional<Rewards>& LastStampBoxes() const { return lastStampBoxes; } // that came with the last purchase

    // Packs that give something every day send it by post.
    void CheckPeriodShopRewards();
    void PostShopPackage(int shopID, const std::string& titleKey);

    // Neighbours who help for some days, as far as they are offered or at work.
    std::vector<const ShopInfo*> GetSupportPacks() const;
    // The player had one, and hasn't heard that it is over.
    bool IsExpiredSupportPack() const;
    void SeenExpiredSupportPacks();
    const ShopInfo* GetExpiredSupportPackShopInfo() const; // the latest one that is over
    bool HasShopPurchaseFreeItem() const;

    // What he has spent, in won.
    int64_t GetTotalPurchasePrice() const { return GetAccumulatedPurchasePrice(0); }
    int64_t GetAccumulatedPurchasePrice(int days) const; // below 1 ever

    // For the shelf of the day: at most so many, no block twice, and among them one that brings the current quest on.
    std::vector<const ShopBlock*> GetShopBlockRandomList(int count, int day) const;
    void SetUserShopBlockRandomItemList(const std::vector<const ShopInfo*>& items, int day);
    UserShopBlockSetting& GetUserShopBlockSetting(int shopID);
    int GetShopBlockOpenedSlotCount() const;
    bool ExtendShopBlockSlot(const ShopBlockSetting& setting);
    // Other things now: for nothing, as often as packs have paid for it today, then once a day for a film, which the
    // player has seen before, and else for jewels.
    Price GetRestockPrice() const;
    bool IsRestockForFilm() const;
    bool Restock(Price price);
    int GetShopBlockResetFreeCount() const;
    void UseShopBlockResetFree();

    // The shelf of the story boards.
    void SetUserShopCharacterStoryBlockItemList(const std::vector<const ShopInfo*>& items, const std::string& questID);

    const GridRowPackage* GetNextGridRowPackage() const; // the one for sale, if any

    // What costs less for a while, if there is something now.
    const ShopDiscountConfig* GetSale() const;
    std::vector<const ShopInfo*> GetShopDiscountShopInfos() const;
    bool IsVisibleShopDiscount() const;

private:
    void Loaded() override;
    void Save() override;

    void Give(const ShopInfo& item);
    void Give(const ShopInfo& item, const ShopPackage& ware);
    void Bought(const ShopInfo& item, const Price& price, EarnSource source);
    void PostRewardsOfDay(const ShopInfo& item);
    std::string FindWantedBlock(const std::vector<const ShopBlock*>& onSale) const;

    Saved<UserShopData, JsonStyle::Lean> data{*this, UserShopData::saveKey};
    Saved<UserShopData, JsonStyle::Lean> spare{*this, "UserShopInfo_Spare"}; // the same, should that get damaged
    std::optional<Rewards> lastStampBoxes;
};

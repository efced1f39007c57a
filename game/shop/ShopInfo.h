#pragma once

#include "game/economy/Pay.h"
#include "game/economy/ShopType.h"
#include "game/shop/ShopTables.h"
#include "game/shop/UserShopData.h"

#include <optional>

class ShopCatalogue;
struct ShopDiscountConfig;

// An offer of the shop: what it costs, what it gives, when and how often it can be bought. It decides that by itself,
// by what the player has bought so far and by the clock on his wall. All of them are in `ShopInfoManager`.
struct ShopInfo {
    RECORD(ShopInfo)
    int shopID = 0;
    int iapID = 0; // the store's product, if it costs money
    int groupID = 0;
    ShopType shopType = ShopType::NONE;
    PurchaseType purchase = PurchaseType::FREE;
    int cost = 0;
    ShopGoodsType goods = ShopGoodsType::NONE;
    int count = 0, bonus = 0;
    std::string val;                // a block's id
    int buyTotal = 0, buyCount = 0; // how often, ever and in each period; 0 is as often as he likes
    int limitTextType = 0;          // nobody reads it, nor `unlockBuy` and `bgImage`
    ShopTargetType target = ShopTargetType::NONE;
    std::string targetVal;
    int unlockBuy = 0;
    ShopUnlockType unlockType = ShopUnlockType::NONE;
    int unlockTime = 0, repeatTime = 0; // of a period and of the pause after it, in minutes
    ShopBadge badge = ShopBadge::NONE;
    int sort = 0;
    ShopUsedPlatform used = ShopUsedPlatform::ALL;
    std::string bgImage, resIcon;
    int themeIndex = 0;
    std::vector<int> soldAs; // the offers that have taken its place

    // What it lies in, and its rows of the other sheets, or none.
    const ShopCatalogue* catalogue = nullptr;
    std::vector<ShopPackage> packageList;
    std::vector<ShopUnlockDateInfo> unlockDates;   // one for each year
    const ShopUnlockDateInfo* UnlockDates() const; // the last that has begun, or the first
    std::optional<ShopUnlockPriceInfo> unlockPriceInfo;
    std::optional<ShopDiscountInfo> discountInfo;
    const IapInfo* IapInfoData() const;
    const ShopBlock* ShopBlockData() const; // what lies there today; drawn when somebody first looks
    const ShopCharacterStoryBlock* ShopCharacterStoryBlockData() const;

    UserShopInfo& User() const; // what the player has bought of it

    bool IsVisible() const;     // the player sees it
    bool IsPurchasable() const; // and can buy it now
    bool IsOnSale() const { return IsVisible() && IsPurchasable(); }
    bool IsFreeAvailable() const; // for nothing at all, not even a film
    bool IsUsedOnThisPlatform() const;

    // The time of an offer runs from when the player first sees it, so whoever shows it says so.
    void Seen() const;
    bool HasPeriod() const { return unlockType != ShopUnlockType::NONE; }
    bool IsExpired() const { return HasPeriod() && IsOver(Current()); }
    void ResetPeriod() const { Begin(User()); } // also before it is over
    DateTime GetOfferEnd() const;               // when it goes or costs more; year 1 if it doesn't

    int GetDailyLimit() const;
    int GetItemsLeft() const; // -1 without a limit

    // How it is paid, and what it costs the next time.
    PurchaseType Purchase() const;
    int GetCost() const;
    Price GetPrice() const;           // in goods; 0 for what is free or costs money
    std::string GetPriceText() const; // of the store
    double GetAmount() const;         // the same as a number; 0 for what costs no money

    // The offer that this one is for less, if it is one of those, and by how many whole percents.
    const ShopInfo* UsualOffer() const;
    int GetDiscountPercent() const;
    bool IsBestValue() const; // nothing beside it gives more for the money

    int GetTotalGoodsCount() const { return count + bonus; }
    std::string GoodsID() const; // of the block that it gives
    // All that the player gets at once, in the order in which he sees it.
    std::vector<ShopPackage> Wares() const;

    std::string GetName() const;
    std::string GetDescription() const;
    std::string GetRefundNoticeText() const;

private:
    bool IsInSeason() const;
    bool IsTargetMet() const;
    const ShopInfo* Target() const;
    bool IsPriceRangeMet() const;

    // The player's record as it counts now: if a new period is due, it has begun there.
    UserShopInfo Current() const;
    bool IsPeriodDue(const UserShopInfo& user) const;
    void Begin(UserShopInfo& user) const;
    std::optional<DateTime> PeriodEnd() const; // of one that begins now, if it can
    bool IsOver(const UserShopInfo& user) const;
    bool IsOpen(const UserShopInfo& user) const;
    const ShopDiscountConfig* Sale() const; // that it is part of, if that is on

    mutable bool isAsked = false;
};

// What the player was shown when he was asked whether to buy. He gets just that for that price, or nothing:
//
//   const ShopOffer offer(item);
//   if (co_await Ask(item.GetName(), offer.price)) ShopInfoManager::Instance().PurchaseShopItem(offer);
struct ShopOffer {
    explicit ShopOffer(const ShopInfo& item);
    // Not if its time has run out meanwhile, or if something else lies there or costs something else.
    bool IsStillThere() const;

    const ShopInfo& item;
    const bool isOpen; // he could buy it
    const Price price;
    const std::string goodsID;
};

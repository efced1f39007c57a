#pragma once

#include "game/economy/Pay.h"
#include "game/economy/ShopType.h"
#include "game/shop/ShopTables.h"
#include "game/shop/UserShopData.h"

#include <optional>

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
    int limitTextType = 0;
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

    // Its rows of the other sheets, or none.
    std::vector<ShopPackage> packageList;
    std::vector<ShopUnlockDateInfo> unlockDates;   // one for each year
    const ShopUnlockDateInfo* UnlockDates() const; // the last that has begun, or the first
    std::optional<ShopUnlockPriceInfo> unlockPriceInfo;
    std::optional<ShopDiscountInfo> discountInfo;
    const IapInfo* IapInfoData() const;
    const ShopBlock* ShopBlockData() const; // what lies there today; drawn when somebody first looks
    const ShopCharacterStoryBlock* ShopCharacterStoryBlockData() const;

    UserShopInfo& User() const; // what the player has bought of it

    // Whether the player sees it, and whether he can buy it now. To ask may begin a period: the time of an offer runs
    // from when he first sees it.
    bool IsVisible() const;
    bool IsPurchasable() const;
    bool IsOnSale() const;        // both, for those who show no offer: it begins nothing
    bool IsFreeAvailable() const; // for nothing at all, not even a film
    bool IsUsedOnThisPlatform() const;

    bool HasPeriod() const { return unlockType != ShopUnlockType::NONE; }
    bool IsExpired() const;       // the period is over
    DateTime GetOfferEnd() const; // when it goes or costs more; year 1 if it doesn't
    void ResetPeriod() const;

    int GetDailyLimit() const;
    int GetItemsLeft() const; // -1 without a limit

    // How it is paid, and what it costs the next time. Ask `IsPurchasable` before: a new day may have a new price.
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
    std::string BlockIcon() const;
    std::vector<UserGoodsKind> GetDisplayGoodsKinds() const; // the counters that it changes

    std::string GetName() const;
    std::string GetDescription() const;
    std::string GetRefundNoticeText() const;

private:
    bool IsTargetMet() const;
    bool IsPriceRangeMet() const;
    bool BeginDuePeriod(DateTime now) const;
    std::optional<DateTime> PeriodEnd(DateTime now) const;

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

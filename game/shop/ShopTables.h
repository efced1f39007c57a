#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/Json.h"
#include "game/economy/Rewards.h"

#include <vector>

// What stands beside the offers of `ShopInfo`, sheet by sheet, and the kinds that all of them use. The numbers stand in
// tables and saves.

ENUM(PurchaseType, FREE, JEWEL, COIN, ADS = 8, CASH)

ENUM(ShopGoodsType, NONE, JEWEL, COIN, ENERGY, INVEN_SLOT = 7, BLOCK, BLOCK_RAND, GAMBLE_POINT = 11,
     SHOP_BLOCK_RESET = 20, ADS_REMOVE = 30, PASS_ITEM = 40, BLOCK_CHARACTER_STORY = 50, INFINITE_ENERGY = 200,
     STAMP_BOXES = 300)
UserGoodsKind GoodsKindOf(ShopGoodsType type); // None for what isn't counted as goods

// What must have happened for an offer to be seen.
ENUM(ShopTargetType, NONE, SHOP_BUY, SHOP_CLEAR, RANK_JOIN, QUEST_OPEN, QUEST_CLEAR, SHOP_HIDE,
     CHARACTER_STORY_QUEST = 10)

// How an offer's periods follow each other. Each begins with its own count of purchases.
ENUM(ShopUnlockType, NONE, REPEAT_DAILY, REPEAT_TIME, LIMIT_TIME, DAY_OPEN, REPEAT_LIMIT_TIME, PURCHASE_DAYS = 10,
     REPEAT_MONTHLY, REPEAT_UNLOCK_DATE, DISCOUNT_CONFIG = 20, EVENT_GAMBLE, SUNDAY = 50, MONDAY, TUESDAY, WEDNESDAY,
     THURSDAY, FRIDAY, SATURDAY, ENTER_SHOP_DAY = 61)

ENUM(ShopBadge, NONE, BONUS_X2, BEST, DISCOUNT_PRICE)
ENUM(ShopUsedPlatform, NONE, ALL, AOS, IOS, FORCE_AOS = 12, FORCE_IOS)

// When it is given: at once, or on each day of the pack's period, by post or straight away.
ENUM(ShopPackageType, NONE, DAILY_POSTBOX, DAILY_CUSTOM)

// A thing that an offer holds.
struct ShopPackage {
    RECORD(ShopPackage)
    int shopID = 0;
    ShopPackageType type = ShopPackageType::NONE;
    ShopGoodsType goods = ShopGoodsType::NONE;
    std::string val; // a block's id
    int count = 0;
    std::string icon;

    Rewards AsRewards() const; // the same as something won; empty for what is no thing
};

// What the stores sell, with prices for when they don't tell theirs.
struct IapInfo {
    RECORD(IapInfo)
    int iapID = 0;
    bool consume = true; // may be bought again
    std::string productAOS;
    float priceAOS = 0; // in dollars
    int priceKrAOS = 0; // in won
    std::string productIOS;
    float priceIOS = 0;
    int priceKrIOS = 0;

    std::string priceLocal; // as the store says it, once it has
    double amountLocal = 0; // the same as a number

    const std::string& ProductID() const { return productAOS; }
    std::string PriceLocal() const;
    double AmountLocal() const;
};

struct ShopUnlockDateInfo {
    RECORD(ShopUnlockDateInfo)
    int shopID = 0;
    DateTime unlockStartDate, unlockEndDate; // on the player's wall
};

// Whether the player has to have spent so much before a period begins, or when it does.
ENUM(UnlockPriceType, NONE, BEFORE_SET_EXPIRE, AFTER_SET_EXPIRE)
struct ShopUnlockPriceInfo {
    RECORD(ShopUnlockPriceInfo)
    int shopID = 0;
    UnlockPriceType unlockPriceType = UnlockPriceType::NONE;
    int unlockPriceMin = -1, unlockPriceMax = -1; // in won; below 0 there is no limit
    int unlockPriceDay = 0;                       // of how many days; below 1 of all

    bool Is(UnlockPriceType type) const {
        return unlockPriceType == type && (unlockPriceMin >= 0 || unlockPriceMax >= 0);
    }
};

// An offer that is another one for less. How much less their prices say.
struct ShopDiscountInfo {
    RECORD(ShopDiscountInfo)
    int shopID = 0, targetShopID = 0;
};

// A block that may lie on the shelf of the day.
struct ShopBlock {
    RECORD(ShopBlock)
    std::string id, blockID;
    PurchaseType purchase = PurchaseType::COIN;
    int cost = 0;
    int rate = 0, rateDay = 0; // how often it is drawn, and on its own day of the story
    int day = 0, useDay = 0;   // that day, and the first one on which it is there at all

    int Weight(int today) const { return today == day ? rateDay : rate; }
};

// A place on that shelf which opens later and is bought once.
struct ShopBlockSetting {
    RECORD(ShopBlockSetting)
    int shopID = 0, targetShop = 0, openDay = 0, cost = 0;

    bool IsBought() const;
    bool IsDayReached() const;
    bool CanOpen() const; // after the place before it
    bool IsOfferable() const { return CanOpen() && !IsBought(); }
    bool IsVisible() const;

private:
    const ShopBlockSetting* Target() const; // the place before it, or none
};

// What the story boards sell for the quest that is played there: each further one of a day has its own price.
struct ShopCharacterStoryBlock {
    RECORD(ShopCharacterStoryBlock)
    std::string id, questID, blockID;
    PurchaseType purchase = PurchaseType::JEWEL;
    std::vector<int> costList;
};

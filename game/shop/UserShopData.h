#pragma once

#include "game/core/DayMark.h"

#include <list>
#include <map>
#include <vector>

// What the shop knows of the player. Times are those of the clock on his wall.

// A payment that was taken. Each is given for once.
struct UserPurchaseInfo {
    RECORD(UserPurchaseInfo)
    std::string productID, transactionID, purchaseDate; // the date in UTC: "2026-03-02 09:00:00Z"
    bool isRestored = false;                            // only what lasts of it is here, the rest in another town

    static UserPurchaseInfo At(DateTime time, const std::string& productID, const std::string& transactionID);
    static UserPurchaseInfo Now(const std::string& productID, const std::string& transactionID) {
        return At(TimeManager::Instance().GetNow(), productID, transactionID);
    }
};

// One offer and the player.
struct UserShopInfo {
    RECORD(UserShopInfo)
    int shopID = 0;
    int totalCount = 0, todayCount = 0;                  // bought, ever and in the current period
    int64_t purchaseTicks = 0, expiredTicks = 0;         // the last time, and when the period ends: 0 if none has begun
    Since purchased;                                     // the last time on the timers' clock
    std::string shopBlock;                               // what lies there today
    std::string shopCharacterStoryBlock, additionalData; // and on a story's board, for which wish
    int viewCount = 0;
    int unlockVal = 0;        // a day of the story
    int64_t paymentTicks = 0; // the last time that a pack gave what it gives daily, and all times
    std::vector<int64_t> paymentTickList, paymentUtcTickList;
    bool isPricePassed = false, seenExpiredPopup = false;
    int resetNumber = 0;

    DateTime PurchaseDate() const { return Local(purchaseTicks); }
    DateTime ExpiredDate() const { return Local(expiredTicks); }
    bool HasBought() const { return totalCount > 0; }
    bool HasExpiry() const { return expiredTicks > 0; }
    bool IsExpiredAt(DateTime time) const { return ExpiredDate() < time; }
    // Each day counts, also for those who have set their clock ahead and back.
    bool HasPaidOn(DateTime day) const {
        return std::ranges::any_of(paymentTickList, [&](auto ticks) { return Local(ticks).Date() == day.Date(); });
    }
    // So many days as he has paid for, also for those whose clock shows a time before them.
    bool HasPaidAll() const {
        return !paymentTickList.empty() &&
               int(paymentTickList.size()) >= (ExpiredDate().Date() - Local(paymentTickList[0]).Date()).Days();
    }
    // Whoever flies over the date line misses a day, and has one more in the end: it isn't over before it is so on the
    // clocks of where the first of them came.
    bool IsLastDayOver(DateTime now, DateTime utcNow) const {
        if (!paymentTickList.empty() && !paymentUtcTickList.empty())
            now.ticks = std::min(now.ticks, utcNow.ticks + paymentTickList[0] - paymentUtcTickList[0]);
        return ExpiredDate().Date() <= now.Date();
    }
    // Also if the clock was ahead when he bought.
    bool IsTodayCountStale(DateTime now) const { return todayCount > 0 && PurchaseDate().Date() != now.Date(); }

private:
    static DateTime Local(int64_t ticks) { return {ticks, DateTime::Kind::Local}; }
};

struct UserShopBlockSetting {
    RECORD(UserShopBlockSetting)
    int shopID = 0;
    int64_t purchasedUtcTicks = 0; // 0 if it isn't bought
};

ENUM(ShopEffectType, None, BlockShopResetFree)
struct UserShopEffectInfo {
    RECORD(UserShopEffectInfo)
    ShopEffectType type = ShopEffectType::None;
    int64_t endTicks = 0;

    DateTime EndDate() const { return {endTicks, DateTime::Kind::Local}; }
};

struct UserShopData {
    RECORD(UserShopData)
    static constexpr const char* saveKey = "UserShopInfo";
    int ver = 0;
    std::vector<UserPurchaseInfo> purchaseList;
    std::list<UserShopInfo> shopInfoList; // grows while somebody holds one of them
    std::list<UserShopBlockSetting> shopBlockSettingList;
    std::vector<UserShopEffectInfo> effects;
};

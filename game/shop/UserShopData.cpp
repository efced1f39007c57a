/*
 * Lists the fields of the shop's records and makes the record of a payment from a moment in time,
 * whose date is kept as UTC text.
 */
#include "game/shop/UserShopData.h"

MEMBERS(UserPurchaseInfo, productID, transactionID, purchaseDate, isRestored)
MEMBERS(UserShopInfo, shopID, totalCount, todayCount, purchaseTicks, expiredTicks, purchased, shopBlock,
        shopCharacterStoryBlock, additionalData, viewCount, unlockVal, paymentTicks, paymentTickList,
        paymentUtcTickList, isPricePassed, seenExpiredPopup, resetNumber)
MEMBERS(UserShopBlockSetting, shopID, purchasedUtcTicks)
MEMBERS(UserShopEffectInfo, type, endTicks)
MEMBERS(UserShopData, ver, purchaseList, shopInfoList, shopBlockSettingList, effects)

UserPurchaseInfo UserPurchaseInfo::At(DateTime time, const std::string& productID, const std::string& transactionID) {
    time = time.ToUtc();
    // Drops what is below a whole second without rounding: 09:00:00.7 becomes 09:00:00.
    time.ticks -= time.ticks % TimeSpan::second;
    std::string text = time.Text();
    // Relies on Text() putting a 'T' between date and time.
    text[text.find('T')] = ' ';
    return {productID, transactionID, text};
}

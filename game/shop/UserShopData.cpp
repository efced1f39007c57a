#include "game/shop/UserShopData.h"

MEMBERS(UserPurchaseInfo, productID, transactionID, purchaseDate)
MEMBERS(UserShopInfo, shopID, totalCount, todayCount, purchaseTicks, expiredTicks, purchased, shopBlock,
        shopCharacterStoryBlock, additionalData, viewCount, unlockVal, paymentTicks, paymentTickList,
        paymentUtcTickList, isPricePassed, seenExpiredPopup, resetNumber)
MEMBERS(UserShopBlockSetting, shopID, purchasedUtcTicks)
MEMBERS(UserShopEffectInfo, type, endTicks)
MEMBERS(UserShopData, ver, purchaseList, shopInfoList, shopBlockSettingList, effects)

UserPurchaseInfo UserPurchaseInfo::Now(const std::string& productID, const std::string& transactionID) {
    DateTime now = TimeManager::Instance().GetUtcNow();
    now.ticks -= now.ticks % TimeSpan::second;
    std::string text = now.Text();
    text[text.find('T')] = ' ';
    return {productID, transactionID, text};
}

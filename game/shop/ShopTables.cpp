/*
 * Holds what the rows of the shop's tables can tell about themselves: which goods they count as,
 * what they give as rewards, what they cost in the player's money, and whether a place on the
 * shelf is open. The rows are plain data; what the player has bought is asked of ShopInfoManager
 * each time, so the answers change with a purchase or a new day.
 */
#include "game/shop/ShopTables.h"

#include "game/core/Features.h"
#include "game/core/TextHelper.h"
#include "game/shop/ShopInfoManager.h"

// The store's `priceLocal` and `amountLocal` aren't in IapInfo's list, since they don't come from
// the table.
MEMBERS(ShopPackage, shopID, type, goods, val, count, icon)
MEMBERS(IapInfo, iapID, consume, productAOS, priceAOS, priceKrAOS, productIOS, priceIOS, priceKrIOS)
MEMBERS(ShopUnlockDateInfo, shopID, unlockStartDate, unlockEndDate)
MEMBERS(ShopUnlockPriceInfo, shopID, unlockPriceType, unlockPriceMin, unlockPriceMax, unlockPriceDay)
MEMBERS(ShopDiscountInfo, shopID, targetShopID)
MEMBERS(ShopBlock, id, blockID, purchase, cost, rate, rateDay, day, useDay)
MEMBERS(ShopBlockSetting, shopID, targetShop, openDay, cost)
MEMBERS(ShopCharacterStoryBlock, id, questID, blockID, purchase, costList)

// Without a line for each kind this doesn't compile.
#pragma GCC diagnostic error "-Wswitch"
UserGoodsKind GoodsKindOf(ShopGoodsType type) {
    using enum ShopGoodsType;
    // Don't add a default: it would silence the warning about a missing kind.
    switch (type) {
        case JEWEL:
            return UserGoodsKind::Jewel;
        case COIN:
            return UserGoodsKind::Coin;
        case ENERGY:
            return UserGoodsKind::Energy;
        case INVEN_SLOT:
            return UserGoodsKind::InvenSlot;
        case GAMBLE_POINT:
            return UserGoodsKind::GamblePoint;
        case SHOP_BLOCK_RESET:
            return UserGoodsKind::ShopBlockReset;
        case INFINITE_ENERGY:
            return UserGoodsKind::InfiniteEnergy;
        case STAMP_BOXES:
            return UserGoodsKind::StampBoxes;
        case NONE:
        case BLOCK:
        case BLOCK_RAND:
        case BLOCK_CHARACTER_STORY:
        case ADS_REMOVE:
        case PASS_ITEM:
            break;
    }
    return UserGoodsKind::None;
}

// A filled `val` wins over `goods` and is repeated: "a" with count 3 gives three ids "a". The
// count mustn't be negative, as size_t would make it huge.
Rewards ShopPackage::AsRewards() const {
    if (!val.empty()) return {.blockIDs = std::vector(size_t(count), val)};
    // These two have a goods kind as well, so they must be caught before the general case below.
    if (goods == ShopGoodsType::INFINITE_ENERGY) return {.infiniteEnergy = {count}};
    if (goods == ShopGoodsType::STAMP_BOXES)
        return {.stampBoxes = std::vector<std::string>(size_t(count), Rewards::PostID)};
    const UserGoodsKind kind = GoodsKindOf(goods);
    const bool isThing = kind != UserGoodsKind::None && kind != UserGoodsKind::ShopBlockReset;
    return isThing ? Rewards{.goods = {{kind, count}}} : Rewards();
}

static bool IsInWon() { return LanguageManager::Instance().GetLanguage() == LanguageType::Korean; }

std::string IapInfo::PriceLocal() const {
    // Both this and AmountLocal ask whether the text is there, so that text and number come from
    // the same source. Otherwise 4.99 becomes "$4.99" and 5 becomes "$5".
    if (!priceLocal.empty()) return priceLocal;
    return IsInWon() ? "₩" + NumberFormatHelper::Format(priceKrAOS) : fmt::format("${:.4g}", priceAOS);
}

double IapInfo::AmountLocal() const {
    if (!priceLocal.empty()) return amountLocal;
    return IsInWon() ? priceKrAOS : priceAOS;
}

bool ShopBlockSetting::IsBought() const {
    return ShopInfoManager::Instance().GetUserShopBlockSetting(shopID).purchasedUtcTicks > 0;
}
bool ShopBlockSetting::IsDayReached() const { return Features::currentDayNumber() >= openDay; }

const ShopBlockSetting* ShopBlockSetting::Target() const {
    return ShopInfoManager::Instance().GetShopBlockSetting(targetShop);
}
bool ShopBlockSetting::CanOpen() const { return IsDayReached() && (!Target() || Target()->IsBought()); }
// Shows one step ahead. If place 2 follows 1 and 3 follows 2, and nothing is bought on a day that
// suits them, 1 and 2 are seen, but 3 stays hidden until 1 is bought.
bool ShopBlockSetting::IsVisible() const { return !Target() || Target()->IsBought() || Target()->CanOpen(); }

#include "game/shop/ShopInfo.h"

#include "game/board/InGameGridExpand.h"
#include "game/core/DateHelper.h"
#include "game/core/Features.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/shop/ShopHooks.h"
#include "game/shop/ShopInfoManager.h"

MEMBERS(ShopInfo, shopID, iapID, groupID, shopType, purchase, cost, goods, count, bonus, val, buyTotal, buyCount,
        limitTextType, target, targetVal, unlockBuy, unlockType, unlockTime, repeatTime, badge, sort, used, bgImage,
        resIcon, themeIndex, soldAs)

using enum ShopUnlockType;

static ShopInfoManager& Shop() { return ShopInfoManager::Instance(); }
static DateTime Now() { return TimeManager::Instance().GetNow(); }

const IapInfo* ShopInfo::IapInfoData() const { return Shop().GetIABByID(iapID); }

const ShopBlock* ShopInfo::ShopBlockData() const {
    if (goods != ShopGoodsType::BLOCK_RAND) return nullptr;
    if (auto block = Shop().GetShopBlockById(User().shopBlock)) return block;
    const auto drawn = Shop().GetShopBlockRandomList(1, Features::currentDayNumber());
    if (drawn.empty()) return nullptr;
    User().shopBlock = drawn[0]->id;
    return drawn[0];
}

const ShopCharacterStoryBlock* ShopInfo::ShopCharacterStoryBlockData() const {
    return goods == ShopGoodsType::BLOCK_CHARACTER_STORY
               ? Shop().GetShopCharacterStoryBlockById(User().shopCharacterStoryBlock)
               : nullptr;
}

const ShopUnlockDateInfo* ShopInfo::UnlockDates() const {
    const ShopUnlockDateInfo* last = nullptr;
    for (auto& row : unlockDates)
        if (!last || row.unlockStartDate <= Now()) last = &row;
    return last;
}

UserShopInfo& ShopInfo::User() const { return Shop().GetUserShopInfo(shopID); }

bool ShopInfo::IsUsedOnThisPlatform() const {
    return used == ShopUsedPlatform::ALL || used == ShopUsedPlatform::AOS || used == ShopUsedPlatform::FORCE_AOS;
}

bool ShopInfo::IsVisible() const {
    if (!IsUsedOnThisPlatform() || (buyTotal > 0 && User().totalCount >= buyTotal)) return false;
    if (auto dates = UnlockDates();
        dates && !DateHelper::IsBetween(Now(), dates->unlockStartDate, dates->unlockEndDate))
        return false;
    if (!IsTargetMet()) return false;
    return unlockType == NONE || unlockType == REPEAT_DAILY || unlockType == REPEAT_TIME || IsPurchasable();
}

bool ShopInfo::IsTargetMet() const {
    const ShopInfo* other = Shop().GetShopInfoByID(atoi(targetVal.c_str()));
    switch (target) {
        case ShopTargetType::SHOP_BUY:
            return other && other->User().HasBought();
        case ShopTargetType::SHOP_CLEAR:
            return other && other->User().totalCount >= other->buyTotal;
        case ShopTargetType::RANK_JOIN:
            return ShopHooks::isRacing() || (unlockType == LIMIT_TIME && User().HasExpiry());
        case ShopTargetType::QUEST_OPEN:
            return Features::isQuestCleared(targetVal) || Features::firstReceivedQuest() == targetVal;
        case ShopTargetType::QUEST_CLEAR:
            return Features::isQuestCleared(targetVal);
        case ShopTargetType::CHARACTER_STORY_QUEST:
            return ShopHooks::receivedStoryQuest() == targetVal;
        case ShopTargetType::SHOP_HIDE: {
            if (isAsked) return true; // one that it hides asks in turn
            isAsked = true;
            const bool isHidden = std::ranges::any_of(FromText<std::vector<int>>(targetVal), [](int id) {
                auto other = Shop().GetShopInfoByID(id);
                return other && other->IsVisible();
            });
            isAsked = false;
            return !isHidden;
        }
        default:
            return true;
    }
}

bool ShopInfo::IsPurchasable() const {
    const DateTime now = Now();
    if (goods == ShopGoodsType::PASS_ITEM && !ShopHooks::isPassOnSale()) return false;
    if (auto dates = UnlockDates();
        dates && !DateHelper::IsBetween(now, dates->unlockStartDate, dates->unlockEndDate) && User().IsExpiredAt(now))
        return false;
    if (!BeginDuePeriod(now)) return false;
    if (const int limit = GetDailyLimit(); limit > 0 && User().todayCount >= limit) return false;
    return !unlockPriceInfo || !unlockPriceInfo->Is(UnlockPriceType::AFTER_SET_EXPIRE) || User().isPricePassed;
}

// False while there is no period in which it can be bought.
bool ShopInfo::BeginDuePeriod(DateTime now) const {
    UserShopInfo& user = User();
    const int day = Features::currentDayNumber();
    auto isOpen = [&](bool isDue) {
        if (isDue) ResetPeriod();
        return !IsExpired();
    };
    switch (unlockType) {
        case NONE:
            if (user.IsTodayCountStale(now)) user.todayCount = 0;
            return true;
        case LIMIT_TIME:
            return isOpen(!user.HasExpiry());
        case REPEAT_LIMIT_TIME:
            return isOpen(!user.HasExpiry() || user.ExpiredDate() + TimeSpan::FromMinutes(repeatTime) < now);
        case DAY_OPEN:
            if (auto other = Shop().GetShopInfoByID(atoi(targetVal.c_str()));
                user.unlockVal == 0 && target == ShopTargetType::SHOP_CLEAR && other)
                user.unlockVal = other->User().unlockVal;
            return isOpen(user.unlockVal < day);
        case PURCHASE_DAYS:
            if (user.IsExpiredAt(now)) user.todayCount = 0; // its end stays: the clock may only be wrong
            return true;
        case DISCOUNT_CONFIG: {
            const auto sale = Shop().GetSale();
            if (!sale || !std::ranges::count(sale->shopInfos, shopID)) return false;
            if (user.IsExpiredAt(now) || user.resetNumber < sale->resetNumber) ResetPeriod();
            return true;
        }
        case SUNDAY:
        case MONDAY:
        case TUESDAY:
        case WEDNESDAY:
        case THURSDAY:
        case FRIDAY:
        case SATURDAY: {
            const auto window = DateHelper::GetWeekWindow(now, int(unlockType) - int(SUNDAY), unlockTime);
            if (!DateHelper::IsBetween(now, window.start, window.end)) return false;
            return isOpen(user.IsExpiredAt(now) ||
                          !DateHelper::IsBetween(user.ExpiredDate(), window.start, window.end));
        }
        case ENTER_SHOP_DAY:
            return day > 2 && (user.unlockVal == 0 || (day % 2 == 0 && user.unlockVal < day));
        default:
            // What lies on a shelf is replaced as a whole.
            if (IsExpired() && (goods == ShopGoodsType::BLOCK_RAND || goods == ShopGoodsType::BLOCK_CHARACTER_STORY))
                return false;
            if (IsExpired()) ResetPeriod();
            return true;
    }
}

bool ShopInfo::IsExpired() const {
    if (!HasPeriod()) return false;
    const DateTime now = Now();
    UserShopInfo& user = User();
    // Whoever has set his clock back waits for no longer than a whole period, and gets nothing by it either.
    if (auto end = PeriodEnd(now); end && unlockType != PURCHASE_DAYS)
        user.expiredTicks = std::min(user.expiredTicks, end->ticks);
    // Nor does a clock that is set ahead bring a new day.
    if (unlockType == REPEAT_DAILY && !DayMark{user.PurchaseDate(), user.purchased}.HasPassed()) return false;
    return user.IsExpiredAt(now);
}

DateTime ShopInfo::GetOfferEnd() const {
    if (HasPeriod()) return User().ExpiredDate();
    return discountInfo ? GridRowPacks::discount().until : DateTime();
}

// Of one that begins now; none if it can't.
std::optional<DateTime> ShopInfo::PeriodEnd(DateTime now) const {
    const DateTime midnight = now.Date();
    switch (unlockType) {
        case REPEAT_DAILY:
            return DailyResetHelper::GetNextMidnight(now);
        case REPEAT_TIME: {
            const TimeSpan step = TimeSpan::FromMinutes(std::max(1, unlockTime));
            return midnight + TimeSpan{step.ticks * ((now - midnight).ticks / step.ticks + 1)};
        }
        case LIMIT_TIME:
        case REPEAT_LIMIT_TIME:
        case DAY_OPEN:
            return now + TimeSpan::FromMinutes(unlockTime);
        case PURCHASE_DAYS:
            return DateTime{1, now.kind}; // only a purchase begins one
        case REPEAT_MONTHLY:
            return midnight.AddDays(1 - midnight.Day()).AddMonths(1);
        case REPEAT_UNLOCK_DATE:
            return UnlockDates() ? std::optional(UnlockDates()->unlockEndDate) : std::nullopt;
        case DISCOUNT_CONFIG: {
            const auto sale = Shop().GetSale();
            return sale ? std::optional(sale->endDate) : std::nullopt;
        }
        case EVENT_GAMBLE:
            return ShopHooks::gambleShopEnd(groupID);
        case NONE:
        case ENTER_SHOP_DAY:
            return {};
        default:
            return DateHelper::GetWeekWindow(now, int(unlockType) - int(SUNDAY), unlockTime).end;
    }
}

void ShopInfo::ResetPeriod() const {
    const bool hasSpentEnough = IsPriceRangeMet();
    const auto end = PeriodEnd(Now());
    if (!end || (!hasSpentEnough && unlockPriceInfo->Is(UnlockPriceType::BEFORE_SET_EXPIRE))) return;
    UserShopInfo& user = User();
    user.expiredTicks = end->ticks;
    user.todayCount = 0;
    if (unlockType == DAY_OPEN) user.unlockVal = Features::currentDayNumber();
    if (unlockType == DISCOUNT_CONFIG) user.resetNumber = Shop().GetSale()->resetNumber;
    if (unlockPriceInfo && unlockPriceInfo->Is(UnlockPriceType::AFTER_SET_EXPIRE)) user.isPricePassed = hasSpentEnough;
}

bool ShopInfo::IsPriceRangeMet() const {
    if (!unlockPriceInfo || unlockPriceInfo->unlockPriceType == UnlockPriceType::NONE) return true;
    const auto& [id, type, min, max, days] = *unlockPriceInfo;
    const int64_t spent = Shop().GetAccumulatedPurchasePrice(days);
    return (min < 0 || spent >= min) && (max < 0 || spent <= max);
}

bool ShopInfo::IsOnSale() const {
    UserShopInfo& user = User();
    const UserShopInfo before = user;
    const bool isOnSale = IsVisible() && IsPurchasable();
    user = before;
    return isOnSale;
}

bool ShopInfo::IsFreeAvailable() const { return Purchase() == PurchaseType::FREE && IsOnSale(); }

int ShopInfo::GetDailyLimit() const {
    auto story = shopType == ShopType::BLOCK_CHARACTER_STORY ? ShopCharacterStoryBlockData() : nullptr;
    return story ? int(story->costList.size()) : buyCount;
}

int ShopInfo::GetItemsLeft() const {
    if (const int limit = GetDailyLimit(); limit > 0) return limit - User().todayCount;
    return buyTotal < 1 ? -1 : buyTotal - User().totalCount;
}

PurchaseType ShopInfo::Purchase() const {
    if (auto block = ShopBlockData()) return block->purchase;
    if (auto story = ShopCharacterStoryBlockData()) return story->purchase;
    return purchase;
}

int ShopInfo::GetCost() const {
    const int bought = User().todayCount;
    if (shopType == ShopType::ENERGY && purchase == PurchaseType::JEWEL)
        return bought < 1 ? 5 : std::min(10 * bought, 1000);
    if (auto story = ShopCharacterStoryBlockData(); story && !story->costList.empty())
        return story->costList[std::min(size_t(bought), story->costList.size() - 1)];
    auto block = ShopBlockData();
    return block ? block->cost : cost;
}

Price ShopInfo::GetPrice() const {
    switch (Purchase()) {
        case PurchaseType::JEWEL:
            return {UserGoodsKind::Jewel, GetCost()};
        case PurchaseType::COIN:
            return {UserGoodsKind::Coin, GetCost()};
        default:
            return {UserGoodsKind::Jewel, 0};
    }
}

std::string ShopInfo::GetPriceText() const {
    auto product = IapInfoData();
    return product ? product->PriceLocal() : "";
}

double ShopInfo::GetAmount() const {
    auto product = IapInfoData();
    return product ? product->AmountLocal() : 0;
}

const ShopInfo* ShopInfo::UsualOffer() const {
    return discountInfo ? Shop().GetShopInfoByID(discountInfo->targetShopID) : nullptr;
}

int ShopInfo::GetDiscountPercent() const {
    const double usual = UsualOffer() ? UsualOffer()->GetAmount() : 0, now = GetAmount();
    return now > 0 && now < usual ? int(100 * (usual - now) / usual) : 0;
}

bool ShopInfo::IsBestValue() const {
    auto value = [](const ShopInfo* item) {
        return item->GetAmount() > 0 && item->IsVisible() ? item->GetTotalGoodsCount() / item->GetAmount() : 0;
    };
    return value(this) > 0 && std::ranges::max(Shop().GetShopInfoListByType(shopType), {}, value) == this;
}

std::string ShopInfo::GoodsID() const {
    if (!val.empty()) return val;
    if (auto story = ShopCharacterStoryBlockData()) return story->blockID;
    auto block = ShopBlockData();
    return block ? block->blockID : "";
}

std::string ShopInfo::BlockIcon() const {
    auto block = ShopBlockData();
    return block ? block->blockID : resIcon;
}

std::vector<UserGoodsKind> ShopInfo::GetDisplayGoodsKinds() const {
    using enum UserGoodsKind;
    std::vector<ShopGoodsType> given{goods};
    for (auto& row : packageList) given.push_back(row.goods);
    std::vector<UserGoodsKind> kinds;
    for (auto type : given)
        if (auto kind = GoodsKindOf(type); (kind == Coin || kind == Jewel || kind == Energy || kind == GamblePoint) &&
                                           !std::ranges::count(kinds, kind))
            kinds.push_back(kind);
    return kinds;
}

std::string ShopInfo::GetName() const {
    const bool isBlock = goods == ShopGoodsType::BLOCK || ShopBlockData() || ShopCharacterStoryBlockData();
    return TextHelper::GetText(isBlock ? "block_name_" + GoodsID() : fmt::format("shop_name_{}", shopID));
}

std::string ShopInfo::GetDescription() const { return TextHelper::GetText(fmt::format("shop_desc_{}", shopID)); }

std::string ShopInfo::GetRefundNoticeText() const {
    // Korea's law wants it said like this.
    if (SystemUserSetting::Instance().countryCode != "KR") return TextHelper::GetText("refund_notices_store");
    const bool isGoods = shopType == ShopType::JEWEL || shopType == ShopType::COIN;
    return TextHelper::GetText(isGoods ? "refund_notices_7day_goods" : "refund_notices_no");
}

ShopOffer::ShopOffer(const ShopInfo& item)
    : item(item), isOpen(item.IsVisible() && item.IsPurchasable()), price(item.GetPrice()), goodsID(item.GoodsID()) {}

bool ShopOffer::IsStillThere() const {
    const ShopOffer now(item);
    return isOpen && now.isOpen && now.price == price && now.goodsID == goodsID;
}

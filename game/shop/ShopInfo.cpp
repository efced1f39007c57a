/*
 * Decides for a single offer whether it is seen, whether it can be bought, what it costs and what
 * it gives. The answers come from its table rows, the clock and the player's record, which User
 * fetches from ShopInfoManager. Periods are worked out on a copy of that record: Current begins a
 * due one there, and nothing of it is kept until Seen or ResetPeriod writes it back. ShopOffer
 * takes down what the player was shown, so that a purchase can be refused if that has changed
 * since.
 */
#include "game/shop/ShopInfo.h"

#include "game/board/InGameGridExpand.h"
#include "game/core/DateHelper.h"
#include "game/core/Features.h"
#include "game/core/Hold.h"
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

const IapInfo* ShopInfo::IapInfoData() const { return catalogue->GetIABByID(iapID); }

const ShopBlock* ShopInfo::ShopBlockData() const {
    if (goods != ShopGoodsType::BLOCK_RAND) return nullptr;
    // The block drawn is kept in the player's record, so whoever looks next finds the same one. A
    // new one is drawn when the kept id is no longer in the tables.
    if (auto block = catalogue->GetShopBlockById(User().shopBlock)) return block;
    const auto drawn = Shop().GetShopBlockRandomList(1, Features::currentDayNumber());
    if (drawn.empty()) return nullptr;
    User().shopBlock = drawn[0]->id;
    return drawn[0];
}

const ShopCharacterStoryBlock* ShopInfo::ShopCharacterStoryBlockData() const {
    return goods == ShopGoodsType::BLOCK_CHARACTER_STORY
               ? catalogue->GetShopCharacterStoryBlockById(User().shopCharacterStoryBlock)
               : nullptr;
}

// The rows have to be sorted by their start. With one that starts in March and one in September,
// May gives the first, October the second, and January, before both, the first again, whose season
// IsInSeason then denies. Null means no rows, and so no season to keep to.
const ShopUnlockDateInfo* ShopInfo::UnlockDates() const {
    const ShopUnlockDateInfo* last = nullptr;
    for (auto& row : unlockDates)
        if (!last || row.unlockStartDate <= Now()) last = &row;
    return last;
}

// PeriodEnd must not call this, not even by a detour, or the two would call each other forever. An
// example of the cut: an offer of 60 minutes runs until 15:00 and the clock is set back to 10:00.
// One begun now would end at 11:00, so that becomes its end.
UserShopInfo& ShopInfo::User() const {
    UserShopInfo& user = Shop().GetUserShopInfo(shopID);
    // Whoever has set his clock back waits for no longer than a whole period, and gets nothing by it either. Only what
    // comes each week is then another one.
    if (const auto end = PeriodEnd(); end && user.expiredTicks > end->ticks)
        user.expiredTicks = unlockType < SUNDAY ? end->ticks : 0;
    return user;
}

bool ShopInfo::IsUsedOnThisPlatform() const {
    return used == ShopUsedPlatform::ALL || used == ShopUsedPlatform::AOS || used == ShopUsedPlatform::FORCE_AOS;
}

bool ShopInfo::IsVisible() const {
    if (!IsUsedOnThisPlatform() || (buyTotal > 0 && User().totalCount >= buyTotal)) return false;
    if (!IsInSeason() || !IsTargetMet()) return false;
    // These kinds stay in sight when they are sold out, until they can be bought again. The others
    // vanish as soon as they can't be bought.
    return unlockType == NONE || unlockType == REPEAT_DAILY || unlockType == REPEAT_TIME || IsPurchasable();
}

bool ShopInfo::IsInSeason() const {
    auto dates = UnlockDates();
    return !dates || DateHelper::IsBetween(Now(), dates->unlockStartDate, dates->unlockEndDate);
}

const ShopInfo* ShopInfo::Target() const { return catalogue->GetShopInfoByID(atoi(targetVal.c_str())); }

bool ShopInfo::IsTargetMet() const {
    switch (target) {
        case ShopTargetType::SHOP_BUY:
            return Target() && Target()->User().HasBought();
        case ShopTargetType::SHOP_CLEAR:
            return Target() && Target()->User().totalCount >= Target()->buyTotal;
        case ShopTargetType::RANK_JOIN:
            // Once its time has begun, the offer stays until that is over, even if the race ends
            // first.
            return ShopHooks::isRacing() || (unlockType == LIMIT_TIME && User().HasExpiry());
        case ShopTargetType::QUEST_OPEN:
            return Features::isQuestCleared(targetVal) || Features::firstReceivedQuest() == targetVal;
        case ShopTargetType::QUEST_CLEAR:
            return Features::isQuestCleared(targetVal);
        case ShopTargetType::CHARACTER_STORY_QUEST:
            return ShopHooks::receivedStoryQuest() == targetVal;
        case ShopTargetType::SHOP_HIDE: {
            // Two offers may hide each other. Without this mark each would ask the other without
            // end.
            if (isAsked) return true; // one that it hides asks in turn
            const Hold asking(isAsked);
            return std::ranges::none_of(FromText<std::vector<int>>(targetVal), [&](int id) {
                auto other = catalogue->GetShopInfoByID(id);
                return other && other->IsVisible();
            });
        }
        default:
            return true;
    }
}

bool ShopInfo::IsPurchasable() const {
    if (!IsInSeason() || (goods == ShopGoodsType::PASS_ITEM && !ShopHooks::isPassOnSale())) return false;
    // Count and period are both taken from the record as it counts now, so a limit used up in the
    // last period doesn't block the new one.
    const UserShopInfo user = Current();
    if (!IsOpen(user)) return false;
    if (const int limit = GetDailyLimit(); limit > 0 && user.todayCount >= limit) return false;
    return !unlockPriceInfo || !unlockPriceInfo->Is(UnlockPriceType::AFTER_SET_EXPIRE) || user.isPricePassed;
}

// Its periods.

UserShopInfo ShopInfo::Current() const {
    // A copy, so that merely asking for a price or a limit doesn't start the clock of an offer
    // nobody has seen.
    UserShopInfo user = User();
    if (IsPeriodDue(user)) Begin(user);
    return user;
}

void ShopInfo::Seen() const {
    // One that is weighed when its period begins may fail and so never be visible. Its period is
    // written down all the same; otherwise it would be weighed anew at each look, and money spent
    // later would open it in the middle.
    const bool isWeighed = unlockPriceInfo && unlockPriceInfo->Is(UnlockPriceType::AFTER_SET_EXPIRE);
    if (IsVisible() || (isWeighed && IsInSeason() && IsTargetMet())) User() = Current();
}

bool ShopInfo::IsOver(const UserShopInfo& user) const {
    // Nor does a clock that is set ahead bring a new day.
    const bool isSameDay = unlockType == REPEAT_DAILY && !DayMark{user.PurchaseDate(), user.purchased}.HasPassed();
    return !isSameDay && user.IsExpiredAt(Now());
}

bool ShopInfo::IsPeriodDue(const UserShopInfo& user) const {
    switch (unlockType) {
        case NONE: // he may have so many a day all the same
            return user.IsTodayCountStale(Now());
        case LIMIT_TIME:
            return !user.HasExpiry();
        case REPEAT_LIMIT_TIME:
            // The pause counts from the end of the last period. With 60 minutes of offer and 120
            // of pause, one that begins at 10:00 ends at 11:00, and the next can begin after
            // 13:00.
            return !user.HasExpiry() || user.ExpiredDate() + TimeSpan::FromMinutes(repeatTime) < Now();
        case DAY_OPEN: { // not on the day of the one before it
            auto before = target == ShopTargetType::SHOP_CLEAR && user.unlockVal == 0 ? Target() : nullptr;
            // If the one before it began on day 4, this one isn't due on day 4 but on day 5. Once
            // it has begun itself, its own day counts.
            return (before ? before->User().unlockVal : user.unlockVal) < Features::currentDayNumber();
        }
        case DISCOUNT_CONFIG:
            // A higher resetNumber in the sale begins the period anew although the old one still
            // runs, and so gives back the purchases it allows.
            return Sale() && (IsOver(user) || user.resetNumber < Sale()->resetNumber);
        case ENTER_SHOP_DAY:
            return false;
        default: // what lies on a shelf is replaced as a whole
            // For those two ShopInfoManager calls ResetPeriod when it fills the shelf, so that
            // blocks and periods change together.
            return IsOver(user) && goods != ShopGoodsType::BLOCK_RAND && goods != ShopGoodsType::BLOCK_CHARACTER_STORY;
    }
}

void ShopInfo::Begin(UserShopInfo& user) const {
    const bool hasSpentEnough = IsPriceRangeMet();
    // Here the period doesn't begin at all and the record stays as it was, so it is tried again
    // the next time. With AFTER_SET_EXPIRE it begins and the result is noted for the whole of it.
    // unlockPriceInfo is there, as without it IsPriceRangeMet is true.
    if (HasPeriod() && !hasSpentEnough && unlockPriceInfo->Is(UnlockPriceType::BEFORE_SET_EXPIRE)) return;
    user.todayCount = 0;
    if (const auto end = PeriodEnd()) user.expiredTicks = end->ticks;
    if (unlockType == DAY_OPEN) user.unlockVal = Features::currentDayNumber();
    if (Sale()) user.resetNumber = Sale()->resetNumber;
    if (unlockPriceInfo && unlockPriceInfo->Is(UnlockPriceType::AFTER_SET_EXPIRE)) user.isPricePassed = hasSpentEnough;
}

bool ShopInfo::IsOpen(const UserShopInfo& user) const {
    const int day = Features::currentDayNumber();
    switch (unlockType) {
        case NONE:
        case PURCHASE_DAYS: // whoever buys one that still runs has it for longer
            return true;
        case ENTER_SHOP_DAY:
            // With unlockVal 4 it is closed on day 5 and open on day 6. With 0 it is open from day
            // 3 on, odd days too.
            return day > 2 && (user.unlockVal == 0 || (day % 2 == 0 && user.unlockVal < day));
        case REPEAT_DAILY:
        case REPEAT_TIME:
        case REPEAT_MONTHLY:
        case REPEAT_UNLOCK_DATE:
        case DISCOUNT_CONFIG:
        case EVENT_GAMBLE:
            // Who hasn't spent enough for another period still has what is left of the last one.
            return PeriodEnd() && (!IsOver(user) || IsPeriodDue(user));
        default:
            return PeriodEnd() && !IsOver(user);
    }
}

// For the kinds that last unlockTime minutes from now, each call gives a later end. It stands
// still only once Begin has written it into the record.
std::optional<DateTime> ShopInfo::PeriodEnd() const {
    const DateTime now = Now(), midnight = now.Date();
    switch (unlockType) {
        case REPEAT_DAILY:
            return DailyResetHelper::GetNextMidnight(now);
        case REPEAT_TIME: {
            // The steps are counted from midnight. With 240 minutes at 10:30, 630 / 240 is 2, so
            // the end is the third step, 12:00. The lower bound of 1 keeps a table value of 0 from
            // dividing by zero.
            const TimeSpan step = TimeSpan::FromMinutes(std::max(1, unlockTime));
            return midnight + TimeSpan{step.ticks * ((now - midnight).ticks / step.ticks + 1)};
        }
        case LIMIT_TIME:
        case REPEAT_LIMIT_TIME:
        case DAY_OPEN:
            return now + TimeSpan::FromMinutes(unlockTime);
        case REPEAT_MONTHLY:
            // Back to the first of the month before a month is added: from the 17th that is 16
            // days back. Months differ in length, so the other way round could miss.
            return midnight.AddDays(1 - midnight.Day()).AddMonths(1);
        case REPEAT_UNLOCK_DATE:
            return UnlockDates() && IsInSeason() ? std::optional(UnlockDates()->unlockEndDate) : std::nullopt;
        case DISCOUNT_CONFIG:
            return Sale() ? std::optional(Sale()->endDate) : std::nullopt;
        case EVENT_GAMBLE:
            return ShopHooks::gambleShopEnd(groupID);
        case NONE:
        case PURCHASE_DAYS: // only a purchase begins one
        case ENTER_SHOP_DAY:
            return {};
        default: {
            // The weekdays have to follow SUNDAY without a gap in the enum, as the distance from
            // it is taken for the day of the week.
            const DateTime end = DateHelper::GetWeekWindow(now, int(unlockType) - int(SUNDAY), unlockTime).end;
            return now <= end ? std::optional(end) : std::nullopt;
        }
    }
}

DateTime ShopInfo::GetOfferEnd() const {
    if (HasPeriod()) return Current().ExpiredDate();
    return discountInfo ? GridRowPacks::discount().until : DateTime();
}

const ShopDiscountConfig* ShopInfo::Sale() const {
    auto sale = unlockType == DISCOUNT_CONFIG ? Shop().GetSale() : nullptr;
    return sale && std::ranges::count(sale->shopInfos, shopID) ? sale : nullptr;
}

bool ShopInfo::IsPriceRangeMet() const {
    if (!unlockPriceInfo || unlockPriceInfo->unlockPriceType == UnlockPriceType::NONE) return true;
    const auto& [id, type, min, max, days] = *unlockPriceInfo;
    const int64_t spent = Shop().GetAccumulatedPurchasePrice(days);
    // A negative bound is none, and both bounds count as inside: with 0 and 10000, whoever has
    // spent exactly 10000 still gets it.
    return (min < 0 || spent >= min) && (max < 0 || spent <= max);
}

bool ShopInfo::IsFreeAvailable() const { return Purchase() == PurchaseType::FREE && IsOnSale(); }

int ShopInfo::GetDailyLimit() const {
    auto story = shopType == ShopType::BLOCK_CHARACTER_STORY ? ShopCharacterStoryBlockData() : nullptr;
    // On the story shelf each price in the list is one purchase, so three prices allow three in a
    // period.
    return story ? int(story->costList.size()) : buyCount;
}

int ShopInfo::GetItemsLeft() const {
    // The limit of the period goes before the one for ever: with 3 allowed and 1 bought, 2 are
    // left, whatever buyTotal says.
    if (const int limit = GetDailyLimit(); limit > 0) return limit - Current().todayCount;
    return buyTotal < 1 ? -1 : buyTotal - User().totalCount;
}

PurchaseType ShopInfo::Purchase() const {
    if (auto block = ShopBlockData()) return block->purchase;
    if (auto story = ShopCharacterStoryBlockData()) return story->purchase;
    return purchase;
}

int ShopInfo::GetCost() const {
    const int bought = Current().todayCount;
    // The first costs 5, the second 10, the third 20 and so on up to 1000. A new period starts at
    // 5 again, since the count is that of Current.
    if (shopType == ShopType::ENERGY && purchase == PurchaseType::JEWEL)
        return bought < 1 ? 5 : std::min(10 * bought, 1000);
    // Past the end of the list the last price stays.
    if (auto story = ShopCharacterStoryBlockData(); story && !story->costList.empty())
        return story->costList[std::min(size_t(bought), story->costList.size() - 1)];
    auto block = ShopBlockData();
    return block ? block->cost : cost;
}

// With another way to pay this doesn't compile until it says what that costs.
#pragma GCC diagnostic error "-Wswitch"
Price ShopInfo::GetPrice() const {
    switch (Purchase()) {
        case PurchaseType::JEWEL:
            return {UserGoodsKind::Jewel, GetCost()};
        case PurchaseType::COIN:
            return {UserGoodsKind::Coin, GetCost()};
        case PurchaseType::FREE:
        case PurchaseType::ADS:
        case PurchaseType::CASH:
            break;
    }
    return {UserGoodsKind::Jewel, 0};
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
    return discountInfo ? catalogue->GetShopInfoByID(discountInfo->targetShopID) : nullptr;
}

int ShopInfo::GetDiscountPercent() const {
    const double usual = UsualOffer() ? UsualOffer()->GetAmount() : 0, now = GetAmount();
    // Rounded down: 2 instead of 3 is 33 percent. A missing price gives 0, and a usual one of 0
    // never gets to the division, as now has to lie between.
    return now > 0 && now < usual ? int(100 * (usual - now) / usual) : 0;
}

bool ShopInfo::IsBestValue() const {
    auto value = [](const ShopInfo* item) {
        return item->GetAmount() > 0 && item->IsVisible() ? item->GetTotalGoodsCount() / item->GetAmount() : 0;
    };
    // What is hidden or has no price counts as 0. If two are equal, max returns the first, so just
    // one of them gets the mark. 100 for 2 is worth 50 and loses to 300 for 5, which is worth 60.
    return value(this) > 0 && std::ranges::max(catalogue->GetShopInfoListByType(shopType), {}, value) == this;
}

std::string ShopInfo::GoodsID() const {
    if (!val.empty()) return val;
    if (auto story = ShopCharacterStoryBlockData()) return story->blockID;
    auto block = ShopBlockData();
    return block ? block->blockID : "";
}

std::vector<ShopPackage> ShopInfo::Wares() const {
    std::vector<ShopPackage> wares = packageList;
    // Rows of another type don't come with the purchase itself. ShopInfoManager hands out the
    // daily ones day by day, and they would be given twice if they stayed here.
    std::erase_if(wares, [](auto& row) { return row.type != ShopPackageType::NONE; });
    const std::string block = GoodsID();
    if (!block.empty())
        wares.push_back({.goods = goods, .val = block, .count = 1});
    else if (goods != ShopGoodsType::NONE)
        wares.push_back({.goods = goods, .count = GetTotalGoodsCount(), .icon = resIcon});
    return wares;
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
    : item(item), isOpen(item.IsOnSale()), price(item.GetPrice()), goodsID(item.GoodsID()) {
    // Being offered is being seen, so the period starts here. For the same reason IsStillThere,
    // which makes a second offer, starts one that has become due.
    item.Seen();
}

bool ShopOffer::IsStillThere() const {
    const ShopOffer now(item);
    // Prices that rise with each purchase make this refuse a second go with the same offer: energy
    // offered for 5 costs 10 after it is bought.
    return isOpen && now.isOpen && now.price == price && now.goodsID == goodsID;
}

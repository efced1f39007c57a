/*
 * Keeps what the player has bought, fills the shelves of blocks and hands out what a purchase
 * gives. Purchases for goods, paid ones and prizes go through the same Give, which hands over the
 * wares and updates the record, and then through Bought, which reports the sale and saves to the
 * server. Payments are known by their transaction id, so that none is given twice. Packs that run
 * for days are looked at on each visit and after each purchase, and their rewards of the day go to
 * the post box. The shelves are filled when somebody asks for their list.
 */
#include "game/shop/ShopInfoManager.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/BlockCountHelper.h"
#include "game/board/InGameGridExpand.h"
#include "game/board/InventorySlotShop.h"
#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/SaveDataManager.h"
#include "game/core/Timers.h"
#include "game/core/VisitSteps.h"
#include "game/core/WeightedRandomPicker.h"
#include "game/economy/Earn.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/platform/AdsManager.h"
#include "game/shop/LastingPurchase.h"
#include "game/shop/ShopStatistics.h"

MODULE(ShopInfoManager)

static const bool connected = InventorySlotShop::isInShop.Set([](int shopID) {
    return ShopInfoManager::Instance().GetShopInfoByID(shopID) != nullptr;
}) && Rewards::giveShopItem.Set([](int shopID) { ShopInfoManager::Instance().GiveShopItem(shopID); }) &&
                              Features::hasPaid.Set([] { return ShopInfoManager::Instance().CountPayments() > 0; });

VISIT_STEP(PeriodRewards) {
    auto& shop = ShopInfoManager::Instance();
    // Rewards of the day come on a visit even if the player never opens the shop.
    shop.CheckPeriodShopRewards();
    // What depends on what he has spent is decided when its time begins, whether he sees it or not.
    for (auto& item : shop.GetShopInfoListAll())
        if (item.unlockPriceInfo) item.Seen();
    co_return;
}

static DateTime Now() { return TimeManager::Instance().GetNow(); }

// The player's own, made when it is first asked for.
template <class Record>
static Record& FindOrAdd(std::list<Record>& records, int shopID) {
    // References to records are held while others are looked up and added. A list keeps its
    // elements in place when it grows; a vector would move them.
    auto found = std::ranges::find(records, shopID, &Record::shopID);
    return found == records.end() ? records.emplace_back(Record{shopID}) : *found;
}

// What has been paid for must neither get lost nor come twice. Both records are of the same save, so the shorter one
// lacks something that couldn't be read.
void ShopInfoManager::Loaded() {
    if (ToText(*spare).size() > ToText(*data).size()) *data = *spare;
    GridRowPacks::changed();
}

void ShopInfoManager::Save() {
    *spare = *data;
    // The copy has to be made before this, so that both are written with the same purchases.
    ISaveLoad::Save();
}

std::vector<const ShopInfo*> ShopInfoManager::GetShopInfoList(ShopType type) {
    auto list = GetShopInfoListByType(type);
    std::erase_if(list, [](auto item) { return !item->IsVisible(); });
    // Taken before any shelf is filled, as ResetPeriod gives the places a new end and they would
    // no longer look expired.
    const bool isOver = std::ranges::any_of(list, &ShopInfo::IsExpired);
    // A single place whose time is over has the whole shelf drawn anew, and so does a shelf on
    // which nothing can be bought any more. For this type, asking for the list can therefore
    // change what lies there.
    if (type == ShopType::BLOCK && (isOver || std::ranges::none_of(list, &ShopInfo::IsPurchasable)))
        SetUserShopBlockRandomItemList(list, Features::currentDayNumber());
    if (type == ShopType::BLOCK_CHARACTER_STORY) {
        if (!GameManager::GetManager<GameManager>("CharacterStory")) return {}; // they are for its board
        const std::string quest = ShopHooks::receivedStoryQuest();
        // Another quest wants other blocks, so its shelf doesn't wait for the old period to end.
        if (isOver || std::ranges::any_of(list, [&](auto item) { return item->User().additionalData != quest; }))
            SetUserShopCharacterStoryBlockItemList(list, quest);
        // There may be more places than blocks for the quest. Those without a block aren't shown.
        std::erase_if(list, [](auto item) { return !item->ShopCharacterStoryBlockData(); });
    }
    // Nobody shall pay beside a story for what then lies on the town's board.
    auto isForTown = [](auto item) {
        const bool isBlock = item->goods == ShopGoodsType::BLOCK || item->goods == ShopGoodsType::BLOCK_RAND;
        return isBlock && item->purchase != PurchaseType::FREE && item->purchase != PurchaseType::ADS;
    };
    if (GameManager::GetManager<GameManager>("CharacterStory")) std::erase_if(list, isForTown);
    return list;
}

UserShopInfo& ShopInfoManager::GetUserShopInfo(int shopID) { return FindOrAdd(data->shopInfoList, shopID); }

const UserPurchaseInfo* ShopInfoManager::GetUserPurchaseInfo(const std::string& transactionID) const {
    return FindRow(data->purchaseList, &UserPurchaseInfo::transactionID, transactionID);
}

bool ShopInfoManager::AddUserPurchaseInfo(const UserPurchaseInfo& info) {
    // A payment without an id couldn't be recognised when it comes again, so it isn't recorded,
    // just like one that is known already.
    if (info.transactionID.empty() || GetUserPurchaseInfo(info.transactionID)) return false;
    data->purchaseList.push_back(info);
    return true;
}

// The old pack with two rows for the board is two packs today, of which the second gives more.
bool ShopInfoManager::VersionMigration() {
    // The version is raised at the end, so a save goes through this once. A second time would
    // count the purchases and post the package again.
    if (data->ver != 0) return false;
    for (auto& old : GetShopInfoListAll()) {
        // User makes a record where there is none, which does no harm here: a new one has bought
        // nothing.
        if (old.soldAs.empty() || !old.User().HasBought()) continue;
        for (int shopID : old.soldAs) {
            UserShopInfo& user = GetUserShopInfo(shopID);
            // The packs that took its place count as bought, so that their limits hold for him
            // too.
            ++user.totalCount;
            ++user.todayCount;
            user.purchaseTicks = Now().ticks;
            AppEventLog::SendEventAction(AppEventName::SHOP_PACKAGE, "Migration", shopID);
        }
        PostShopPackage(old.soldAs.back(), "postbox_oldboard_reward");
    }
    ++data->ver;
    SaveDataManager::Instance().SaveAll();
    return true;
}

bool ShopInfoManager::PurchaseShopItem(const ShopOffer& offer) {
    // Between the question and the answer the period may have ended or the shelf been replaced.
    // Then nothing is paid and nothing given.
    if (!offer.IsStillThere()) return false;
    auto give = [&] {
        Give(offer.item);
        return true;
    };
    // The goods are handed over inside Pay. If it refuses, neither statistics nor server hear of a
    // sale.
    if (!Pay(offer.price, ShopStatistics::SpendItemOf(offer.item.shopType), give)) return false;
    Bought(offer.item, offer.price, ShopStatistics::SourceOf(offer.item));
    return true;
}

bool ShopInfoManager::PurchaseShopItem(const ShopInfo& item, const UserPurchaseInfo& payment) {
    // The store may report the same payment more than once. The second time this is false and
    // nothing is given.
    if (payment.transactionID.empty() || GetUserPurchaseInfo(payment.transactionID)) return false;
    // Wares and payment are saved together. If one were saved without the other, a payment would
    // be lost or its wares would come again.
    SaveDataManager::Instance().SaveTogether([&] {
        Give(item);
        AddUserPurchaseInfo(payment);
    });
    Bought(item, {}, EarnSource::IAP);
    return true;
}

// For purchases that the store still knows but this save doesn't. The item needs a store product,
// as its id is read at once. Unlike a new purchase it gives back slots and running days, but no
// goods that could have been spent already.
bool ShopInfoManager::RestoreShopItem(const ShopInfo& item, const std::string& transactionID, DateTime paidAt) {
    const std::string& product = item.IapInfoData()->ProductID();
    const DateTime end = EndOfPurchase(*this, product, paidAt);
    if (GetUserPurchaseInfo(transactionID)) return false;
    SaveDataManager::Instance().SaveTogether([&] {
        auto info = UserPurchaseInfo::At(paidAt, product, transactionID);
        info.isRestored = true;
        AddUserPurchaseInfo(info);
        UserShopInfo& user = item.User();
        ++user.totalCount;
        for (auto& row : item.packageList)
            if (row.goods == ShopGoodsType::INVEN_SLOT) Give(item, row);
        // This leaves just the lambda; the save to the server below still happens. A purchase that
        // ends no later than what the player has changes nothing about his days.
        if (item.unlockType != ShopUnlockType::PURCHASE_DAYS || end <= user.ExpiredDate()) return;
        user.purchaseTicks = paidAt.ticks;
        user.expiredTicks = end.ticks;
        user.seenExpiredPopup = false;
        // Comes after the new end is set, as the reward of the day and the time without ads depend
        // on it.
        CheckPeriodShopRewards();
    });
    SaveDataManager::Instance().ServerSave();
    GridRowPacks::changed();
    return true;
}

void ShopInfoManager::GiveShopItem(int shopID) {
    auto item = GetShopInfoByID(shopID);
    // Prizes are named by id in other tables, which may know one that the shop doesn't.
    if (!item) return LogError("The shop knows no {}, so nobody can win it", shopID);
    SaveDataManager::Instance().SaveTogether([&] { Give(*item); });
    Bought(*item, {}, EarnSource::FREE);
}

void ShopInfoManager::Bought(const ShopInfo& item, const Price& price, EarnSource source) {
    ShopStatistics::Sold(item, price, source);
    SaveDataManager::Instance().ServerSave();
    GridRowPacks::changed();
}

// All that comes with a purchase, and the note that it has been made.
void ShopInfoManager::Give(const ShopInfo& item) {
    // Boxes of an earlier purchase must not pass for those of this one. The STAMP_BOXES ware fills
    // it again.
    lastStampBoxes.reset();
    // The wares go first, while the record still says what the player was shown. The counts raised
    // below can change the next price.
    for (auto& ware : item.Wares()) Give(item, ware);

    const DateTime now = Now();
    UserShopInfo& user = item.User();
    // An offer without a period has no end that would clear its count, so a count from an earlier
    // day is dropped before this purchase is added.
    if (!item.HasPeriod() && user.IsTodayCountStale(now)) user.todayCount = 0;
    ++user.totalCount;
    ++user.todayCount;
    user.purchaseTicks = now.ticks;
    // Beside the date of the clock on the wall, for ShopInfo::IsOver, which needs both to tell
    // whether a day has really passed.
    user.purchased = Instant::Now();
    user.seenExpiredPopup = false;
    if (item.unlockType == ShopUnlockType::PURCHASE_DAYS) {
        // After a gap the pack starts afresh, and the days already paid out are forgotten with it.
        if (user.IsExpiredAt(now)) {
            user.paymentTicks = 1;
            user.paymentTickList.clear();
            user.paymentUtcTickList.clear();
        }
        // One that still runs gets longer.
        user.expiredTicks = (std::max(now, user.ExpiredDate()) + TimeSpan::FromMinutes(item.unlockTime)).ticks;
    }
    // Has to be last: it reads the date of purchase and the end written above, and posts the
    // rewards of the first day at once.
    CheckPeriodShopRewards();
}

// Nobody pays for what isn't given: without a line for each kind this doesn't compile.
#pragma GCC diagnostic error "-Wswitch"
void ShopInfoManager::Give(const ShopInfo& item, const ShopPackage& ware) {
    auto fill = [&](const std::string& box) {
        // The box belongs to a board: blocks of the story shelf go to that of the story, the
        // others to that of the town.
        for (auto& id : ware.AsRewards().blockIDs) RewardBlockBox::GetInstance(box).AddBlock(id);
    };
    switch (ware.goods) {
        case ShopGoodsType::NONE: // only a picture
            break;
        case ShopGoodsType::JEWEL:
        case ShopGoodsType::COIN:
        case ShopGoodsType::ENERGY:
        case ShopGoodsType::GAMBLE_POINT:
            GoodsManager::Instance().AddGoods(GoodsKindOf(ware.goods), ware.count);
            break;
        case ShopGoodsType::INVEN_SLOT:
            InventorySlotShop::GetInstance("Main").AddPaySlot(ware.count, item.shopID);
            break;
        case ShopGoodsType::BLOCK:
        case ShopGoodsType::BLOCK_RAND:
            fill("Main");
            break;
        case ShopGoodsType::BLOCK_CHARACTER_STORY:
            fill("CharacterStory");
            break;
        case ShopGoodsType::SHOP_BLOCK_RESET: {
            // They last until the next midnight and from there to the time of day of the purchase.
            // For a pack bought at 15:00, those given on the 3rd end on the 4th at 15:00.
            const DateTime end = DailyResetHelper::GetNextMidnight(Now()) + item.User().PurchaseDate().TimeOfDay();
            // Those left over from before go first, so unused ones don't pile up from day to day.
            std::erase_if(data->effects,
                          [](auto& effect) { return effect.type == ShopEffectType::BlockShopResetFree; });
            data->effects.insert(data->effects.end(), ware.count, {ShopEffectType::BlockShopResetFree, end.ticks});
            break;
        }
        case ShopGoodsType::ADS_REMOVE:
            // A negative count is taken as 0 days.
            AdsManager::Instance()->SetRemoveAdsEndDate(Now().AddDays(std::max(0, ware.count)));
            break;
        case ShopGoodsType::PASS_ITEM:
            ShopHooks::givePass();
            break;
        case ShopGoodsType::INFINITE_ENERGY:
            EnergyManager::Instance()->AddInfinityTime(ware.count);
            break;
        case ShopGoodsType::STAMP_BOXES:
            lastStampBoxes = Earn(ware.AsRewards(), EarnPlacement::SHOP, [] { return true; }).rewards;
            break;
    }
}

void ShopInfoManager::CheckPeriodShopRewards() {
    const DateTime now = Now(), utcNow = TimeManager::Instance().GetUtcNow();
    auto running = GetShopInfoListByType(ShopType::PERIOD);
    DateTime adsEnd;
    for (auto item : running)
        if (item->goods == ShopGoodsType::ADS_REMOVE) adsEnd = std::max(adsEnd, item->User().ExpiredDate());
    if (adsEnd > now) AdsManager::Instance()->SetRemoveAdsEndDate(adsEnd);

    // What remains are packs that still owe the player something today. Taking out those paid
    // today is what lets this be called as often as one likes.
    std::erase_if(running, [&](auto item) {
        auto& user = item->User();
        return user.HasPaidOn(now) || user.HasPaidAll() || user.IsLastDayOver(now, utcNow);
    });
    if (!running.empty())
        SaveDataManager::Instance().SaveTogether([&] {
            for (auto item : running) PostRewardsOfDay(*item);
        });
}

void ShopInfoManager::PostRewardsOfDay(const ShopInfo& item) {
    const DateTime now = Now(), utcNow = TimeManager::Instance().GetUtcNow();
    UserShopInfo& user = item.User();
    // The day of purchase is day 1, and dates count, not hours: bought on the 3rd at 23:00, the
    // 5th at 01:00 is day 3.
    const int day = 1 + (now.Date() - user.PurchaseDate().Date()).Days();
    ShopPost post{.id = fmt::format("{}_{}", item.shopID, utcNow.ticks),
                  .titleKey = fmt::format("shop_name_{}", item.shopID),
                  .titleFormatKey = "postbox_title_package_day",
                  .titleArgs = {std::to_string(std::max(1, day))},
                  .days = 3};
    for (auto& row : item.packageList)
        if (row.type == ShopPackageType::DAILY_POSTBOX) post.rewards.Add(row.AsRewards());
    if (post.rewards.IsEmpty()) return;

    const bool isSent = ShopHooks::post(post);
    AppEventLog::SendEventAction(isSent ? AppEventName::SHOP_PERIOD_PAYMENT : AppEventName::SHOP_PERIOD_PAYMENT_FAIL,
                                 std::to_string(item.shopID), day);
    if (!isSent) return; // the next time it is tried again
    // The day is marked as paid only after the post has been taken, so a failed one is tried again
    // and a delivered one doesn't come twice.
    user.paymentTicks = now.ticks;
    user.paymentTickList.push_back(now.ticks);
    user.paymentUtcTickList.push_back(utcNow.ticks);
    // Rows that don't go through the post box wait for it all the same. Given before, they would
    // come again with each new try.
    for (auto& row : item.packageList)
        if (row.type == ShopPackageType::DAILY_CUSTOM || row.goods == ShopGoodsType::SHOP_BLOCK_RESET) Give(item, row);
}

void ShopInfoManager::PostShopPackage(int shopID, const std::string& titleKey) {
    auto item = GetShopInfoByID(shopID);
    const auto rows = item ? item->packageList : std::vector<ShopPackage>();
    const int64_t millisecond = TimeManager::Instance().GetUtcNow().ticks / (TimeSpan::second / 1000) % 1000;
    size_t at = 0;
    do {
        ShopPost post{.id = fmt::format("{}_{}_{}", shopID, at, millisecond), .titleKey = titleKey, .days = 30};
        // Three rows to a present: seven rows make three, and their ids carry the row each begins
        // with, 0, 3 and 6, which keeps them apart.
        for (const size_t end = std::min(at + 3, rows.size()); at < end; ++at) post.rewards.Add(rows[at].AsRewards());
        ShopHooks::post(post);
    } while (at < rows.size());
}

static std::vector<const ShopInfo*> Helpers() {
    auto all = ShopInfoManager::Instance().GetShopInfoListByType(ShopType::PERIOD);
    // Only the platform decides here, not IsVisible, because the questions about expired packs
    // need those that have run out too.
    std::erase_if(all, [](auto item) { return !item->IsUsedOnThisPlatform(); });
    return all;
}

std::vector<const ShopInfo*> ShopInfoManager::GetSupportPacks() const {
    // One on trial can be had once, by those who don't know the other one that looks like it. While it lasts it stands
    // in that one's place.
    const auto all = Helpers();
    // Packs are taken out of this copy while both loops go over the untouched list.
    auto packs = all;
    for (auto trial : all)
        for (auto other : all) {
            if (trial == other || trial->buyTotal != 1 || trial->themeIndex != other->themeIndex) continue;
            if (!trial->User().IsExpiredAt(Now()))
                std::erase(packs, other);
            else if (trial->User().HasBought() || other->User().HasBought())
                std::erase(packs, trial);
        }
    return packs;
}

void ShopInfoManager::SeenExpiredSupportPacks() {
    for (auto item : Helpers())
        if (item->IsExpired()) item->User().seenExpiredPopup = true;
    SaveDataManager::Instance().SaveAll();
}

bool ShopInfoManager::IsExpiredSupportPack() const {
    return std::ranges::any_of(Helpers(), [](auto item) {
        return item->IsExpired() && item->User().HasBought() && !item->User().seenExpiredPopup;
    });
}

const ShopInfo* ShopInfoManager::GetExpiredSupportPackShopInfo() const {
    const ShopInfo* latest = nullptr;
    for (auto item : Helpers())
        if (item->IsExpired() && item->User().HasBought() &&
            (!latest || item->User().purchaseTicks > latest->User().purchaseTicks))
            latest = item;
    return latest;
}

bool ShopInfoManager::HasShopPurchaseFreeItem() const {
    const bool isStory = GameManager::GetManager<GameManager>("CharacterStory");
    return std::ranges::any_of(GetShopInfoListAll(), [&](auto& item) {
        return (item.shopType == ShopType::DAILY || item.shopType == ShopType::ENERGY ||
                (isStory && item.shopType == ShopType::BLOCK_CHARACTER_STORY)) &&
               item.IsFreeAvailable();
    });
}

int64_t ShopInfoManager::GetAccumulatedPurchasePrice(int days) const {
    // Whole days in UTC: with 7 on the 10th at any hour, payments made after the 3rd at 00:00
    // count. Less than 1 means since ever.
    const DateTime start = TimeManager::Instance().GetUtcNow().Date().AddDays(-days);
    int64_t sum = 0;
    for (auto& purchase : data->purchaseList) {
        const auto date = DateTime::ParseUtc(purchase.purchaseDate);
        auto product = GetIABByProduct(purchase.productID);
        // Summed by the price in the table, not by what the store charged, so that payments in
        // different currencies can be added up. Products that aren't in the table count nothing.
        if (product && (days < 1 || (date && *date > start))) sum += product->priceKrAOS;
    }
    return sum;
}

// One that the current quest lacks, or something that merges to it.
std::string ShopInfoManager::FindWantedBlock(const std::vector<const ShopBlock*>& onSale) const {
    // A wish that the player can already fulfil is passed over. For the others the blocks on sale
    // of the same merge group are gathered, up to the level wished for, since merging leads
    // upwards. One wish is then picked, and one of its steps; with none on sale the answer is
    // empty.
    auto& chain = BlockInfoManager::Instance().GetMergeChain();
    std::vector<std::vector<std::string>> ways; // the steps on sale towards each wish
    for (auto& id : WantedBlocks::wishes("Main")) {
        if (BlockCountHelper::CountUsableBlocks(id) > 0) continue;
        auto steps = chain.GetGroupBlockIDs(id);
        std::erase_if(steps, [&](auto& step) {
            return chain.GetLevel(step) > chain.GetLevel(id) ||
                   std::ranges::none_of(onSale, [&](auto block) { return block->blockID == step; });
        });
        if (!steps.empty()) ways.push_back(steps);
    }
    if (ways.empty()) return "";
    const auto& steps = Random::Shared().Pick(ways);
    return steps[Random::Shared().Range(0, int(steps.size()) - 1)]; // the last one would be too easy
}

// Draws by weight, and the same block never twice, so there may be fewer than count if little is
// on sale that day.
std::vector<const ShopBlock*> ShopInfoManager::GetShopBlockRandomList(int count, int day) const {
    const auto onSale = GetShopBlocksOfDay(day);
    std::vector<const ShopBlock*> drawn;
    auto draw = [&](auto isWelcome) {
        std::vector<std::pair<const ShopBlock*, int>> pool;
        for (auto block : onSale)
            if (isWelcome(block->blockID)) pool.emplace_back(block, block->Weight(day));
        // False ends the loop below, either because all is drawn or because nothing is left that
        // isn't there already.
        if (pool.empty() || int(drawn.size()) >= count) return false;
        drawn.push_back(WeightedRandomPicker(pool).Pick());
        return true;
    };
    const std::string wanted = FindWantedBlock(onSale);
    // If nothing is wanted no block matches, and all places are left to chance.
    draw([&](auto& id) { return id == wanted; });
    // Compared by blockID and not by row, as two rows may sell the same block.
    while (
        draw([&](auto& id) { return std::ranges::none_of(drawn, [&](auto block) { return block->blockID == id; }); })) {
    }
    // The wanted one lies where it can be bought.
    const int open = std::min(GetShopBlockOpenedSlotCount(), int(drawn.size()));
    if (open > 0) std::swap(drawn[0], drawn[Random::Shared().Range(0, open)]);
    return drawn;
}

void ShopInfoManager::SetUserShopBlockRandomItemList(const std::vector<const ShopInfo*>& shelf, int day) {
    const auto drawn = GetShopBlockRandomList(int(shelf.size()), day);
    for (size_t i = 0; i < shelf.size(); ++i) {
        // Places beyond what was drawn keep their block. Their period begins anew all the same, so
        // that the whole shelf ends together.
        if (i < drawn.size()) shelf[i]->User().shopBlock = drawn[i]->id;
        shelf[i]->ResetPeriod();
    }
}

UserShopBlockSetting& ShopInfoManager::GetUserShopBlockSetting(int shopID) {
    return FindOrAdd(data->shopBlockSettingList, shopID);
}

int ShopInfoManager::GetShopBlockOpenedSlotCount() const {
    return int(std::ranges::count_if(GetShopInfoListAll(), [&](auto& item) {
        // A place without a row among the settings is open from the start; the others count once
        // they are bought.
        auto setting = GetShopBlockSetting(item.shopID);
        return item.shopType == ShopType::BLOCK && (!setting || setting->IsBought());
    }));
}

bool ShopInfoManager::ExtendShopBlockSlot(const ShopBlockSetting& setting) {
    auto open = [&] {
        GetUserShopBlockSetting(setting.shopID).purchasedUtcTicks = TimeManager::Instance().GetUtcNow().ticks;
        return true;
    };
    // Whether the place is on offer is asked first, so nobody is charged for one that isn't.
    if (!setting.IsOfferable() || !Pay({UserGoodsKind::Jewel, setting.cost}, SpendItem::SHOP_SURPRISE_BLOCK_SLOT, open))
        return false;
    AppEventLog::SendEventAction(AppEventName::SHOP_BLOCK_SLOT, std::to_string(setting.shopID));
    return true;
}

Price ShopInfoManager::GetRestockPrice() const {
    // Free ones are used up first, then films, and after those it costs 10 jewels.
    const bool isFree = GetShopBlockResetFreeCount() > 0 || IsRestockForFilm();
    return {UserGoodsKind::Jewel, isFree ? 0 : 10};
}

bool ShopInfoManager::IsRestockForFilm() const {
    return GetShopBlockResetFreeCount() == 0 && AdsManager::Instance()->CanAdsView(AdsViewKind::SHOP_BLOCK_RESET);
}

bool ShopInfoManager::Restock(Price price) {
    // Settled before the restock, which uses up a film or a free one and could change the answer.
    // The event below needs the same one.
    const bool isFilm = price.amount == 0 && IsRestockForFilm();
    auto restock = [&] {
        auto shelf = GetShopInfoListByType(ShopType::BLOCK);
        // Just the places the player sees are filled, as in GetShopInfoList, so none of the blocks
        // drawn lands where he can't find it.
        std::erase_if(shelf, [](auto item) { return !item->IsVisible(); });
        SetUserShopBlockRandomItemList(shelf, Features::currentDayNumber());
        if (isFilm)
            AdsManager::Instance()->AddAdsView(AdsViewKind::SHOP_BLOCK_RESET);
        else if (price.amount == 0)
            UseShopBlockResetFree();
        return true;
    };
    if (!Pay(price, SpendItem::SHOP_SURPRISE_BLOCK_RESET, restock)) return false;
    AppEventLog::SendEventAction(isFilm             ? AppEventName::SHOP_BLOCK_RESET_AD
                                 : price.amount > 0 ? AppEventName::SHOP_BLOCK_RESET
                                                    : AppEventName::SHOP_BLOCK_RESET_FREE);
    return true;
}

int ShopInfoManager::GetShopBlockResetFreeCount() const {
    return int(std::ranges::count_if(data->effects, [now = Now()](auto& effect) {
        return effect.type == ShopEffectType::BlockShopResetFree && effect.EndDate() > now;
    }));
}

void ShopInfoManager::UseShopBlockResetFree() {
    std::erase_if(data->effects, [now = Now()](auto& effect) { return effect.EndDate() < now; });
    if (!data->effects.empty()) data->effects.erase(data->effects.begin());
}

void ShopInfoManager::SetUserShopCharacterStoryBlockItemList(const std::vector<const ShopInfo*>& shelf,
                                                             const std::string& questID) {
    const auto wanted = GetShopCharacterStoryBlockList(questID);
    for (size_t i = 0; i < shelf.size(); ++i) {
        UserShopInfo& user = shelf[i]->User();
        // Asked before the quest is overwritten below, or a change of quest would never show. With
        // the same quest and time left, the count and thus the rising price stay.
        const bool isOver = user.additionalData != questID || shelf[i]->IsExpired(); // not what was bought today
        user.shopCharacterStoryBlock = i < wanted.size() ? wanted[i]->id : "";
        user.additionalData = questID;
        if (isOver) shelf[i]->ResetPeriod();
    }
}

const GridRowPackage* ShopInfoManager::GetNextGridRowPackage() const {
    // The first visible one in the order of the table, or null.
    return FindRow(GetAllGridRowPackages(), &GridRowPackage::IsVisible, true);
}

const ShopDiscountConfig* ShopInfoManager::GetSale() const {
    auto& sale = AppConfig::Instance().GetShopDiscountConfig();
    // Null outside its time, which also closes the offers that hang on it through ShopInfo::Sale.
    return sale.IsInPeriod() ? &sale : nullptr;
}

std::vector<const ShopInfo*> ShopInfoManager::GetShopDiscountShopInfos() const {
    return GetShopInfoByIDs(AppConfig::Instance().GetShopDiscountConfig().shopInfos);
}

bool ShopInfoManager::IsVisibleShopDiscount() const {
    // A sale may run while all its offers are bought or hidden. Then there is nothing to lead to,
    // and the line in the shop stays away.
    return GetSale() && std::ranges::any_of(GetShopDiscountShopInfos(), &ShopInfo::IsOnSale);
}

/*
 * Splits winning something into booking it and showing it. Earn gives the rewards inside one save,
 * together with the caller's note, and returns an Earned; Fly then only plays the pictures, so
 * skipping it costs the player nothing. The shared counters object travels from Earn through Start
 * and Show into the flight, and its presence also marks success.
 */
#include "game/economy/Earn.h"

#include "engine/ui/UiEvents.h"
#include "game/core/AppEventName.h"
#include "game/core/SaveDataManager.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/economy/StampPopups.h"
#include "game/economy/UIGoodsDisplay.h"

// Leaves one result for each box, in the order of the boxes, and pays a point for a duplicate:
// three boxes with one duplicate give three results and one MasterPoint.
static void DrawStamps(Rewards& rewards) {
    rewards.stampBoxesResult.clear();
    for (size_t i = 0; i < rewards.stampBoxes.size(); i++) {
        rewards.stampBoxesResult.push_back(Rewards::drawStamp());
        if (!rewards.stampBoxesResult.back().isDuplicate) continue;
        GoodsManager::Instance().AddGoods(UserGoodsKind::MasterPoint, 1);
        AppEventLog::SendEarnVirtualCurrency(UserGoodsKind::MasterPoint, 1, EarnPlacement::MASTER_POINT,
                                             EarnSource::FREE);
    }
}

static void Give(Rewards& rewards, EarnPlacement placement) {
    for (auto& id : rewards.blockIDs) RewardBlockBox::GetInstance("Main").InsertBlock(id);
    for (auto& [kind, count] : rewards.goods) {
        if (kind == UserGoodsKind::InvenSlot)
            Rewards::addBagPlaces(count, NameOf(placement));
        else
            GoodsManager::Instance().AddGoods(kind, count);
    }
    // This queues the time but doesn't start it; Fly or the next load has to do that.
    for (int seconds : rewards.infiniteEnergy) EnergyManager::Instance()->AddInfinityTime(seconds);
    DrawStamps(rewards);
    for (auto& id : rewards.houseIds) Rewards::post("house_name_" + id, {.houseIds = {id}});
    for (auto& id : rewards.animalIds) Rewards::post("animal_name_" + id, {.animalIds = {id}});
    for (auto& item : rewards.shopInfos) Rewards::giveShopItem(item.id);
}

static std::vector<UserGoodsKind> CountersOf(const Rewards& rewards) {
    std::vector<UserGoodsKind> kinds;
    for (auto& goods : rewards.goods) kinds.push_back(goods.goodsType);
    if (rewards.HasInfiniteEnergy()) kinds.push_back(UserGoodsKind::InfiniteEnergy);
    return kinds;
}

Earned Earn(Rewards rewards, EarnPlacement placement, const std::function<bool()>& note, EarnSource source) {
    Earned earned;
    SaveDataManager::Instance().SaveTogether([&] {
        if (!note()) return;
        // Made before Give changes the amounts, so that the counters can still hold the old ones.
        // If the note refuses, this stays null: nothing is logged below, and Fly on the result
        // does nothing.
        earned.counters = std::make_shared<WaitingCounters>(CountersOf(rewards));
        Give(rewards, placement);
    });
    if (!earned) return earned;
    UiEvents::ExpectPause(); // what has given it does something else now
    for (auto& [kind, count] : rewards.GetGoodsCounts())
        AppEventLog::SendEarnVirtualCurrency(*ParseEnum<UserGoodsKind>(kind), count, placement, source);
    // Moved last, since the log above still reads it, and by now it holds the results that
    // DrawStamps added.
    earned.rewards = std::move(rewards);
    return earned;
}

// Everything comes by value, because the routine outlives the call that starts it. The popup for
// stamps waits until the flight is over.
static Routine Show(std::vector<FlyingRewardInfo> flying, std::shared_ptr<WaitingCounters> counters, Rewards rewards) {
    FlyingRewardManager::Options options;
    options.counters = std::move(counters);
    co_await FlyingRewardManager::Instance()->Flying(std::move(flying), std::move(options));
    if (!rewards.stampBoxesResult.empty()) co_await WaitForPopupClose(UIPopupDefaultPost::Pick(rewards));
}

static RoutineHandle Start(std::vector<FlyingRewardInfo> flying, std::shared_ptr<WaitingCounters> counters,
                           const Rewards& rewards) {
    auto flights = FlyingRewardManager::Instance();
    if (!flights || !counters) return {};
    // Runs on the flight manager, not on whoever called Fly. The handle goes back only if there
    // are stamp boxes; 500 coins alone fly just the same, but give an empty one.
    const RoutineHandle flight = flights->StartRoutine(Show(std::move(flying), std::move(counters), rewards));
    return rewards.HasStampBoxes() ? flight : RoutineHandle();
}

Earned Earned::Before(const Rewards& rewards) {
    Earned earned;
    // An empty list rather than null: Start would refuse null, while this lets the flight run
    // without holding back a counter.
    earned.counters = std::make_shared<WaitingCounters>(std::vector<UserGoodsKind>());
    earned.rewards = rewards;
    return earned;
}

RoutineHandle Earned::Fly(Vec2 from) const {
    return Start(RewardDisplayUtility::ToFlyingRewards(rewards, from, {80, 80}), counters, rewards);
}

RoutineHandle Earned::Fly(const std::vector<RewardItemView>& icons) const {
    return Start(RewardDisplayUtility::ToFlyingRewards(icons), counters, rewards);
}

/*
 * Books the goods and the caller's note within one save, logs them, and then waits while they fly.
 * The goods are his before the flight begins.
 */
#include "game/settings/Present.h"

#include "game/core/SaveDataManager.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/economy/UIGoodsDisplay.h"

Routine GivePresent(RewardGoodsInfo goods, EarnPlacement placement, Vec2 from, std::function<void()> note) {
    Rewards rewards;
    rewards.goods = {goods};
    // Kept in a variable so that it lasts until the flight is over.
    const GoodsDisplaysAbovePopups counters;
    SaveDataManager::Instance().SaveTogether([&] {
        rewards.Receive(Rewards::OnArrival);
        note();
    });
    AppEventLog::SendEarnVirtualCurrency(goods.goodsType, goods.count, placement, EarnSource::FREE);
    co_await FlyingRewardManager::Instance()->Flying(RewardDisplayUtility::ToFlyingRewards(rewards, from, {80, 80}));
}

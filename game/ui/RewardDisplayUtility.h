#pragma once

#include "game/ui/FlyingRewardManager.h"

// What reward popups do with a reward around showing it.
struct RewardDisplayUtility {
    // Of the first kind that it has: blocks, goods, infinite energy, houses, animals.
    static std::vector<FlyingRewardInfo> ToFlyingRewards(const Rewards& rewards, Vec2 startPosition, Vec2 startSize);

    // Each from its own icon, blocks one by one; all but stamps.
    static std::vector<FlyingRewardInfo> ToFlyingRewards(const std::vector<RewardItemView>& views);

    // The counters of its goods wait until the goods fly there.
    static void PauseGoodsDisplays(const Rewards& rewards);
    static void SetEnableMissingPauseChecking(const Rewards& rewards, bool enable);
};

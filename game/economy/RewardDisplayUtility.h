#pragma once

#include "game/core/AppEventLog.h"
#include "game/economy/FlyingRewardManager.h"

// What reward popups do with a reward around showing it.
struct RewardDisplayUtility {
    // All but stamps, from one place.
    static std::vector<FlyingRewardInfo> ToFlyingRewards(const Rewards& rewards, Vec2 startPosition, Vec2 startSize);

    // Each from its own icon, blocks one by one; all but stamps.
    static std::vector<FlyingRewardInfo> ToFlyingRewards(const std::vector<RewardItemView>& views);

    // How much of each it has, for the statistics.
    static AppEventLog::Parameters GetCounts(const Rewards& rewards);
};

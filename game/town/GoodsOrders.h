#pragma once

#include "game/server/Protocol.h"

// Goods that the makers of the game give or take back, as when something went wrong for a player.
class GoodsOrders {
public:
    // Only energy, coins and jewels. More than the player has isn't taken.
    static void Apply(const std::vector<GameRewardItem>& orders);
};

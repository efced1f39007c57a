#pragma once

#include "game/server/Protocol.h"

// Goods that the makers of the game give or take back, as when something went wrong for a player.
class GoodsOrders {
public:
    // Only energy, coins and jewels. More than the player has isn't taken. The server repeats an order, since an answer
    // may get lost; by its id it counts once.
    static void Apply(const std::vector<GameRewardItem>& orders);
};

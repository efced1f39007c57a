#pragma once

#include "game/core/AppEventLog.h"

#include <functional>
#include <optional>

struct Price {
    UserGoodsKind kind = UserGoodsKind::Jewel;
    int amount = 0;

    bool operator==(const Price&) const = default;
    std::string ToText() const; // with the picture of its kind
};

// The road for whatever is bought with goods. `give` hands it over, or returns false if that can't be done: then
// nothing is taken. Both are in the same save, however the game ends. What the player sees of it comes afterwards:
//
//   if (Pay(price, SpendItem::ADD_INVENTORY, [&] { return bag.AddSlot(); })) ShowEffect("fx_InventoryBuy", at);
//
// Give it the price that the player was shown. If he hasn't got enough, he is told. While energy is infinite it costs
// nothing. Not everything has an item in the statistics.
bool Pay(Price price, std::optional<SpendItem> item, const std::function<bool()>& give);

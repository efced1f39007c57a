#pragma once

#include "game/core/AppEventLog.h"
#include "game/economy/Pay.h"
#include "game/shop/ShopInfo.h"

// What the statistics hear of the shop.
struct ShopStatistics {
    // What paying with goods is called there.
    static std::optional<SpendItem> SpendItemOf(ShopType type);
    // How the player comes by what it gives, if he pays for it.
    static EarnSource SourceOf(const ShopInfo& item);
    static void Sold(const ShopInfo& item, const Price& price, EarnSource source);
};

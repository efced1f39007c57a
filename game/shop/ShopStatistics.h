#pragma once

#include "game/core/AppEventLog.h"
#include "game/economy/Pay.h"
#include "game/shop/ShopInfo.h"

// What the statistics hear of the shop.
struct ShopStatistics {
    // What paying with goods is called there.
    static std::optional<SpendItem> SpendItemOf(ShopType type);
    static void Sold(const ShopInfo& item, const Price& price);
    static void Sold(const ShopPackage& row); // a part of a pack
};

#pragma once

#include "engine/base/Enum.h"

// What a player can own in numbers. From `AnimalHouse` on they only name entries of rewards and of the shop. The
// numbers stand in tables, saves and messages.
ENUM(UserGoodsKind, None, Exp, Energy, Coin, Jewel, Memo, ShopBlockReset, InvenSlot, GamblePoint, PassEvent = 10,
     MasterPoint = 20, AnimalHouse = 100, Animal, InfiniteEnergy = 200, StampBoxes = 300, ShopRestore = 10000)

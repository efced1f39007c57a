#pragma once

#include "engine/base/Enum.h"

// The shop's sections and other kinds of offers.
ENUM(ShopType, NONE, JEWEL, COIN, ENERGY, DAILY = 7, BLOCK, BLOCK_CHARACTER_STORY = 10, PACKAGE_CHARACTER_STORY,
     PACKAGE = 91, SPECIAL, PERIOD, MONTHLY, EVENT = 999)

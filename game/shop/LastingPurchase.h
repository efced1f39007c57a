#pragma once

#include "game/shop/ShopCatalogue.h"

// Until when somebody has what he has paid for then, whatever phone he plays on: places in the bag and rows of the
// board for ever, a time without ads until it is over. What is used up ends at once.
DateTime EndOfPurchase(const ShopCatalogue& shop, const std::string& productId, DateTime paid);

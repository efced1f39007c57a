#pragma once

#include "game/shop/ShopInfo.h"

// A row more for the main board. The packs come one after the other, each as a normal offer and as one that costs less
// while the server says so.
struct GridRowPackage {
    RECORD(GridRowPackage)
    int productID = 0, normalShopID = 0, discountShopID = 0;
    int previousProductID = 0; // 0 for the first one
    const ShopCatalogue* catalogue = nullptr;

    const ShopInfo* NormalShopInfo() const;
    const ShopInfo* DiscountShopInfo() const;
    const ShopInfo* CurrentShopInfo() const; // the one of the two that is for sale now
    const ShopInfo* OtherShopInfo() const;

    bool IsBought() const;
    bool IsVisible() const;
};

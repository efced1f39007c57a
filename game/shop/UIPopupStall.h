#pragma once

#include "game/economy/UIGoodsDisplay.h"
#include "game/shop/ShopInfo.h"
#include "game/ui/UIPopupBase.h"

// Something on sale as a popup shows it.
class IShopSlot {
public:
    virtual ~IShopSlot() = default;
    virtual const ShopInfo* GetShopInfo() const = 0;
    // Where the first, second... thing in it is seen, from which it flies to the player.
    virtual Vec2 GetSlotPosition(int index) const = 0;
    virtual void OnPurchaseComplete() = 0;
};

// A popup in which something is sold. Whatever the player taps there takes one road: he is asked, he pays, and what he
// has got flies to where it is counted.
class UIPopupStall : public UIPopupBase {
    COMPONENT(UIPopupStall, UIPopupBase)

public:
    void PurchaseShopSlot(IShopSlot& slot);
    // What is on sale may be something else now.
    virtual void Refresh() {}
    // Whoever is just buying something comes first.
    void OnOffersChange() {
        if (selling.Done()) Refresh();
    }

protected:
    void Initialization() override;
    // All that was bought has arrived.
    virtual void OnSold() { Refresh(); }
    virtual std::string FilmPlacement() const { return "SHOP_ADS"; } // in the statistics

private:
    Routine AwaitPrices();
    Routine Sell(Ref<IShopSlot> slot);
    Routine Hand(const ShopOffer& offer, Ref<IShopSlot> slot, bool& isSold);

    GoodsDisplaysAbovePopups counters;
    RoutineHandle selling;
};

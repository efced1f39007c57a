#pragma once

#include "engine/base/Json.h"
#include "engine/scene/Event.h"
#include "game/core/Hook.h"
#include "game/core/Saved.h"
#include "game/economy/Discount.h"
#include "game/economy/Pay.h"

#include <optional>
#include <string>
#include <vector>

struct InventorySlotPrice {
    RECORD(InventorySlotPrice)
    int productNumber = 0;
    UserGoodsKind goodsType = UserGoodsKind::Coin;
    int price = 0;

    Price At(int percent) const { return {goodsType, price * percent / 100}; }
};

// Where a free slot came from.
ENUM(InventoryFreeSlotType, NONE, DYAS_CLEAR, ANNIVERSARY)

struct InventoryPaySlot {
    RECORD(InventoryPaySlot)
    int shopID = 0;
    bool accepted = false;
};

struct InventoryFreeSlot {
    RECORD(InventoryFreeSlot)
    InventoryFreeSlotType type = InventoryFreeSlotType::NONE;
    std::string value;
    bool accepted = false;
};

struct InventorySlotData {
    RECORD(InventorySlotData)
    std::vector<int> coinSlots; // by their product numbers
    std::vector<InventoryPaySlot> paySlots;
    std::vector<InventoryFreeSlot> freeSlots;
};

// The slots that a bag has got beyond its first ones. Some are bought one after the other; those from the shop and from
// events count once the player has accepted them in the bag.
class InventorySlotShop : public ISaveLoad {
public:
    explicit InventorySlotShop(std::string gameName) : gameName(std::move(gameName)) {}
    static InventorySlotShop& GetInstance(const std::string& gameName);

    int GetSlotCount() const { return GetCoinSlotCount() + GetAcceptedSlotCount(); }
    int GetCoinSlotCount() const { return int(data->coinSlots.size()); }
    int GetAcceptedSlotCount() const { return CountSlots(true); }
    int GetUnacceptedSlotCount() const { return CountSlots(false); }

    std::optional<InventorySlotPrice> GetNextCoinSlotPrice(); // none if all are bought
    // For so many percent of its price.
    bool BuyCoinSlot(int percent = 100);
    bool AcceptNextSlot();

    void AddPaySlot(int count, int shopID);
    void AddFreeSlot(InventoryFreeSlotType type, const std::string& value, int count);

    // The server and the shop put their answers in place: the discount on coin slots, and what the shop sells.
    inline static Hook<Discount()> discount;
    inline static Hook<bool(int shopID)> isInShop = [](int) { return true; };

    Event<> changed; // how many slots count, or wait to be accepted

private:
    int CountSlots(bool accepted) const;
    void Loaded() override;

    std::string gameName;
    std::vector<InventorySlotPrice> prices;
    Saved<InventorySlotData> data{*this, gameName + "_InventorySlotShop"};
};

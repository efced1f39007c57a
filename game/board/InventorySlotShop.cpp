/*
 * Keeps the bag's extra slots for each game name: those bought at a price from a table, those from
 * the shop and those given for free. Shop and free slots come in unaccepted, and AcceptNextSlot
 * accepts them one at a time; bought ones have no such step. What changes the slots fires
 * `changed`, which the bag passes on to the slot row and the button. The number of slots bought so
 * far also picks the next price.
 */
#include "game/board/InventorySlotShop.h"

#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/Run.h"
#include "game/core/SaveDataManager.h"
#include "game/economy/Rewards.h"

MEMBERS(InventorySlotPrice, productNumber, goodsType, price)
MEMBERS(InventoryPaySlot, shopID, accepted)
MEMBERS(InventoryFreeSlot, type, value, accepted)
MEMBERS(InventorySlotData, coinSlots, paySlots, freeSlots)

MODULE_BY(InventorySlotShop, scene) { scene.RegisterObject(&InventorySlotShop::GetInstance(scene.gameName)); }

// Set while the program's statics are built, so that rewards reach the bag without a direct call
// to this class. They go to the main game's bag, wherever they were won.
static const bool connected = Rewards::addBagPlaces.Set([](int count, const std::string& reason) {
    InventorySlotShop::GetInstance("Main").AddFreeSlot(InventoryFreeSlotType::NONE, reason, count);
});

InventorySlotShop& InventorySlotShop::GetInstance(const std::string& gameName) {
    static PerRun<std::map<std::string, std::shared_ptr<InventorySlotShop>>> shops;
    // An unknown name gets an empty entry here, which the next line fills; later calls with that
    // name share the same shop.
    auto& shop = (*shops)[gameName];
    if (!shop) shop = std::make_shared<InventorySlotShop>(gameName);
    return *shop;
}

// Bought slots are left out, as they carry no `accepted` and never wait.
int InventorySlotShop::CountSlots(bool accepted) const {
    auto counts = [&](auto& slot) { return slot.accepted == accepted; };
    return int(std::ranges::count_if(data->paySlots, counts) + std::ranges::count_if(data->freeSlots, counts));
}

std::optional<InventorySlotPrice> InventorySlotShop::GetNextCoinSlotPrice() {
    if (prices.empty()) prices = Table<InventorySlotPrice>("InventorySlotPriceExcel_" + gameName);
    const size_t next = data->coinSlots.size();
    // With 2 slots bought the third row is next. After the last row there is no price, and
    // BuyCoinSlot returns false.
    return next < prices.size() ? std::optional(prices[next]) : std::nullopt;
}

bool InventorySlotShop::BuyCoinSlot(int percent) {
    const auto slot = GetNextCoinSlotPrice();
    if (!slot) return false;
    const Price price = slot->At(percent);
    // Given to Pay instead of run after it, so that the slot comes with the payment. If Pay fails,
    // nothing is logged or announced.
    auto add = [&] {
        data->coinSlots.push_back(slot->productNumber);
        return true;
    };
    if (!Pay(price, SpendItem::ADD_INVENTORY, add)) return false;
    AppEventLog::SendEventAction(
        AppEventName::INVENTORYSLOT_BUY, percent < 100 ? "DISCOUNT" : "",
        {{"productNumber", std::to_string(slot->productNumber)}, {"price", std::to_string(price.amount)}});
    changed();
    return true;
}

bool InventorySlotShop::AcceptNextSlot() {
    auto accept = [](auto& slots) {
        auto next = std::ranges::find_if(slots, [](auto& slot) { return !slot.accepted; });
        // The single = is meant: it marks the slot and makes the result true.
        return next != slots.end() && (next->accepted = true);
    };
    // Shop slots go first. The free ones are only tried if no shop slot was waiting, so one call
    // accepts exactly one slot.
    if (!accept(data->paySlots) && !accept(data->freeSlots)) return false;
    Save();
    AppEventLog::SendEventAction(AppEventName::OPEN_INVENTORY_SLOT, std::to_string(GetAcceptedSlotCount()));
    changed();
    return true;
}

void InventorySlotShop::AddPaySlot(int count, int shopID) {
    if (!isInShop(shopID)) return LogError("The shop sells no {}, so no slots of the bag come from it", shopID);
    // Each slot gets its own entry, since each is accepted by itself.
    for (; count > 0; --count) data->paySlots.push_back({shopID, false});
    Save();
    changed();
}

void InventorySlotShop::AddFreeSlot(InventoryFreeSlotType type, const std::string& value, int count) {
    AppEventLog::SendEventAction(AppEventName::GET_FREE_INVENTORY_SLOT, value, {{"count", std::to_string(count)}});
    for (; count > 0; --count) data->freeSlots.push_back({type, value, false});
    Save();
    changed();
}

// What earlier versions kept in a list of its own.
struct FormerPaySlot {
    RECORD(FormerPaySlot, id, accepted)
    int id = 0;
    bool accepted = false;
};

void InventorySlotShop::Loaded() {
    auto& saves = SaveDataManager::Instance();
    // Older lists are taken over only while nothing is stored under this key. Otherwise their shop
    // slots would be added again to those already loaded.
    if (!saves.GetString(gameName + "_InventorySlotShop")) {
        std::vector<FormerPaySlot> paySlots;
        saves.ReadRecord(gameName + "_InventorySlotBuy", data->coinSlots);
        saves.ReadRecord(gameName + "_InventorySlotPayBuy", paySlots);
        for (auto& slot : paySlots) data->paySlots.push_back({slot.id, slot.accepted});
    }
    // Fires on every load, so that counts shown from before it are replaced.
    changed();
}

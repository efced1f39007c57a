/*
 * Asks the server for orders that add or take goods, and carries out each of them once. The step
 * sends the request without waiting, and Apply books the answer and keeps the ids of the finished
 * orders in the save.
 */
#include "game/town/GoodsOrders.h"

#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/core/SaveDataManager.h"
#include "game/core/VisitSteps.h"
#include "game/economy/GoodsManager.h"
#include "game/server/NetworkManager.h"

#include <set>

static PerRun<bool> haveAsked;
static constexpr const char* doneKey = "Main_GoodsOrders";

// Until it has an answer, once in each run. The player doesn't wait for it.
VISIT_STEP(GoodsOrders) {
    // Set before the answer is there, so another visit meanwhile doesn't ask again; an answer
    // without content clears it.
    if (std::exchange(*haveAsked, true)) co_return;
    auto network = NetworkManager::Instance();
    network->ApiAppGoodsOrderAsync().Then(network, [](auto& answer) {
        *haveAsked = answer->notify.has_value();
        if (answer->notify) GoodsOrders::Apply(answer->notify->Orders);
    });
}

void GoodsOrders::Apply(const std::vector<GameRewardItem>& orders) {
    if (orders.empty()) return;
    auto& store = SaveDataManager::Instance();
    // Goods and finished ids belong in one save: with just one of them stored, an order could be
    // paid twice or lost.
    store.SaveTogether([&] {
        auto& goods = GoodsManager::Instance();
        std::set<int> done;
        store.ReadRecord(doneKey, done);
        for (auto& order : orders) {
            if (!order.id) LogError("An order of goods without an id would be paid with each start: {}", ToText(order));
            // The id is noted before the checks below, so an order of another kind or without
            // effect counts as done, too.
            if (!order.id || !done.insert(order.id).second) continue;
            const auto kind = UserGoodsKind(order.itemType);
            if (kind != UserGoodsKind::Energy && kind != UserGoodsKind::Coin && kind != UserGoodsKind::Jewel) continue;
            // Takes no more than there is: an order of -50 with 30 coins becomes -30.
            const int change = std::max(order.itemCount, -goods.GetGoods(kind));
            if (change == 0) continue;
            goods.AddGoods(kind, change);
            if (change > 0)
                AppEventLog::SendEarnVirtualCurrency(kind, change, EarnPlacement::GOODS_ORDER, EarnSource::FREE);
            else
                AppEventLog::SendSpendVirtualCurrency(kind, -change, SpendItem::GOODS_ORDER);
        }
        store.WriteRecord(doneKey, done);
    });
}

/*
 * Checks the price, then hands over and takes the goods within one SaveTogether, and reports the
 * spending last.
 */
#include "game/economy/Pay.h"

#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"

std::string Price::ToText() const {
    return fmt::format("<sprite name={}> {}", NameOf(kind), NumberFormatHelper::Format(amount));
}

bool Pay(Price price, std::optional<SpendItem> item, const std::function<bool()>& give) {
    auto& goods = GoodsManager::Instance();
    // An amount of 0 passes the check and takes nothing; EnergyManager::paid is still called, but
    // no spending is reported.
    if (price.kind == UserGoodsKind::Energy && EnergyManager::Instance()->IsInfinityState()) price.amount = 0;
    if (!goods.CanUseGoods(price.kind, price.amount)) return false;
    bool given = false;
    SaveDataManager::Instance().SaveTogether([&] {
        // The order matters: if give returns false, UseGoods isn't reached.
        given = give() && goods.UseGoods(price.kind, price.amount);
        if (given && price.kind == UserGoodsKind::Energy) EnergyManager::paid();
    });
    if (given && item && price.amount > 0) AppEventLog::SendSpendVirtualCurrency(price.kind, price.amount, *item);
    return given;
}

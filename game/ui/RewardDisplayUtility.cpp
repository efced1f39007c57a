/*
 * Turns a reward into the list of things that fly to their counters, and sets how the goods
 * counters behave meanwhile. It also gives Rewards a function through which that can pause a
 * counter.
 */
#include "game/ui/RewardDisplayUtility.h"

#include "game/core/GoodsIconHelper.h"
#include "game/ui/UIManager.h"

// The initialiser runs for its side effect, at program start. The manager is looked up on each
// call instead, since there may be none yet.
static const bool connected = [] {
    Rewards::pauseGoodsDisplay = [](UserGoodsKind kind) {
        if (auto ui = UIManager::Instance()) ui->SetGoodsDisplayPause(kind, true);
    };
    return true;
}();

std::vector<FlyingRewardInfo> RewardDisplayUtility::ToFlyingRewards(const Rewards& rewards, Vec2 startPosition,
                                                                    Vec2 startSize) {
    std::vector<FlyingRewardInfo> flying;
    // All entries share one start place and size. Goods carry no item id, and the other kinds
    // leave the goods at their default.
    auto add = [&](FlyingRewardType type, const std::string& itemID, RewardGoodsInfo goods = {}) {
        auto& reward = flying.emplace_back();
        reward.type = type;
        reward.itemID = itemID;
        reward.goods = goods;
        reward.startPosition = startPosition;
        reward.SetStartSize(startSize);
    };
    // The first kind found wins: two blocks along with goods give two entries, both blocks. The
    // last branch needs no check, as a reward without animals simply gives an empty list.
    if (rewards.HasBlock())
        for (auto& id : rewards.blockIDs) add(FlyingRewardType::BLOCK, id);
    else if (rewards.HasGoods())
        for (auto& goods : rewards.goods) add(FlyingRewardType::GOODS, "", goods);
    else if (rewards.HasInfiniteEnergy())
        add(FlyingRewardType::INIFINITE_ENERGY, GoodsIconHelper::GetInfiniteEnergyIcon());
    else if (rewards.HasHouse())
        for (auto& id : rewards.houseIds) add(FlyingRewardType::HOUSE, id);
    else
        for (auto& id : rewards.animalIds) add(FlyingRewardType::ANIMAL, id);
    return flying;
}

void RewardDisplayUtility::PauseGoodsDisplays(const Rewards& rewards) {
    for (auto& goods : rewards.goods) UIManager::Instance()->SetGoodsDisplayPause(goods.goodsType, true);
}

void RewardDisplayUtility::SetEnableMissingPauseChecking(const Rewards& rewards, bool enable) {
    // Goods without a counter at the moment are passed over.
    for (auto& goods : rewards.goods)
        if (auto display = UIManager::GetGoodsDisplay(goods.goodsType)) display->enableMissingPauseChecking = enable;
}

#include "game/economy/Rewards.h"

#include "game/core/AppEventLog.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/economy/UIGoodsDisplay.h"

MEMBERS(RewardGoodsInfo, goodsType, count)
MEMBERS(RestoreShopInfo, id)

std::vector<RecordMember> Rewards::Lists() {
    static const auto names = SplitNames("blockIDs, goods, shopInfos, houseIds, animalIds, infiniteEnergy, stampBoxes");
    return ListMembers({}, names, blockIDs, goods, shopInfos, houseIds, animalIds, infiniteEnergy, stampBoxes);
}

void to_json(Json& json, const Rewards& rewards) {
    json = Json::object();
    for (auto& list : const_cast<Rewards&>(rewards).Lists())
        if (Json items = list.Write(); !items.empty()) json[std::string(list.name)] = items;
}

void from_json(const Json& json, Rewards& rewards) {
    rewards = {};
    if (json == "") return;
    ReadMembers(json.is_string() ? ParseJson(json.get<std::string>()) : json, rewards.Lists());
}

void Rewards::Receive(bool pauseDisplays, bool appendBlocks) {
    auto& box = RewardBlockBox::GetInstance("Main");
    for (auto& id : blockIDs) appendBlocks ? box.AddBlock(id) : box.InsertBlock(id);

    auto& store = GoodsManager::Instance();
    for (auto& [kind, count] : goods) {
        if (pauseDisplays) UIGoodsDisplay::SetDisplayPause(kind, true);
        store.AddGoods(kind, count);
    }

    for (int seconds : infiniteEnergy) EnergyManager::Instance()->AddInfinityTime(seconds);

    stampBoxesResult.clear();
    for (size_t i = 0; i < stampBoxes.size(); i++) {
        stampBoxesResult.push_back(drawStamp());
        if (!stampBoxesResult.back().isDuplicate) continue;
        store.AddGoods(UserGoodsKind::MasterPoint, 1);
        AppEventLog::SendEarnVirtualCurrency(UserGoodsKind::MasterPoint, 1, EarnPlacement::MASTER_POINT,
                                             EarnSource::FREE);
    }
}

Rewards::Counts Rewards::GetBlockCounts() const {
    Counts counts;
    for (auto& id : blockIDs) counts[id]++;
    return counts;
}

Rewards::Counts Rewards::GetGoodsCounts() const {
    Counts counts;
    for (auto& [kind, count] : goods) counts[NameOf(kind)] += count;
    return counts;
}

Rewards::Counts Rewards::GetStampBoxCounts(bool newStampsOnly) const {
    Counts counts;
    if (!newStampsOnly)
        for (auto& id : stampBoxes) counts[id]++;
    else
        for (auto& [id, isDuplicate] : stampBoxesResult)
            if (!isDuplicate) counts[id]++;
    return counts;
}

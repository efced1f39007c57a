#include "game/economy/Rewards.h"

MEMBERS(RewardGoodsInfo, goodsType, count)
MEMBERS(RestoreShopInfo, id)

// Reading and writing go through the same ones.
static std::vector<RecordMember> Lists(Rewards& its) {
    static const auto names = SplitNames("blockIDs, goods, shopInfos, houseIds, animalIds, infiniteEnergy, stampBoxes");
    return ListMembers({}, names, its.blockIDs, its.goods, its.shopInfos, its.houseIds, its.animalIds,
                       its.infiniteEnergy, its.stampBoxes);
}

void to_json(Json& json, const Rewards& rewards) {
    json = Json::object();
    Rewards copy = rewards;
    for (auto& list : Lists(copy))
        if (Json items = list.Write(); !items.empty()) json[std::string(list.name)] = items;
}

void from_json(const Json& json, Rewards& rewards) {
    rewards = {};
    if (json == "") return;
    ReadMembers(json.is_string() ? ParseJson(json.get<std::string>()) : json, Lists(rewards));
}

Rewards::Counts Rewards::CountEqual(const std::vector<std::string>& ids) {
    Counts counts;
    for (auto& id : ids) counts[id]++;
    return counts;
}

Rewards::Counts Rewards::GetGoodsCounts() const {
    Counts counts;
    for (auto& [kind, count] : goods) counts[NameOf(kind)] += count;
    return counts;
}

Rewards::Counts Rewards::GetStampBoxCounts(bool newStampsOnly) const {
    if (!newStampsOnly) return CountEqual(stampBoxes);
    Counts counts;
    for (auto& [id, isDuplicate] : stampBoxesResult)
        if (!isDuplicate) counts[id]++;
    return counts;
}

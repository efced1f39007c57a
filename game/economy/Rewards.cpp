/*
 * Reads, writes, joins and counts the lists that make up a reward. Lists pairs each list with its
 * name, and both JSON directions go through it, so they agree on the names. Empty lists are left
 * out in writing, and IsEmpty relies on that.
 */
#include "game/economy/Rewards.h"

MEMBERS(RewardGoodsInfo, goodsType, count)
MEMBERS(RestoreShopInfo, id)
MEMBERS(StampDrawResult, stampID, isDuplicate)

// Reading and writing go through the same ones.
static std::vector<RecordMember> Lists(Rewards& its) {
    // The names stand in the order of the members below; a new list needs the same place in both.
    static const auto names =
        SplitNames("blockIDs, goods, shopInfos, houseIds, animalIds, infiniteEnergy, stampBoxes, stampBoxesResult");
    return ListMembers({}, names, its.blockIDs, its.goods, its.shopInfos, its.houseIds, its.animalIds,
                       its.infiniteEnergy, its.stampBoxes, its.stampBoxesResult);
}

void to_json(Json& json, const Rewards& rewards) {
    json = Json::object();
    // Lists needs a reward it may change, and this one is const.
    Rewards copy = rewards;
    for (auto& list : Lists(copy))
        if (Json items = list.Write(); !items.empty()) json[std::string(list.name)] = items;
}

void from_json(const Json& json, Rewards& rewards) {
    // Cleared first, so that nothing from before remains, even when the text is empty.
    rewards = {};
    if (json == "") return;
    // The reward may also come as a string that holds JSON, which is parsed first.
    ReadMembers(json.is_string() ? ParseJson(json.get<std::string>()) : json, Lists(rewards));
}

bool Rewards::IsEmpty() const { return Json(*this).empty(); }

void Rewards::Add(const Rewards& more) {
    for (auto& [kind, count] : more.goods) {
        // Goods of one kind are summed: 5 coins and 3 more become one entry of 8. The other lists
        // are just appended, doubles included.
        auto same = std::ranges::find(goods, kind, &RewardGoodsInfo::goodsType);
        if (same == goods.end())
            goods.push_back({kind, count});
        else
            same->count += count;
    }
    auto append = [](auto& to, auto& from) { to.insert(to.end(), from.begin(), from.end()); };
    append(blockIDs, more.blockIDs);
    append(shopInfos, more.shopInfos);
    append(houseIds, more.houseIds);
    append(animalIds, more.animalIds);
    append(infiniteEnergy, more.infiniteEnergy);
    append(stampBoxes, more.stampBoxes);
    append(stampBoxesResult, more.stampBoxesResult);
}

// One id stands for a stamp box; any other is taken for a block.
void Rewards::Add(const std::string& id) { (id == PostID ? stampBoxes : blockIDs).push_back(id); }

Rewards::Counts Rewards::CountEqual(const std::vector<std::string>& ids) {
    Counts counts;
    for (auto& id : ids) counts[id]++;
    return counts;
}

Rewards::Counts Rewards::GetGoodsCounts() const {
    Counts counts;
    // Adds up, since the list may hold the same kind twice.
    for (auto& [kind, count] : goods) counts[NameOf(kind)] += count;
    return counts;
}

Rewards::Counts Rewards::GetStampBoxCounts(bool newStampsOnly) const {
    // The two ways count different lists: the boxes by their ids, or the drawn stamps that aren't
    // duplicates. Before any are drawn, the second gives nothing.
    if (!newStampsOnly) return CountEqual(stampBoxes);
    Counts counts;
    for (auto& [id, isDuplicate] : stampBoxesResult)
        if (!isDuplicate) counts[id]++;
    return counts;
}

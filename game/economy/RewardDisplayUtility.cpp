/*
 * Turns rewards into what the flying pictures need, and into counts for the statistics. Both ways
 * of making flights drop the kinds missing from the table of types and share ToFlyingReward; they
 * differ in where a flight starts and how blocks are split up.
 */
#include "game/economy/RewardDisplayUtility.h"

#include "game/economy/RewardIcons.h"

// Stamps aren't among them: they come in envelopes, which others open.
static const std::map<RewardItemKind, FlyingRewardType> flyingTypes{
    {RewardItemKind::BLOCK, FlyingRewardType::BLOCK},
    {RewardItemKind::GOODS, FlyingRewardType::GOODS},
    {RewardItemKind::INFINITE_ENERGY, FlyingRewardType::INIFINITE_ENERGY},
    {RewardItemKind::HOUSE, FlyingRewardType::HOUSE},
    {RewardItemKind::ANIMAL, FlyingRewardType::ANIMAL}};

static FlyingRewardInfo ToFlyingReward(const RewardItem& item) {
    FlyingRewardInfo reward;
    // Throws for a kind that isn't in the table, so callers have to filter first.
    reward.type = flyingTypes.at(item.kind);
    reward.itemID = LookOf(item).picture;
    if (reward.type == FlyingRewardType::GOODS) reward.goods = {item.GoodsKind(), item.count};
    return reward;
}

std::vector<FlyingRewardInfo> RewardDisplayUtility::ToFlyingRewards(const Rewards& rewards, Vec2 startPosition,
                                                                    Vec2 startSize) {
    // Unmerged, so three equal blocks become three items and three flights.
    auto items = GetRewardItems(rewards, false);
    std::erase_if(items, [](auto& item) { return !flyingTypes.contains(item.kind); });
    std::vector<FlyingRewardInfo> flying;
    for (auto& item : items) {
        auto& reward = flying.emplace_back(ToFlyingReward(item));
        reward.startPosition = startPosition;
        reward.SetStartSize(startSize);
    }
    return flying;
}

std::vector<FlyingRewardInfo> RewardDisplayUtility::ToFlyingRewards(const std::vector<RewardItemView>& views) {
    std::vector<FlyingRewardInfo> flying;
    // Here a block item may stand for several: a count of 3 puts in three flights from the same
    // icon. Goods make a single flight that carries the whole amount, 50 coins as one.
    for (auto& [item, icon] : views)
        if (flyingTypes.contains(item.kind))
            flying.insert(flying.end(), item.kind == RewardItemKind::BLOCK ? size_t(item.count) : 1,
                          ToFlyingReward(item).SetStartRect(*icon));
    return flying;
}

AppEventLog::Parameters RewardDisplayUtility::GetCounts(const Rewards& rewards) {
    AppEventLog::Parameters counts;
    // With true, stamp boxes count just the drawn stamps that are new; the duplicates are counted
    // below.
    for (auto& list : {rewards.GetBlockCounts(), rewards.GetGoodsCounts(), rewards.GetStampBoxCounts(true)})
        for (auto& [id, count] : list) counts[id] = std::to_string(count);
    // Each stretch of energy gets its own key, numbered from 1, so that none overwrites another.
    for (size_t i = 0; i < rewards.infiniteEnergy.size(); ++i)
        counts[fmt::format("InfiniteEnergy_{}", i + 1)] = std::to_string(rewards.infiniteEnergy[i]);
    if (auto& drawn = rewards.stampBoxesResult; !drawn.empty())
        counts["StampBoxes_MasterPoint"] = std::to_string(std::ranges::count_if(drawn, &StampDrawResult::isDuplicate));
    return counts;
}

/*
 * Flattens a reward into a list of single items and builds an icon for each. The items come in a
 * fixed order of kinds, and the views keep the order of the items they are given.
 */
#include "game/economy/RewardItem.h"

#include "engine/scene/Layout.h"
#include "game/economy/RewardIcons.h"

#include <numeric>

std::vector<RewardItem> GetRewardItems(const Rewards& rewards, bool mergeBlocks) {
    using enum RewardItemKind;
    std::vector<RewardItem> items;
    auto addAll = [&](RewardItemKind kind, const std::vector<std::string>& ids) {
        // Equal ids become one item with their number: two of "a" and one of "b" give counts of 2
        // and 1.
        for (auto& [id, count] : Rewards::CountEqual(ids)) items.push_back({kind, id, count});
    };
    if (mergeBlocks)
        addAll(BLOCK, rewards.blockIDs);
    else
        for (auto& id : rewards.blockIDs) items.push_back({BLOCK, id});
    for (auto& [kind, count] : rewards.goods) items.push_back({GOODS, NameOf(kind), count});
    // All stretches become one item: 600 and 1200 seconds show as 1800.
    if (auto& seconds = rewards.infiniteEnergy; !seconds.empty())
        items.push_back({INFINITE_ENERGY, "", std::accumulate(seconds.begin(), seconds.end(), 0)});
    // Closed boxes are listed just while there are no results. Once there are, each drawn stamp
    // takes their place as its own item.
    if (rewards.stampBoxesResult.empty()) addAll(STAMP_BOX, rewards.stampBoxes);
    for (auto& stamp : rewards.stampBoxesResult) items.push_back({STAMP_BOX, stamp.stampID, 1, stamp});
    addAll(HOUSE, rewards.houseIds);
    addAll(ANIMAL, rewards.animalIds);
    return items;
}

std::vector<RewardItemView> CreateRewardItemViews(const std::vector<RewardItem>& items, SceneObject& parent,
                                                  const std::string& layout, Vec2 size) {
    parent.DestroyChildren();
    std::vector<RewardItemView> views;
    for (auto& item : items) {
        SceneObject& icon = Layouts::Create(layout, &parent);
        icon.Get<UIRewardIcon>()->SetItem(item);
        // A size of zero leaves the icon as big as its layout makes it.
        if (size != Vec2{}) icon.SetRectSize(size);
        views.push_back({item, &icon});
    }
    return views;
}

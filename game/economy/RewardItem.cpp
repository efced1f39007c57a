#include "game/economy/RewardItem.h"

#include "engine/scene/Layout.h"
#include "game/economy/RewardIcons.h"

#include <numeric>

const std::string& RewardItemTemplates::Of(RewardItemKind kind) const {
    static const std::string none;
    switch (kind) {
        case RewardItemKind::BLOCK:
            return block;
        case RewardItemKind::GOODS:
            return goods;
        case RewardItemKind::INFINITE_ENERGY:
            return infiniteEnergy;
        case RewardItemKind::STAMP_BOX:
            return stampBox;
        case RewardItemKind::HOUSE:
            return house;
        case RewardItemKind::ANIMAL:
            return animal;
        case RewardItemKind::MASTER_POINT:
            break;
    }
    return none;
}

static SceneObject* AddIcon(const RewardItem& item, SceneObject& parent, const RewardItemTemplates& templates) {
    const std::string& layout = templates.Of(item.kind);
    if (layout.empty()) return nullptr;
    SceneObject& icon = Layouts::Create(layout, &parent);
    if (auto view = icon.Get<UIRewardIcon>()) view->SetItem(item);
    return &icon;
}

SceneObject* RewardItem::CreateIcon(SceneObject& parent, const RewardItemTemplates& templates) const {
    parent.DestroyChildren();
    return AddIcon(*this, parent, templates);
}

std::vector<RewardItem> GetRewardItems(const Rewards& rewards, bool mergeBlocks) {
    using enum RewardItemKind;
    std::vector<RewardItem> items;
    auto addAll = [&](RewardItemKind kind, const std::vector<std::string>& ids) {
        for (auto& [id, count] : Rewards::CountEqual(ids)) items.push_back({kind, id, count});
    };
    if (mergeBlocks)
        addAll(BLOCK, rewards.blockIDs);
    else
        for (auto& id : rewards.blockIDs) items.push_back({BLOCK, id});
    for (auto& [kind, count] : rewards.goods) items.push_back({GOODS, NameOf(kind), count});
    if (auto& seconds = rewards.infiniteEnergy; !seconds.empty())
        items.push_back({INFINITE_ENERGY, "", std::accumulate(seconds.begin(), seconds.end(), 0)});
    if (rewards.stampBoxesResult.empty()) addAll(STAMP_BOX, rewards.stampBoxes);
    for (auto& stamp : rewards.stampBoxesResult) items.push_back({STAMP_BOX, stamp.stampID, 1, stamp});
    addAll(HOUSE, rewards.houseIds);
    addAll(ANIMAL, rewards.animalIds);
    return items;
}

std::vector<RewardItemView> CreateRewardItemViews(const std::vector<RewardItem>& items, SceneObject& parent,
                                                  const RewardItemTemplates& templates, Vec2 size) {
    parent.DestroyChildren();
    std::vector<RewardItemView> views;
    for (auto& item : items)
        if (SceneObject* icon = AddIcon(item, parent, templates)) {
            if (size != Vec2{}) icon->SetRectSize(size);
            views.push_back({item, icon});
        }
    return views;
}

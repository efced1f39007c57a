#pragma once

#include "engine/scene/SceneObject.h"
#include "game/economy/Rewards.h"

#include <optional>

ENUM(RewardItemKind, BLOCK, GOODS, INFINITE_ENERGY, MASTER_POINT, STAMP_BOX, HOUSE, ANIMAL)

// One thing out of a reward, as it is shown.
struct RewardItem {
    RewardItemKind kind = RewardItemKind::BLOCK;
    std::string id;                       // of goods the name of their kind
    int count = 1;                        // of infinite energy the seconds
    std::optional<StampDrawResult> stamp; // what was in the stamp box, once that is open

    UserGoodsKind GoodsKind() const { return ParseEnum<UserGoodsKind>(id).value_or(UserGoodsKind::None); }
};

// An item and the icon that shows it.
struct RewardItemView {
    RewardItem item;
    Ref<SceneObject> icon;
};

// What is in a reward, one after the other. Equal blocks can stand together.
std::vector<RewardItem> GetRewardItems(const Rewards& rewards, bool mergeBlocks);

// An icon for each item, in place of what the parent held. The layout has a UIRewardIcon at its root.
std::vector<RewardItemView> CreateRewardItemViews(const std::vector<RewardItem>& items, SceneObject& parent,
                                                  const std::string& layout = "RewardIcon", Vec2 size = {});

#include "game/economy/UIRewardRow.h"

REGISTER(UIRewardRow, block, goods, stampBox, all)

void UIRewardRow::Show(const Rewards& rewards) {
    RewardItemTemplates icons{.block = block, .goods = goods, .stampBox = stampBox};
    if (!all.empty()) icons = {all, all, all, all, all, all};
    views = CreateRewardItemViews(GetRewardItems(rewards, true), *object, icons);
}

#include "game/economy/UIRewardRow.h"

REGISTER(UIRewardRow, block, goods)

void UIRewardRow::Show(const Rewards& rewards) {
    views = CreateRewardItemViews(GetRewardItems(rewards, true), *object, {.block = block, .goods = goods});
}

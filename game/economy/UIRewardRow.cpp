#include "game/economy/UIRewardRow.h"

REGISTER(UIRewardRow, block, goods)

void UIRewardRow::Show(const Rewards& rewards) {
    while (object->ChildCount() > 0) object->Child(0)->DestroyNow();
    views = CreateRewardItemViews(GetRewardItems(rewards, true), *object, {.block = block, .goods = goods});
}

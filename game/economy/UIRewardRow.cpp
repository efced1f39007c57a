/*
 * Builds the icons of a reward below its own object and keeps their views.
 */
#include "game/economy/UIRewardRow.h"

REGISTER(UIRewardRow, icon)

void UIRewardRow::Show(const Rewards& rewards) {
    views = CreateRewardItemViews(GetRewardItems(rewards, true), *object, icon);
}

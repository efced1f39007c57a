#pragma once

#include "game/economy/RewardItem.h"

// Shows what is in a reward side by side: <UIRewardRow icon="WishPrize"/><HorizontalLayout spacing="12"/>
class UIRewardRow : public Component {
    COMPONENT(UIRewardRow, Component)

public:
    void Show(const Rewards& rewards);
    // From here they can fly.
    const std::vector<RewardItemView>& Views() const { return views; }

private:
    std::string icon = "RewardIcon"; // its layout
    std::vector<RewardItemView> views;
};

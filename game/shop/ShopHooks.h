#pragma once

#include "engine/base/DateTime.h"
#include "game/core/Hook.h"
#include "game/economy/Rewards.h"

#include <optional>
#include <string>
#include <vector>

// A present that waits in the post box.
struct ShopPost {
    std::string id;
    std::string titleKey, titleFormatKey;
    std::vector<std::string> titleArgs;
    Rewards rewards;
    int days = 0; // that it waits
};

// What the shop asks of features around it.
struct ShopHooks {
    inline static Hook<bool(ShopPost post)> post; // false if it can't be delivered now

    inline static Hook<bool()> isRacing;
    inline static Hook<std::string()> receivedStoryQuest; // of the stories of single people
    inline static Hook<bool()> isPassOnSale;              // not when the season is over
    inline static Hook<void()> givePass;
    // When the offers of a gamble event end, if it is the one that sells this group.
    inline static Hook<std::optional<DateTime>(int groupID)> gambleShopEnd;
};

#pragma once

#include <string>
#include <utility>
#include <vector>

// The player's blocks for quests and events, on the board as in the town.
struct BlockCountHelper {
    static int CountUsableBlocks(const std::string& blockID);
    // Takes so many of each, or none at all if any are missing.
    static bool TryConsumeBlocks(const std::vector<std::pair<std::string, int>>& wanted);
};

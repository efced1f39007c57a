#pragma once

#include <string>
#include <utility>
#include <vector>

class Block;

// The player's blocks for quests and events, on the board as in the town.
struct BlockCountHelper {
    static int CountUsableBlocks(const std::string& blockID);
    // Takes so many of each, or none at all if any are missing.
    static bool TryConsumeBlocks(const std::vector<std::pair<std::string, int>>& wanted);
    // One of the same chain and at least the same level, on the board, in the bag or among the rewards.
    static bool HasAnother(const Block& producer);
};

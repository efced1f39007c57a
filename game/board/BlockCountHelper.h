#pragma once

#include "game/blocks/BlockSaveData.h"

#include <string>
#include <utility>
#include <vector>

class Block;

// The player's blocks for quests and events, on the board as in the town.
struct BlockCountHelper {
    static int CountUsableBlocks(const std::string& blockID);
    // How many of these wishes he could fulfil now.
    static int CountFulfillable(const std::vector<std::string>& wanted);
    // Takes so many of each, or none at all if any are missing.
    static bool TryConsumeBlocks(const std::vector<std::pair<std::string, int>>& wanted);
    // Those that lie on the main board, as they are saved.
    static std::vector<BlockSaveData> OnBoard(const std::string& blockID);
    // Whatever the player has of these, also in his bag and among the rewards that wait. What is in them is still
    // there.
    static std::vector<BlockSaveData> TakeAll(const std::vector<std::string>& blockIDs);
    // How many more blocks his bag takes.
    static int CountFreeBagSlots();
    // One of the same chain and at least the same level, on the board, in the bag or among the rewards.
    static bool HasAnother(const Block& producer);
};

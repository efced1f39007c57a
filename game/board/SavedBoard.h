#pragma once

#include "game/blocks/BlockSaveData.h"

#include <string>
#include <vector>

// A board as it is saved: its blocks as a JSON array, "|" and the version of the format.
struct SavedBoard {
    static constexpr int latestVersion = 1; // version 0 counts the rows from the bottom

    std::vector<BlockOnGridSaveData> blocks;
    int version = latestVersion;

    static std::string Key(const std::string& gameName, const std::string& gridName) {
        return gameName + "_Grid_" + gridName;
    }
    // What the player has on the board, or, before he has been there, what it starts with.
    static std::string Text(const std::string& gameName, const std::string& gridName);
    static std::string StartText(const std::string& gridName); // empty if it starts with nothing

    // An empty text is an empty board. Throws if it isn't a board's; blocks that can't be read are only left out.
    static SavedBoard Read(const std::string& text);
    std::string problem; // with those that were left out
    std::string Write() const;
};

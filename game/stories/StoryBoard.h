#pragma once

#include "game/board/SavedBoard.h"

#include <map>

// How a part of a story begins. content/boards/stories draws its board in rows, and names the block for each sign: a
// digit lies free, a small letter is pinned down, a capital lies in a sealed letter.
struct StoryBoard {
    RECORD(StoryBoard)
    std::vector<std::string> rows;
    std::map<std::string, std::string> blocks;

    // Throws if there is none, or none that can be read.
    static SavedBoard Read(const std::string& questID);
};

#pragma once

#include "game/board/SavedBoard.h"

// The boards of content/boards: the one with which players start, and those of the neighbours' stories. The game reads
// what is written here.
struct BoardFiles {
    static constexpr const char* start = "MainInGame";

    static std::vector<std::string> Names(); // the others are called like their part of a story
    static SavedBoard Read(const std::string& name);
    static std::string TextOf(const std::string& name, const SavedBoard& board);
    static void Write(const std::string& name, const SavedBoard& board);
};

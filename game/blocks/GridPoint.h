#pragma once

#include "engine/base/Json.h"

// A cell of a board: its column from the left, its row from the top.
struct GridPoint {
    RECORD(GridPoint, x, y)
    int x = 0, y = 0;

    bool operator==(const GridPoint&) const = default;
};

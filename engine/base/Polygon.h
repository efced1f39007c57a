/*
 * Holds an outline as its corners, for point tests.
 */
#pragma once

#include "engine/base/Math.h"

#include <vector>

struct Polygon {
    std::vector<Vec2> points;

    bool Contains(Vec2 point) const;
    Vec2 Closest(Vec2 point) const; // on its edge
};

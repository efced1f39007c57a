#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <vector>

// A soft line through all points and back to the first one.
std::vector<Vec2> SmoothOutline(const std::vector<Vec2>& points);

// The same from the first point to the last.
std::vector<Vec2> SmoothLine(const std::vector<Vec2>& points);

// Cuts what a closed line encloses into triangles, three indices each. The line may turn either way but not cross
// itself.
std::vector<uint16_t> Triangles(const std::vector<Vec2>& outline);

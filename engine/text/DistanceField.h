#pragma once

#include <cstdint>
#include <span>
#include <vector>

// How far each place is from a letter's edge, so that the letter stays sharp at every size and can have an outline.
// Values run from 0 outside to 255 inside; the edge lies at half.
struct DistanceField {
    static constexpr int reach = 12; // pixels from the edge to either end of the range

    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    // Takes the letter's coverage, rows from the top down; the field reaches beyond it on all sides.
    DistanceField(std::span<const uint8_t> coverage, int width, int height, int pitch);
};

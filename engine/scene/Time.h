#pragma once

#include <cstdint>

// The frame clock. What a saved game depends on reads the game's own clock instead.
class Time {
public:
    inline static double now = 0;     // seconds of game time since the start
    inline static double realNow = 0; // the same, whatever the scale
    inline static float delta = 0;    // game seconds since the frame before
    inline static float realDelta = 0;
    inline static float scale = 1;
    inline static uint64_t frame = 0;

    static void Advance(double seconds) {
        realDelta = float(seconds);
        delta = float(seconds * scale);
        realNow += seconds;
        now += seconds * scale;
        ++frame;
    }
};

#pragma once

#include "engine/base/Math.h"

#include <string>
#include <vector>

// What the player's fingers and keys did. The window or the pilot reports it as it comes; it takes effect in the next
// frame's first step: input actions hear of it first, then the UI.
class Input {
public:
    struct Touch {
        enum class Phase { Down, Move, Up, Cancel } phase;
        int finger; // 0 is the mouse or the first finger
        Vec2 at;    // the screen's pixels, y up
    };
    struct Key {
        std::string name; // as SDL names it: "Escape", "A", "F1"
        bool down;
    };

    static void Add(const Touch& touch);
    static void Add(const Key& key);
    static void AddText(const std::string& text);       // typed into the focused field
    static void AddWheel(Vec2 at, float notches);
};

#pragma once

#include "engine/base/Math.h"

#include <string>
#include <utility>
#include <vector>

// What the player's fingers and keys did. The window or the pilot reports it as it comes; it takes effect in the next
// frame's first step: input actions hear of it first, then the UI.
class Input {
public:
    struct Touch {
        enum class Phase { Down, Move, Up, Cancel } phase;
        int finger; // a free number, from 0 up
        Vec2 at;    // the screen's pixels, y up
    };
    struct Key {
        std::string name; // as SDL names it: "Escape", "A", "F1"; a phone's back key is "Escape" too
        bool down;
    };
    struct Wheel {
        Vec2 at;
        float notches; // above 0 away from the player
    };

    static void Add(const Touch& touch);
    static void Add(const Key& key);
    static void AddText(const std::string& text); // typed into the focused field
    static void AddWheel(Vec2 at, float notches);

    // What came in since the frame before.
    struct News {
        std::vector<Touch> touches;
        std::vector<Key> keys;
        std::vector<Wheel> wheel;
        std::string text;
    };
    static const News& New() { return now; }

    // How often he has touched the screen since the program began.
    static int Touches() { return touches; }

    // The fingers that lie on the screen, in the order in which they came down.
    struct Finger {
        int number;
        Vec2 at;
    };
    static const std::vector<Finger>& Fingers() { return fingers; }
    static const Finger* Find(int finger);

    // The one that acts where only one can, as on the board: from its press to its release, unless it just rests there,
    // as a thumb does that holds the phone. Then the next one takes over.
    static int Leader() { return leader; } // below 0 if there is none
    // Where that finger is, or was last.
    static Vec2 Pointer() { return pointer; }
    // Whether it has been elsewhere since its press. One that rolls a little hasn't.
    static bool LeaderMoved() { return leaderMoved; }

    // Begins a frame with what was reported until here.
    static void Next() { now = std::exchange(coming, {}); }
    // Forgets everything.
    static void Reset();

private:
    friend class InputActions;
    static bool LeaderRests();
    // True for what the leading finger does.
    static bool Follow(const Touch& touch);

    inline static News coming, now;
    inline static std::vector<Finger> fingers;
    inline static int touches = 0;
    inline static int leader = -1;
    inline static bool leaderMoved = false;
    inline static double ledSince = 0;
    inline static Vec2 pointer, pressedAt; // where the leader is and where it came down
};

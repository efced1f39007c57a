#pragma once

#include "engine/scene/Routine.h"
#include "game/core/Hook.h"

class UIPopupBase;

// The one rule for what opens although nobody has asked for it: never on top of what the player looks at, and one
// popup, then a good while of play. What he has just brought about, such as the next wish, isn't meant.
class Unasked {
public:
    // Opens it once the player is free, and waits until it is closed. If it isn't the time for it nothing opens, so
    // note as seen only what has opened.
    static Routine Show(std::function<UIPopupBase*()> open);
    static bool May();
    // From now on he has time for himself.
    static void Rest(int minutes = 1);

    // He looks at nothing but the scene.
    static bool IsFree();

    // Tests look at other things.
    inline static Hook<bool()> isWanted = [] { return true; };
};

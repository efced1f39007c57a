#pragma once

#include "game/platform/SoundId.h"

// The game's sounds, by their ids.
struct SoundManager {
    static void PlayEffect(SoundId sound); // nothing for `NONE`
};

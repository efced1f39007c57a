#pragma once

#include "engine/base/DateTime.h"
#include "game/core/Hook.h"

// So much time passes at once, as if the game had lain there. Until the game ends the clocks go on from there.
void PassTime(TimeSpan span);

// Whoever has set the clocks himself moves them himself.
inline Hook<void(TimeSpan)> passTime = PassTime;

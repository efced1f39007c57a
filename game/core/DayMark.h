#pragma once

#include "game/core/Timers.h"

// When something happened that comes once a day. A clock that is set ahead brings no new day, and one that is set back
// costs one at most.
struct DayMark {
    RECORD(DayMark)
    DateTime time; // on the wall, wherever that was
    Since since;

    static DayMark Now() { return {{TimeManager::Instance().GetNow().ticks}, Instant::Now()}; }
    // Whether another day has begun, or will have in a while.
    bool IsOver(TimeSpan later = {}) const;
};

#pragma once

#include "game/core/Timers.h"

// When something happened that comes once a day. A clock that is set ahead brings no new day, and one that is set back
// costs one at most.
struct DayMark {
    RECORD(DayMark)
    DateTime time; // on the wall, wherever that was
    Since since;
    std::optional<TimeSpan> offset; // of that place's clocks from UTC

    static DayMark Now(DateTime wall = TimeManager::Instance().GetNow());
    // Whether another day has begun, or will have in a while.
    bool IsOver(TimeSpan later = {}) const;
    // Whether that day was long enough ago, whatever clocks show now.
    bool HasPassed(TimeSpan later = {}) const;
};

// A value that holds until the next day and then is a fresh one again.
template <class T>
struct DailyValue {
    RECORD(DailyValue, setTime, since, data)
    DateTime setTime;
    Since since; // the same on the timers' clock
    T data{};

    void Set(T value) {
        setTime = TimeManager::Instance().GetNow();
        since = Instant::Now();
        data = std::move(value);
    }
    T Get() const { return DayMark{setTime, since}.IsOver() ? T() : data; }
};

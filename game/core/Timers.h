#pragma once

#include "engine/base/DateTime.h"
#include "game/core/TimeManager.h"

struct DailyResetHelper {
    // The start of the day after.
    static DateTime GetNextMidnight(DateTime local) { return local.Date().AddDays(1); }
};

// When something was. In a save from a device whose clock was ahead that is now, so that nobody waits for it to come.
struct Since : Instant {
    Since(Instant instant = {}) : Instant(instant) {}
};
void from_json(const Json& json, Since& since);

// Timers are kept in their owners' saves.

// Charges that come one after another, such as energy: how many are due since the start, and how long the next one
// takes.
struct ChargeTimer {
    RECORD(ChargeTimer)
    Instant startTime = Instant::Now();
    int chargeSecond = 0;
    void WasRead();

    ChargeTimer() = default;
    ChargeTimer(Instant start, int secondsPerCharge) : startTime(start), chargeSecond(secondsPerCharge) {}

    int GetChargeCount(Instant now) const;
    void Advance(int count) { startTime += TimeSpan::FromSeconds(double(count) * chargeSecond); }
    int GetLeftSeconds(Instant now) const;

    // Takes the charges that are due. What has passed of the current one is kept.
    struct Charges {
        int count, secondsLeft;
    };
    Charges Tick(Instant now);
};

// One that can stand still.
struct PausableChargeTimer : ChargeTimer {
    EXTENDED_RECORD(PausableChargeTimer, ChargeTimer)
    std::optional<Instant> pauseTime;
    void WasRead();

    using ChargeTimer::ChargeTimer;

    bool IsPaused() const { return pauseTime.has_value(); }
    void Pause();
    void Resume();
    Charges Tick(Instant now);
};

// Runs from a start to an end. It can be paused, finished early and shortened.
struct CountdownTimer {
    RECORD(CountdownTimer)
    Instant startTime, endTime;
    std::optional<Instant> pauseTime;
    double removeLeftSeconds = 0; // by which its own clock is ahead
    void WasRead();

    CountdownTimer() = default;
    explicit CountdownTimer(double seconds)
        : startTime(Instant::Now()), endTime(startTime + TimeSpan::FromSeconds(seconds)) {}

    TimeSpan GetElapsed() const { return Clock() - startTime; }
    TimeSpan GetLeft() const { return endTime - Clock(); } // below 0 once it is over
    TimeSpan GetDuration() const { return endTime - startTime; }
    bool IsPaused() const { return pauseTime.has_value(); }
    bool IsFinished() const { return !IsPaused() && (endTime <= startTime || Now() >= endTime); }

    void Pause();
    void Resume();
    void Finish(); // for good, also in a save that comes to a device whose clock is behind
    void AddRemovedSeconds(double seconds) { removeLeftSeconds += seconds; }
    // For a saved one: whatever it says, nobody waits for longer than the whole time.
    void LimitTo(double seconds);

private:
    Instant Now() const { return Instant::Now() + TimeSpan::FromSeconds(removeLeftSeconds); }
    Instant Clock() const { return pauseTime.value_or(Now()); }
};

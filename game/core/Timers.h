#pragma once

#include "engine/base/DateTime.h"
#include "game/core/TimeManager.h"

// A moment in a save. It is kept in UTC, so that neither summer time nor a journey shifts it, and is written as the
// local clock shows it, with its offset.
struct Instant : DateTime {
    Instant() : DateTime{0, Kind::Utc} {}
    Instant(DateTime time) : DateTime(time.ToUtc()) {}

    static Instant Now() { return TimeManager::Instance().GetUtcNow(); }
};
void to_json(Json& json, const Instant& instant);
void from_json(const Json& json, Instant& instant);

struct DailyResetHelper {
    // The start of the day after.
    static DateTime GetNextMidnight(DateTime local) { return local.Date().AddDays(1); }
};

// Timers are kept in their owners' saves.

// Charges that come one after another, such as energy: how many are due since the start, and how long the next one
// takes.
struct ChargeTimer {
    RECORD(ChargeTimer)
    Instant startTime;
    int chargeSecond = 0;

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

    CountdownTimer() = default;
    explicit CountdownTimer(double seconds) : CountdownTimer(Instant::Now() + TimeSpan::FromSeconds(seconds)) {}
    explicit CountdownTimer(Instant end) : CountdownTimer(Instant::Now(), end) {}
    CountdownTimer(Instant start, Instant end) : startTime(start), endTime(end) {}

    TimeSpan GetElapsed() const { return Clock() - startTime; }
    TimeSpan GetLeft() const { return endTime - Clock(); } // below 0 once it is over
    TimeSpan GetDuration() const { return endTime - startTime; }
    bool IsPaused() const { return pauseTime.has_value(); }
    bool IsFinished() const { return !IsPaused() && Now() >= endTime; }

    void Pause();
    void Resume();
    void Finish();
    void AddRemovedSeconds(double seconds) { removeLeftSeconds += seconds; }

private:
    Instant Now() const { return Instant::Now() + TimeSpan::FromSeconds(removeLeftSeconds); }
    Instant Clock() const { return pauseTime.value_or(Now()); }
};

// A value that holds until the next local midnight and then is a fresh one again.
template <class T>
struct DailyValue {
    RECORD(DailyValue, setTime, data)
    Instant setTime;
    T data{};

    void Set(T value) {
        setTime = Instant::Now();
        data = std::move(value);
    }
    T Get() const {
        bool isOver = TimeManager::Instance().GetNow() >= DailyResetHelper::GetNextMidnight(setTime.ToLocal());
        return isOver ? T() : data;
    }
};

#pragma once

#include "engine/base/DateTime.h"
#include "engine/scene/Event.h"
#include "game/core/Hook.h"
#include "game/core/Singleton.h"

// A moment on the clock by which timers go. That clock counts the time that really passes, whatever the player does to
// the device's, and never goes back, so moments don't compare with what clocks on walls show. In saves they read like
// local times with their offset.
struct Instant {
    int64_t ticks = 0; // in UTC, as long as nobody has touched the device's clock

    static Instant Now();

    Instant operator+(TimeSpan span) const { return {ticks + span.ticks}; }
    Instant operator-(TimeSpan span) const { return {ticks - span.ticks}; }
    TimeSpan operator-(Instant other) const { return {ticks - other.ticks}; }
    Instant& operator+=(TimeSpan span) { return *this = *this + span; }
    Instant& operator-=(TimeSpan span) { return *this = *this - span; }
    auto operator<=>(const Instant&) const = default;
};
void to_json(Json& json, const Instant& instant);
void from_json(const Json& json, Instant& instant);

// The clocks that every rule of the game reads. Days and events go by the device's, which the server sets right when
// they are more than a minute apart; how long something takes goes by `Instant::Now`.
//
// Both stand still while the game is in the background or closed. That time counts once the true time is known, or when
// it can't be had.
class TimeManager : public Singleton<TimeManager> {
public:
    DateTime GetNow() const { return GetUtcNow().ToLocal(); }
    // For periods that are the same all over the world.
    DateTime GetUtcNow() const { return frozen ? last.clock : Running(); }

    // Another local day than before, be it after a night in the background.
    inline static Event<> dayChanged;

    void SetServerTime(DateTime serverTime);
    // Takes back what the timers' clock has gained or lost where the game was started with a wrong clock. Only between
    // scenes: timers begin anew when they are loaded if they would begin later than now.
    void CorrectTimers();

    bool IsFrozen() const { return frozen; }
    void SetFrozen(bool freeze);
    // How long it has stood still, as the device sees it.
    int64_t GetFrozenTicks() const { return (Running() - last.clock).ticks; }
    // Lets the clocks go on as soon as the true time is known. Who can ask the server for it does so, and calls back
    // when it is set or can't be had.
    void Continue();
    inline static Hook<void(std::function<void()> done)> askForTime = [](auto done) { done(); };

    // Differences up to this one aren't worth a correction.
    static constexpr int64_t tolerance = TimeSpan::minute;

    void Save() const; // with each save of the progress
    void LookForNewDay();

private:
    friend Instant;
    // What the clocks showed at one moment.
    struct Clocks {
        RECORD(Clocks)
        Instant timers;
        DateTime clock;
        std::string deviceStart;
        TimeSpan uptime;
    };

    void Init() override;
    DateTime Running() const { return DateTime::UtcNow() + offset; }
    Clocks Read() const;

    TimeSpan offset;      // of the server's clock from the device's
    TimeSpan timersAhead; // of the server's clock
    bool frozen = false;
    Clocks last; // when they began to go or to stand still
    DateTime day;
};

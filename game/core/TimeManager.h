#pragma once

#include "engine/base/DateTime.h"
#include "game/core/Singleton.h"

// The clock that every rule of the game reads: the device's, set right by the server when they are more than a minute
// apart. It stands still while the game is in the background, so that such time counts once the server has confirmed
// it.
class TimeManager : public Singleton<TimeManager> {
public:
    DateTime GetNow() const { return GetUtcNow().ToLocal(); }
    // For periods that are the same all over the world, and for how much time lies between two moments.
    DateTime GetUtcNow() const { return frozen ? frozenTime : Running(); }

    void SetServerTime(DateTime serverTime);

    bool IsFrozen() const { return frozen; }
    void SetFrozen(bool freeze);
    // How long it has stood still, as the device sees it.
    int64_t GetFrozenTicks() const { return (Running() - frozenTime).ticks; }

    // Differences up to this one aren't worth a correction.
    static constexpr int64_t tolerance = TimeSpan::minute;

private:
    DateTime Running() const { return DateTime::UtcNow() + offset; }

    TimeSpan offset; // of the server's clock from the device's
    bool frozen = false;
    DateTime frozenTime;
};

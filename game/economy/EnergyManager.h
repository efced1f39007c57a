#pragma once

#include "game/core/Hook.h"
#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/core/Timers.h"

#include <optional>
#include <vector>

// A window in which energy costs nothing, and time that has been won and waits to lengthen it.
struct InfinityTimeData {
    RECORD(InfinityTimeData)
    Since startTime;
    TimeSpan duration; // from there to its end; none if it is over
    std::vector<TimeSpan> durations;

    TimeSpan GetLeft() const { return duration - (Instant::Now() - startTime); }
    void Pass(); // takes off what has passed
    void StartWaiting();
};

// Refills energy, a point every two minutes up to the maximum, also while the game is closed, and runs the windows of
// infinite energy.
class EnergyManager : public AutoCreatedComponentSingleton<EnergyManager>, public ISaveLoad {
    COMPONENT(EnergyManager, AutoCreatedComponentSingleton<EnergyManager>)

public:
    static int MaxEnergy() { return IsPassProgress() ? withPass : 100; }
    // How long the pass of the season still holds for which the player has paid, or below 0 how long ago it ended. None
    // if he has none. The season pass knows.
    inline static Hook<std::optional<TimeSpan>()> passLeft;
    static bool IsPassProgress() { return passLeft() > TimeSpan(); }

    bool IsCharging() const { return chargeTimer->has_value(); }
    int GetFullChargeLeftSeconds() const; // -1 while not charging

    // Infinite energy is queued when it is given, and starts when the player sees it arrive, or with the next scene.
    // Queueing saves nothing: that belongs together with whatever the time is given for.
    void AddInfinityTime(double seconds);
    void FlushInfinityTime();
    bool IsInfinityState() const;
    int GetInfinityLeftTime() const; // in seconds; below 0 once it is over
    static bool HasEnergy();
    // From the player's energy, or for nothing while it is infinite. False if there isn't enough.
    static bool PayEnergy(int amount);
    inline static Event<> paid; // also while it costs nothing
    // Tells anew whether it lasts, for displays that have just come.
    void RefreshInfinityTime();

    // The timers tell the seconds to the next point, and to the end of infinite energy.
    Event<> chargeStartEvent, chargeStopEvent, infinityStartEvent, infinityStopEvent;
    Event<int> chargeTimerEvent, infinityTimerEvent;

    void Load() override;

private:
    static constexpr int withPass = 200;
    void InstanceCreated() override;
    Routine EverySecond();
    void Refresh(int energy);
    void SetChargeTimer(std::optional<ChargeTimer> timer);
    void Charge();
    int SecondsToNextPoint() const;
    void CountInfinityTime();

    Saved<std::optional<ChargeTimer>> chargeTimer{*this, "Main_EnergyChargeStartTime"}; // there while energy is missing
    Saved<std::optional<InfinityTimeData>> infinity{*this, "Main_InfinityEnergyTimeData"};
};

// Shows an object while the paid pass runs.
class PassEventEnergyChecker : public Component {
    COMPONENT(PassEventEnergyChecker, Component)

    void Enabled() override { StartRoutine(Check()); }
    Routine Check();

    Ref<SceneObject> passBGRoot;
};

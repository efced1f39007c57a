#pragma once

#include "engine/base/DateTime.h"
#include "game/core/Singleton.h"

// How long the game has been in the foreground, in all its runs. Whatever the player does to the clock.
class PlayTimer : public AutoCreatedComponentSingleton<PlayTimer> {
    COMPONENT(PlayTimer, AutoCreatedComponentSingleton<PlayTimer>)

public:
    TimeSpan GetPlayTime() const;
    void ResetPlayTime();

    void Pause();
    void Resume();

private:
    void InstanceCreated() override;

    TimeSpan total;                      // of the periods that are over
    std::optional<TimeSpan> periodStart; // by the device's uptime
};

/*
 * Adds the period now running, measured by uptime, to a stored total; Resume opens a period and
 * Pause closes it.
 */
#include "game/core/PlayTimer.h"

#include "game/core/StringValueStore.h"

REGISTER(PlayTimer)

static const char* const key = "TotalPlayTime";

void PlayTimer::InstanceCreated() {
    if (auto text = StringValueStore::Instance().GetString(key))
        total = TryFromText<TimeSpan>(*text).value_or(TimeSpan());
    Resume();
}

TimeSpan PlayTimer::GetPlayTime() const { return periodStart ? total + (Uptime::Now().time - *periodStart) : total; }

void PlayTimer::ResetPlayTime() {
    total = {};
    // A running period starts over as well, or its time so far would still count.
    if (periodStart) periodStart = Uptime::Now().time;
}

void PlayTimer::Pause() {
    if (!periodStart) return;
    total = GetPlayTime();
    periodStart.reset();
    // With a total of 60 s and a period of 30 s, 90 s are stored.
    StringValueStore::Instance().SetString(key, ToText(total));
}

void PlayTimer::Resume() {
    if (!periodStart) periodStart = Uptime::Now().time;
}

#include "game/core/PlayTimer.h"
#include "game/core/TimeFormatter.h"
#include "game/makers/PassTime.h"
#include "game/makers/Words.h"

#include <chrono>

void PassTime(TimeSpan span) {
    using namespace std::chrono;
    using Ticks = duration<int64_t, std::ratio<1, TimeSpan::second>>;
    auto since = [start = steady_clock::now()] {
        return TimeSpan{duration_cast<Ticks>(steady_clock::now() - start).count()};
    };
    const DateTime clock = DateTime::UtcNow() + span;
    const Uptime uptime{Uptime::Now().start, Uptime::Now().time + span};
    DateTime::SetClock([=] { return clock + since(); });
    Uptime::SetClock([=] { return Uptime{uptime.start, uptime.time + since()}; });
}

// An hour passes with "clock +3600", or time until then with "clock 2026-03-02T09:00:00".
static const Cheat clock_("clock", [](Words& words) {
    const std::string to = Rest(words);
    if (to.starts_with('+'))
        passTime(TimeSpan::FromSeconds(std::stod(to)));
    else if (auto time = DateTime::Parse(to))
        passTime(time->ToUtc() - DateTime::UtcNow());
    else
        throw PlayError("it takes +seconds or a time like 2026-03-02T09:00:00");
});

// How long the game has been played, in all its runs, and "playtime" to begin at none.
static const Query playTime("playtime",
                            [](Words&) { return TimeFormatter::ToFullText(PlayTimer::Instance()->GetPlayTime()); });
static const Cheat resetPlayTime("playtime", [](Words&) { PlayTimer::Instance()->ResetPlayTime(); });

static const Query now("clock", [](Words&) { return DateTime::Now().Text().substr(0, 19); });

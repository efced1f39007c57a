#include "game/core/DayMark.h"

MEMBERS(DayMark, time, since)

bool DayMark::IsOver(TimeSpan later) const {
    if (Instant::Now() - since + later > TimeSpan{25 * TimeSpan::hour}) return true; // the day on which summer ends
    return (TimeManager::Instance().GetNow() + later).Date() > time.Date() && HasPassed(later);
}

bool DayMark::HasPassed(TimeSpan later) const {
    const TimeSpan passed = Instant::Now() - since + later;
    return (time.ToUtc() + passed).ToLocal().Date() > time.Date();
}

#include "game/core/DayMark.h"

MEMBERS(DayMark, time, since)

bool DayMark::IsOver(TimeSpan later) const {
    const TimeSpan passed = Instant::Now() - since + later;
    if (passed > TimeSpan{25 * TimeSpan::hour}) return true; // the day on which summer ends
    const DateTime now = TimeManager::Instance().GetNow() + later, due = (time.ToUtc() + passed).ToLocal();
    return now.Date() > time.Date() && due.Date() > time.Date();
}

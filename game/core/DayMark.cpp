#include "game/core/DayMark.h"

#include "engine/base/Device.h"

MEMBERS(DayMark, time, since, offset)

DayMark DayMark::Now(DateTime wall) { return {{wall.ticks}, Instant::Now(), Device::UtcOffset()}; }

// No day is longer than the one on which summer ends, but for those who fly west meanwhile.
bool DayMark::IsOver(TimeSpan later) const {
    const TimeSpan west = offset ? std::max(TimeSpan(), *offset - Device::UtcOffset()) : TimeSpan();
    if (Instant::Now() - since + later > TimeSpan{25 * TimeSpan::hour} + west) return true;
    return (TimeManager::Instance().GetNow() + later).Date() > time.Date() && HasPassed(later);
}

bool DayMark::HasPassed(TimeSpan later) const {
    const TimeSpan passed = Instant::Now() - since + later;
    return (time.ToUtc() + passed).ToLocal().Date() > time.Date();
}

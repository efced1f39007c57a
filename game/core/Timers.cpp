/*
 * Works out charges and countdowns from stored moments, so nothing has to run between two looks at
 * them. Pausing stores a moment, and resuming moves the start, and a countdown's end, by the
 * length of the pause. After reading, moments that lie ahead of the present are moved back
 * together, which keeps the distances between them.
 */
#include "game/core/Timers.h"

MEMBERS(ChargeTimer, startTime, chargeSecond)
MEMBERS(PausableChargeTimer, pauseTime)
MEMBERS(CountdownTimer, startTime, endTime, pauseTime, removeLeftSeconds)

void from_json(const Json& json, Since& since) {
    from_json(json, static_cast<Instant&>(since));
    since = std::min<Instant>(since, Instant::Now());
}

// A save may come from a device whose clock is ahead. What would begin later here begins now, so that nobody waits for
// longer than the whole time.
static TimeSpan Ahead(Instant start, Instant now) { return start > now ? start - now : TimeSpan(); }

void ChargeTimer::WasRead() { startTime -= Ahead(startTime, Instant::Now()); }

void PausableChargeTimer::WasRead() {
    const TimeSpan ahead = Ahead(startTime, Instant::Now());
    startTime -= ahead;
    // The pause moves along with the start but may not come before it, or resuming would add too
    // much.
    if (pauseTime) pauseTime = std::max(*pauseTime - ahead, startTime);
}

void CountdownTimer::WasRead() {
    const TimeSpan ahead = Ahead(startTime, Now());
    startTime -= ahead;
    endTime -= ahead;
    if (pauseTime) *pauseTime -= ahead;
}

int ChargeTimer::GetChargeCount(Instant now) const {
    int64_t elapsed = (now - startTime).ticks;
    if (elapsed <= 0 || chargeSecond <= 0) return 0;
    // Only whole charges count: 65 seconds at 30 per charge give 2. The cap keeps a huge count
    // within an int.
    return int(std::min<int64_t>(elapsed / (chargeSecond * TimeSpan::second), INT32_MAX));
}

int ChargeTimer::GetLeftSeconds(Instant now) const {
    if (startTime >= now) return 0;
    return int(std::ceil(chargeSecond - (now - startTime).TotalSeconds()));
}

ChargeTimer::Charges ChargeTimer::Tick(Instant now) {
    int count = GetChargeCount(now);
    // Moving the start by whole charges keeps the rest. In the case of 65 seconds it moves by 60,
    // and 25 of the next 30 are left.
    Advance(count);
    return {count, GetLeftSeconds(now)};
}

void PausableChargeTimer::Pause() {
    if (!pauseTime) pauseTime = Instant::Now();
}

void PausableChargeTimer::Resume() {
    if (pauseTime) startTime += Instant::Now() - *pauseTime;
    pauseTime.reset();
}

ChargeTimer::Charges PausableChargeTimer::Tick(Instant now) {
    return pauseTime ? Charges{0, 0} : ChargeTimer::Tick(now);
}

void CountdownTimer::Pause() {
    // A finished timer can't be paused, since a paused one never counts as finished.
    if (!IsPaused() && !IsFinished()) pauseTime = Now();
}

void CountdownTimer::Resume() {
    if (!pauseTime) return;
    TimeSpan pause = Now() - *pauseTime;
    startTime += pause;
    endTime += pause;
    pauseTime.reset();
}

void CountdownTimer::LimitTo(double seconds) {
    if (GetLeft() <= TimeSpan::FromSeconds(seconds)) return;
    const bool wasPaused = IsPaused();
    *this = CountdownTimer(seconds);
    if (wasPaused) Pause();
}

void CountdownTimer::Finish() {
    // The pause has to end first, or the timer would stay unfinished with its clock at the moment
    // of the pause.
    Resume();
    startTime = endTime = Now();
}

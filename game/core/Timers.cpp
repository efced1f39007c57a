#include "game/core/Timers.h"

MEMBERS(ChargeTimer, startTime, chargeSecond)
MEMBERS(PausableChargeTimer, pauseTime)
MEMBERS(CountdownTimer, startTime, endTime, pauseTime, removeLeftSeconds)

// A local time alone is ambiguous in the hour that autumn repeats, hence the offset is taken from the instant itself.
void to_json(Json& json, const Instant& instant) {
    DateTime local = instant.ToLocal();
    TimeSpan offset = local - instant;
    json = fmt::format("{}{}{:02}:{:02}", DateTime{local.ticks}.Text(), offset.ticks < 0 ? '-' : '+',
                       std::abs(offset.Hours()), std::abs(offset.Minutes()));
}

void from_json(const Json& json, Instant& instant) {
    DateTime read = json.get<DateTime>();
    instant = read;
    std::string text = json;
    // Behind the date a sign begins the offset.
    size_t sign = text.find_first_of("+-", 10);
    if (sign == text.npos) return;
    TimeSpan offset = *TimeSpan::Parse(text.substr(sign + 1) + ":00");
    DateTime wall = *DateTime::Parse(text.substr(0, sign));
    instant.ticks = (text[sign] == '-' ? wall + offset : wall - offset).ticks;
}

int ChargeTimer::GetChargeCount(Instant now) const {
    int64_t elapsed = (now - startTime).ticks;
    if (elapsed <= 0 || chargeSecond <= 0) return 0;
    return int(std::min<int64_t>(elapsed / (chargeSecond * TimeSpan::second), INT32_MAX));
}

int ChargeTimer::GetLeftSeconds(Instant now) const {
    if (startTime >= now) return 0;
    return int(std::ceil(chargeSecond - (now - startTime).TotalSeconds()));
}

ChargeTimer::Charges ChargeTimer::Tick(Instant now) {
    int count = GetChargeCount(now);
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
    if (!IsPaused() && !IsFinished()) pauseTime = Now();
}

void CountdownTimer::Resume() {
    if (!pauseTime) return;
    TimeSpan pause = Now() - *pauseTime;
    startTime += pause;
    endTime += pause;
    pauseTime.reset();
}

void CountdownTimer::Finish() {
    Resume();
    endTime = Now();
}

/*
 * Keeps two clocks: the device's, shifted by the server's offset, and one for timers that adds
 * uptime to a stored reading. While frozen, both show that reading. A start loads it frozen and
 * lets it go on at once or after asking for the time; thawing then adds the pause to the timers'
 * clock. The server's time sets the offset immediately, but the timers' error is only noted until
 * it is corrected separately.
 */
#include "game/core/TimeManager.h"

#include "game/core/LocalPreferences.h"

SINGLETON(TimeManager)

MEMBERS(TimeManager::Clocks, timers, clock, deviceStart, uptime)

static const char* const saveKey = "Clocks";

// The wall alone is ambiguous in the hour that autumn repeats, hence the offset is taken from the instant itself.
void to_json(Json& json, const Instant& instant) {
    const DateTime utc{instant.ticks, DateTime::Kind::Utc}, local = utc.ToLocal();
    const TimeSpan offset = local - utc;
    json = fmt::format("{}{}{:02}:{:02}", DateTime{local.ticks}.Text(), offset.ticks < 0 ? '-' : '+',
                       std::abs(offset.Hours()), std::abs(offset.Minutes()));
}

void from_json(const Json& json, Instant& instant) {
    auto time = json.is_string() ? DateTime::ParseUtc(json.get_ref<const std::string&>()) : std::nullopt;
    if (!time) FailReading("a time like \"2026-03-02T09:00:00+01:00\"", json);
    instant.ticks = time->ticks;
}

Instant Instant::Now() { return TimeManager::Instance().Read().timers; }

void TimeManager::Init() {
    last = LocalPreferences::Instance().Read<Clocks>(saveKey);
    frozen = true;
    if (last.timers == Instant()) last = {{Running().ticks}, Running(), "", {}}; // the first start
    Continue();
    // If the clocks are still frozen, this is the saved day, so a later look can notice that
    // another has come.
    day = GetNow().Date();
}

void TimeManager::Save() const { LocalPreferences::Instance().SetString(saveKey, ToText(Read())); }

TimeManager::Clocks TimeManager::Read() const {
    if (frozen) return last;
    const Uptime now = Uptime::Now();
    return {last.timers + (now.time - last.uptime), Running(), now.start, now.time};
}

void TimeManager::SetServerTime(DateTime serverTime) {
    if (serverTime.ticks == 0) return;                                                     // it hasn't said any
    if (serverTime.kind == DateTime::Kind::Unknown) serverTime.kind = DateTime::Kind::Utc; // written without a "Z"
    offset = serverTime.ToUtc() - DateTime::UtcNow();
    if (std::abs(offset.ticks) <= tolerance) offset = {};
    // A frozen clock lacks the pause, so its distance from the server's time would say nothing
    // about an error.
    if (!frozen) timersAhead = Instant::Now() - Instant{serverTime.ToUtc().ticks};
}

void TimeManager::CorrectTimers() {
    if (std::abs(timersAhead.ticks) <= tolerance) return;
    last = Read();
    // Clearing the difference while taking it keeps a second call from subtracting it again.
    last.timers -= std::exchange(timersAhead, {});
}

void TimeManager::SetFrozen(bool freeze) {
    if (freeze == frozen) return;
    // This has to come before the flag changes: on freezing it takes the running clocks, on
    // thawing it keeps the frozen ones.
    last = Read();
    frozen = freeze;
    if (frozen) return;
    // Where the device was off meanwhile, only its clock knows for how long.
    const Uptime now = Uptime::Now();
    if (!now.start.empty() && now.start == last.deviceStart)
        last.timers += now.time - last.uptime;
    else
        last.timers = std::max(last.timers, Instant{Running().ticks});
    // Reading adds the uptime since this point, so an old one would count the pause twice.
    last.uptime = now.time;
}

void TimeManager::Continue() {
    auto go = [] { Instance().SetFrozen(false); };
    std::abs(GetFrozenTicks()) <= tolerance ? go() : askForTime(go);
}

void TimeManager::LookForNewDay() {
    // The new day is stored before the event goes out, so each change is told once.
    if (const DateTime today = GetNow().Date(); std::exchange(day, today) != today) dayChanged();
}

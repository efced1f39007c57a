#pragma once

#include "engine/base/Json.h"

#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// A length of time in ticks of 100 ns. As text "[-][d.]hh:mm:ss[.fffffff]".
struct TimeSpan {
    static constexpr int64_t second = 10'000'000, minute = 60 * second, hour = 60 * minute, day = 24 * hour;

    int64_t ticks = 0;

    static TimeSpan FromSeconds(double seconds) { return {int64_t(std::round(seconds * second))}; }
    static TimeSpan FromMinutes(double minutes) { return {int64_t(std::round(minutes * minute))}; }
    static TimeSpan FromHours(double hours) { return {int64_t(std::round(hours * hour))}; }
    static TimeSpan FromDays(double days) { return {int64_t(std::round(days * day))}; }

    // The parts, as a clock shows them, and the whole in one unit.
    int Days() const { return int(ticks / day); }
    int Hours() const { return int(ticks / hour % 24); }
    int Minutes() const { return int(ticks / minute % 60); }
    int Seconds() const { return int(ticks / second % 60); }
    double TotalDays() const { return double(ticks) / day; }
    double TotalHours() const { return double(ticks) / hour; }
    double TotalMinutes() const { return double(ticks) / minute; }
    double TotalSeconds() const { return double(ticks) / second; }

    TimeSpan operator+(TimeSpan o) const { return {ticks + o.ticks}; }
    TimeSpan operator-(TimeSpan o) const { return {ticks - o.ticks}; }
    TimeSpan operator-() const { return {-ticks}; }
    auto operator<=>(const TimeSpan&) const = default;

    std::string Text() const;
    static std::optional<TimeSpan> Parse(std::string_view text);
};

// What a clock on the wall shows, in ticks since the start of the year 1, and whose clock it is. Comparing looks at the
// walls alone: turn both to UTC first where the instants matter.
struct DateTime {
    enum class Kind { Unknown, Utc, Local };

    int64_t ticks = 0;
    Kind kind = Kind::Unknown;

    static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
                       Kind kind = Kind::Unknown);
    static DateTime UtcNow();
    static DateTime Now() { return UtcNow().ToLocal(); }
    // The pilot and tests put their own clock in the device's place; none brings it back.
    static void SetClock(std::function<DateTime()> utcNow);

    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int DayOfWeek() const { return int((ticks / TimeSpan::day + 1) % 7); } // 0 is Sunday
    TimeSpan TimeOfDay() const { return {ticks % TimeSpan::day}; }
    DateTime Date() const { return {ticks - ticks % TimeSpan::day, kind}; } // the start of its day

    // A time of unknown kind counts as local on the way to UTC and as UTC on the way back.
    DateTime ToUtc() const;
    DateTime ToLocal() const;

    DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }
    DateTime AddMonths(int months) const; // 31 January and a month is the last of February
    DateTime operator+(TimeSpan span) const { return {ticks + span.ticks, kind}; }
    DateTime operator-(TimeSpan span) const { return {ticks - span.ticks, kind}; }
    TimeSpan operator-(DateTime o) const { return {ticks - o.ticks}; }
    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    bool operator==(DateTime o) const { return ticks == o.ticks; }
    auto operator<=>(DateTime o) const { return ticks <=> o.ticks; }

    // ISO 8601: "2026-03-02T09:00:00.1234567+09:00", with "Z" for UTC and nothing for an unknown kind. A text with an
    // offset is read as the same instant on the local wall.
    std::string Text() const;
    static std::optional<DateTime> Parse(std::string_view text);
    // The instant itself. Unlike the wall it isn't ambiguous in the hour that autumn repeats.
    static std::optional<DateTime> ParseUtc(std::string_view text);
};

// How long the device has been on, sleep included. It goes on whatever its owner does to the clock, and begins anew
// with each start of the device, which has a name of its own.
struct Uptime {
    std::string start;
    TimeSpan time;

    static Uptime Now();
    // As with DateTime.
    static void SetClock(std::function<Uptime()> now);
};

void to_json(Json& json, const TimeSpan& span);
void from_json(const Json& json, TimeSpan& span);
void to_json(Json& json, const DateTime& time);
void from_json(const Json& json, DateTime& time);

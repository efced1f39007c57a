/*
 * Converts between ticks, calendar dates, local and UTC time, and text. Calendar and FromCalendar
 * lead from ticks to dates and back, while the C library supplies the offset of the local zone.
 * Parsing goes through Reader, which notes a failure and reads on, so that callers check once at
 * the end and not after each step. JSON holds the same texts that Text writes and Parse reads.
 */
#include "engine/base/DateTime.h"

#include <chrono>
#include <ctime>
#include <fstream>

using namespace std::chrono;

// From the start of the year 1 to that of 1970.
static constexpr int64_t epochDays = 719'162;
static constexpr int64_t epoch = epochDays * TimeSpan::day;

// The division drops the time of day: 719'163 days and some hours give 2 January 1970. It cuts
// toward zero, so ticks must not be negative.
static year_month_day Calendar(DateTime time) { return sys_days(days(time.ticks / TimeSpan::day - epochDays)); }

// A day beyond the end of its month counts on into the next, as sys_days does: 30 February 2026
// becomes 2 March. Whoever wants such dates refused checks ok() first, as ParseTime does.
static DateTime FromCalendar(year_month_day date, TimeSpan timeOfDay, DateTime::Kind kind) {
    return {(sys_days(date).time_since_epoch().count() + epochDays) * TimeSpan::day + timeOfDay.ticks, kind};
}

// Reads a text from left to right; the first thing that doesn't fit makes it fail for good.
struct Reader {
    std::string_view text;
    bool failed = false;

    // For optional signs: a miss moves nothing and is no failure, unlike with Need.
    bool Take(char c) {
        if (!text.starts_with(c)) return false;
        text.remove_prefix(1);
        return true;
    }
    void Need(char c) { failed |= !Take(c); }
    // Stops at the first other character or after `most` digits, and leaves the rest in the text.
    // With too few digits it still returns a number, which counts for nothing once `failed` is
    // set.
    int64_t Digits(size_t least, size_t most, size_t* count = nullptr) {
        int64_t value = 0;
        size_t i = 0;
        for (; i < most && i < text.size() && text[i] >= '0' && text[i] <= '9'; i++) value = value * 10 + text[i] - '0';
        failed |= i < least;
        text.remove_prefix(i);
        if (count) *count = i;
        return value;
    }
    // Exactly two digits, so "9:00" fails where "09:00" fits.
    int64_t UpTo(int64_t most) {
        int64_t value = Digits(2, 2);
        failed |= value > most;
        return value;
    }
    // hh:mm[:ss[.fffffff]]
    int64_t Clock() {
        int64_t ticks = UpTo(23) * TimeSpan::hour;
        Need(':');
        ticks += UpTo(59) * TimeSpan::minute;
        if (!Take(':')) return ticks;
        ticks += UpTo(59) * TimeSpan::second;
        if (!Take('.')) return ticks;
        size_t count;
        int64_t fraction = Digits(1, 7, &count);
        // Brings the fraction to seven places, which are ticks: ".5" reads as 5 with a count of 1,
        // and six rounds make it 5'000'000, half a second.
        for (; count < 7; count++) fraction *= 10;
        return ticks + fraction;
    }
    bool Done() const { return !failed && text.empty(); }
};

std::string TimeSpan::Text() const {
    // Unsigned, since the lowest number has no positive twin.
    uint64_t size = ticks < 0 ? -uint64_t(ticks) : uint64_t(ticks);
    std::string text = ticks < 0 ? "-" : "";
    // Days appear only from a whole day up: 36 and a half hours give "1.12:30:00", 12 hours just
    // "12:00:00".
    if (size >= day) text += fmt::format("{}.", size / day);
    text += fmt::format("{:02}:{:02}:{:02}", size / hour % 24, size / minute % 60, size / second % 60);
    // Padded to seven places, so that a single tick is ".0000001" and Clock reads the same value
    // back.
    if (size % second) text += fmt::format(".{:07}", size % second);
    return text;
}

std::optional<TimeSpan> TimeSpan::Parse(std::string_view text) {
    Reader reader{text};
    bool negative = reader.Take('-');
    int64_t days = 0;
    // A point before the first colon ends the days, one after it begins the fraction. Seven digits
    // of days at most keep the product within 64 bits: 9'999'999 days are about 8.6e18 ticks.
    if (size_t point = reader.text.find('.'); point < reader.text.find(':')) {
        days = reader.Digits(1, 7);
        reader.Need('.');
    }
    int64_t ticks = days * day + reader.Clock();
    if (!reader.Done()) return {};
    return TimeSpan{negative ? -ticks : ticks};
}

// Empty as long as the system's clock counts.
static std::function<DateTime()> clockInPlace;

void DateTime::SetClock(std::function<DateTime()> utcNow) { clockInPlace = std::move(utcNow); }

DateTime DateTime::UtcNow() {
    if (clockInPlace) return clockInPlace();
    auto now =
        duration_cast<duration<int64_t, std::ratio<1, TimeSpan::second>>>(system_clock::now().time_since_epoch());
    return {epoch + now.count(), Kind::Utc};
}

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second, Kind kind) {
    // The parts of the clock are merely added up, so hour 24 is the start of the next day.
    return FromCalendar(std::chrono::year(year) / month / day,
                        {hour * TimeSpan::hour + minute * TimeSpan::minute + second * TimeSpan::second}, kind);
}

int DateTime::Year() const { return int(Calendar(*this).year()); }
int DateTime::Month() const { return int(unsigned(Calendar(*this).month())); }
int DateTime::Day() const { return int(unsigned(Calendar(*this).day())); }

DateTime DateTime::AddMonths(int months) const {
    // Adding months carries over into the year but leaves the day alone, so 31 January and one
    // month is at first 31 February. That isn't ok() and gives way to the month's last day.
    auto date = Calendar(*this) + std::chrono::months(months);
    if (!date.ok()) date = date.year() / date.month() / last;
    return FromCalendar(date, TimeOfDay(), kind);
}

// Cuts off the fraction, which is harmless as the result serves only to look up an offset. ToLocal
// and ToUtc apply that offset to the full ticks.
static time_t UnixSeconds(DateTime time) { return time_t((time.ticks - epoch) / TimeSpan::second); }

DateTime DateTime::ToLocal() const {
    if (kind == Kind::Local) return *this;
    time_t seconds = UnixSeconds(*this);
    tm wall{};
    localtime_r(&seconds, &wall);
    // West of Greenwich the first hours of the year 1 would fall below zero, which Calendar can't
    // take.
    return {std::max<int64_t>(0, ticks + wall.tm_gmtoff * TimeSpan::second), Kind::Local};
}

DateTime DateTime::ToUtc() const {
    if (kind == Kind::Utc) return *this;
    // These aren't true Unix seconds but the local wall counted as if it were UTC. gmtime_r merely
    // splits them into year, month and so on, and mktime then reads those fields as local time.
    time_t seconds = UnixSeconds(*this);
    tm wall{};
    gmtime_r(&seconds, &wall);
    // Lets mktime find out whether summer time holds. gmtime_r has left a 0 here, which would
    // claim standard time.
    wall.tm_isdst = -1;
    mktime(&wall); // fills in the offset that holds at that time
    return {std::max<int64_t>(0, ticks - wall.tm_gmtoff * TimeSpan::second), Kind::Utc};
}

std::string DateTime::Text() const {
    auto date = Calendar(*this);
    auto text = fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", int(date.year()), unsigned(date.month()),
                            unsigned(date.day()), Hour(), Minute(), Second());
    if (ticks % TimeSpan::second) text += fmt::format(".{:07}", ticks % TimeSpan::second);
    if (kind == Kind::Utc) text += 'Z';
    if (kind == Kind::Local) {
        // Both are walls of the same instant, so their difference is the offset: 09:00 here and
        // 00:00 in UTC give "+09:00". Hours and minutes both carry the sign of a negative offset,
        // hence one sign in front and std::abs for each part.
        auto offset = *this - ToUtc();
        text += fmt::format("{}{:02}:{:02}", offset.ticks < 0 ? '-' : '+', std::abs(offset.Hours()),
                            std::abs(offset.Minutes()));
    }
    return text;
}

// An offset makes it an instant in UTC.
static std::optional<DateTime> ParseTime(std::string_view text, bool& hasOffset) {
    Reader reader{text};
    auto date = year(int(reader.Digits(4, 4))) / 1 / 1;
    reader.Need('-');
    date = date.year() / int(reader.UpTo(12)) / 1;
    reader.Need('-');
    date = date.year() / date.month() / int(reader.UpTo(31));
    TimeSpan clock;
    if (reader.Take('T') || reader.Take(' ')) clock.ticks = reader.Clock();
    // Catches what the digit limits let through, such as month 0 or 30 February, before
    // FromCalendar would turn it into another day. The year 0 would give negative ticks.
    if (reader.failed || !date.ok() || date.year() < year(1)) return {};

    auto time = FromCalendar(date, clock, DateTime::Kind::Unknown);
    const bool east = reader.Take('+');
    hasOffset = east || reader.Take('-');
    if (hasOffset) {
        TimeSpan offset{reader.UpTo(23) * TimeSpan::hour};
        reader.Need(':');
        offset.ticks += reader.UpTo(59) * TimeSpan::minute;
        // East of Greenwich clocks are ahead, so "09:00+09:00" goes back to 00:00 in UTC.
        time = east ? time - offset : time + offset;
    }
    // After an offset a "Z" isn't taken, stays in the text and makes Done fail.
    if (hasOffset || reader.Take('Z')) time.kind = DateTime::Kind::Utc;
    return reader.Done() ? std::optional(time) : std::nullopt;
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    bool hasOffset = false;
    auto time = ParseTime(text, hasOffset);
    // Only a text with an offset moves to the local wall. One with "Z" stays in UTC, and one with
    // neither stays unknown.
    return time && hasOffset ? time->ToLocal() : time;
}

std::optional<DateTime> DateTime::ParseUtc(std::string_view text) {
    bool hasOffset = false;
    auto time = ParseTime(text, hasOffset);
    // With "Z" or an offset the time is in UTC already and ToUtc leaves it alone. Without either
    // it counts as local.
    return time ? std::optional(time->ToUtc()) : std::nullopt;
}

static std::function<Uptime()> uptimeInPlace;

void Uptime::SetClock(std::function<Uptime()> now) { uptimeInPlace = std::move(now); }

Uptime Uptime::Now() {
    if (uptimeInPlace) return uptimeInPlace();
    // The kernel makes up this id at each boot, so it can't change while the process runs and is
    // read only once.
    static const std::string start = [] {
        std::string id;
        std::getline(std::ifstream("/proc/sys/kernel/random/boot_id"), id);
        return id;
    }();
    timespec now{};
    // Unlike CLOCK_MONOTONIC, this one counts the time that the device sleeps.
    clock_gettime(CLOCK_BOOTTIME, &now);
    return {start, {now.tv_sec * TimeSpan::second + now.tv_nsec / 100}};
}

// Anything but a string that T::Parse accepts ends in FailReading, which throws, so `value` is
// then left as it was.
template <class T>
static void ReadText(const Json& json, T& value, const char* expected) {
    auto parsed = json.is_string() ? T::Parse(json.get_ref<const std::string&>()) : std::nullopt;
    if (!parsed) FailReading(expected, json);
    value = *parsed;
}

void to_json(Json& json, const TimeSpan& span) { json = span.Text(); }
void from_json(const Json& json, TimeSpan& span) { ReadText(json, span, "a time span like \"1.12:30:00\""); }
void to_json(Json& json, const DateTime& time) { json = time.Text(); }
void from_json(const Json& json, DateTime& time) { ReadText(json, time, "a time like \"2026-03-02T09:00:00Z\""); }

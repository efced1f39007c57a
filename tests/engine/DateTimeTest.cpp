/*
 * Checks how times, spans and numbers become text and how times and spans are read back. Times
 * count ticks of 100 nanoseconds and carry a kind: UTC, local or unknown. Local ones depend on the
 * time zone of the process, which InZone sets, and formatted texts depend on the language last
 * given to Culture::Set, so each test chooses what it needs first.
 */
#include "engine/base/Culture.h"
#include "tests/InZone.h"

#include <gtest/gtest.h>

// In this notation the number is what must be added to local time to get UTC, so -9 is nine hours
// ahead of it.
constexpr const char* korea = "KST-9";
// Summer time lasts from the last Sunday in March to the last Sunday in October: month, week (5 is
// the last) and day (0 is Sunday).
constexpr const char* berlin = "CET-1CEST,M3.5.0,M10.5.0/3";

TEST(DateTime, TextsKeepTheInstant) {
    InZone zone(korea);
    auto utc = DateTime::Of(2026, 3, 2, 0, 0, 0, DateTime::Kind::Utc) + TimeSpan{1234567};
    auto local = utc.ToLocal();
    auto saved = local.Text();
    EXPECT_EQ(saved, "2026-03-02T09:00:00.1234567+09:00");
    EXPECT_EQ(utc.Text(), "2026-03-02T00:00:00.1234567Z");
    EXPECT_EQ(DateTime().Text(), "0001-01-01T00:00:00");

    // A save made in Korea and read in Germany.
    InZone::Set(berlin);
    auto read = DateTime::Parse(saved);
    ASSERT_TRUE(read);
    // 09:00 at +09:00 is midnight in UTC, which is 01:00 in a German winter. The text changes and
    // the instant does not.
    EXPECT_EQ(read->Text(), "2026-03-02T01:00:00.1234567+01:00");
    EXPECT_EQ(read->ToUtc(), utc);
    // Midnight at -02:30 is 02:30 in UTC, and two hours later in Berlin.
    EXPECT_EQ(DateTime::Parse("2026-07-01T00:00:00-02:30")->Text(), "2026-07-01T04:30:00+02:00"); // in summer time
    // A text without an offset doesn't say which zone it means, and none is assumed.
    EXPECT_EQ(DateTime::Parse("2026-07-01T00:00:00")->kind, DateTime::Kind::Unknown);
    EXPECT_EQ(DateTime::Parse("2026-07-01T00:00:00.5Z")->ticks % TimeSpan::second, 5'000'000);

    // Besides impossible dates and hours, an offset of one digit, letters after the Z and the year
    // 0 are refused.
    for (auto wrong : {"", "2026", "2026-02-30", "2026-13-01", "2026-01-01T25:00:00", "2026-01-01T00:00:00+9",
                       "2026-01-01T00:00:00Zulu", "0000-01-01"})
        EXPECT_FALSE(DateTime::Parse(wrong)) << wrong;
}

TEST(DateTime, CountsDaysAndMonths) {
    auto time = DateTime::Of(2024, 1, 31, 23, 59, 58);
    // 738,915 whole days since the first of January of year 1 and 86,398 seconds of this one, at
    // ten million ticks a second.
    EXPECT_EQ(time.ticks, 638423423980000000);
    // Wednesday, with Sunday as 0.
    EXPECT_EQ(time.DayOfWeek(), 3);
    // A day that the month doesn't have becomes its last: the 29th in the leap year 2024, the 28th
    // in 2023.
    EXPECT_EQ(time.AddMonths(1).Text(), "2024-02-29T23:59:58");
    EXPECT_EQ(time.AddMonths(-11).Text(), "2023-02-28T23:59:58");
    EXPECT_EQ(time.AddDays(1.5).Text(), "2024-02-02T11:59:58");
    EXPECT_EQ(time.Date().Text(), "2024-01-31T00:00:00");
    EXPECT_EQ((time - time.Date()).Text(), "23:59:58");
}

TEST(DateTime, Spans) {
    struct {
        int64_t ticks;
        const char* text;
    } cases[] = {
        {0, "00:00:00"},
        {TimeSpan::day + TimeSpan::hour, "1.01:00:00"},
        {-5, "-00:00:00.0000005"},
        {100 * TimeSpan::day + 5'000'000, "100.00:00:00.5000000"},
    };
    // Days are written before a dot, and the seven digits of the fraction only if it isn't zero.
    // Reading the text has to give back the same ticks.
    for (auto& each : cases) {
        EXPECT_EQ(TimeSpan{each.ticks}.Text(), each.text);
        EXPECT_EQ(TimeSpan::Parse(each.text), TimeSpan{each.ticks});
    }
    // Two parts are hours and minutes: nine and a half hours, or 19 / 2.
    EXPECT_EQ(TimeSpan::Parse("09:30"), TimeSpan{19 * TimeSpan::hour / 2});
    // Hours end at 23, so a whole day has to be written as a day.
    for (auto wrong : {"", "5", "1.2.00:00:00", "00:60:00", "00:00:00.", "24:00:00"})
        EXPECT_FALSE(TimeSpan::Parse(wrong)) << wrong;
}

TEST(Culture, FormatsInThePlayersLanguage) {
    auto time = DateTime::Of(2026, 3, 2, 9, 5);
    struct {
        const char *code, *numbers, *date;
    } cases[] = {
        {"en", "1,234,567 1,234.50 0.5", "3/2/2026 9:05\u00a0AM"},
        {"ko", "1,234,567 1,234.50 0.5", "2026. 3. 2. 오전 9:05"},
        {"zh-CN", "1,234,567 1,234.50 0.5", "2026/3/2 09:05"},
        {"pt-BR", "1.234.567 1.234,50 0,5", "02/03/2026 09:05"},
        {"es", "1.234.567 1.234,50 0,5", "2/3/2026 9:05"},
        {"ru", "1\u00a0234\u00a0567 1\u00a0234,50 0,5", "02.03.2026 09:05"},
        {"", "1\u00a0234\u00a0567 1\u00a0234,50 0,5", "02.03.2026 09:05"}, // stays as it was
    };
    for (auto& each : cases) {
        Culture::Set(each.code);
        EXPECT_EQ(Format("{0:N0} {1:N2} {2}", 1234567, 1234.5, 0.5f), each.numbers);
        EXPECT_EQ(Culture::ShortDate(time) + " " + Culture::ShortTime(time), each.date);
    }
    // The language stays set after the loop, so the long date needs its own choice.
    Culture::Set("en");
    EXPECT_EQ(Culture::LongDate(time), "March 2, 2026");
}

TEST(Culture, FillsInTexts) {
    Culture::Set("en");
    auto time = DateTime::Of(2026, 3, 2, 19, 5, 7) + TimeSpan{1234567};
    struct {
        const char *text, *expected;
    } cases[] = {
        {"{1} of {0}, {1}", "Ann of 7, Ann"},
        {"{0:00}:{0:000} {0:D2} {0:X2}", "07:007 07 07"},
        {"{2:0.##} {2:0}% x{2:N0} +{0:N0}", "2.5 3% x3 +7"},
        {"{3:yyyy-MM-dd HH:mm:ss,fff}", "2026-03-02 19:05:07,123"},
        {"{9} {} {x} {-1} {0:Q7} {0:} {0 {0} {", "{9} {} {x} {-1} {0:Q7} {0:} {0 7 {"},
        {"}{", "}{"},
        {"", ""},
    };
    // 2.5 is rounded away from zero to 3, and the fraction .1234567 is cut to 123. A placeholder
    // that can't be filled, for its index or its format, stays in the text as it was written.
    for (auto& each : cases) EXPECT_EQ(Format(each.text, 7, "Ann", 2.5, time), each.expected);
}

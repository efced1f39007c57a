/*
 * Checks clocks, timers, daily values and day marks against time that passes, stands still or is
 * shown wrongly. The tests move `now` for time that really passes and `clockAhead` for a device
 * clock that somebody has set, so the two can disagree. Records also go through their text form,
 * as in a save, and must mean the same afterwards. The clock is shared through
 * TimeManager::Instance(), so within a test each step builds on the offset or freeze the earlier
 * ones left.
 */
#include "game/core/Timers.h"

#include "game/core/DayMark.h"
#include "game/core/LocalPreferences.h"
#include "tests/InZone.h"
#include "tests/game/core/GameTest.h"

namespace {

class TimersTest : public GameTest {
protected:
    InZone zone{"UTC"};
    // Moves the time without running a frame, so what a test sees afterwards comes from asking a
    // timer or the clock again.
    void Pass(double seconds) { now += TimeSpan::FromSeconds(seconds); }
    template <class T>
    static T Reread(const T& record) {
        // State that isn't written into the text is missing from the result, so an expectation on
        // it also covers saving.
        return FromText<T>(ToText(record));
    }
};

TEST_F(TimersTest, TheServerSetsTheClockRightWhenItIsFarOff) {
    auto& clock = TimeManager::Instance();
    struct Case {
        double serverAhead, offset;
    };
    // A deviation of up to 60 seconds is ignored, and a larger one is taken over whole. The cases
    // run on one clock: -61 replaces the 61 before it instead of adding to it, and -60 at the end
    // clears the earlier correction.
    for (Case each : {Case{59, 0}, {60, 0}, {61, 61}, {-61, -61}, {-60, 0}}) {
        clock.SetServerTime(now + TimeSpan::FromSeconds(each.serverAhead));
        EXPECT_EQ((clock.GetUtcNow() - now).TotalSeconds(), each.offset) << each.serverAhead;
    }
    InZone::Set("Asia/Seoul");
    // Seoul is nine hours ahead of UTC. Read as local time, this would be 01:00 UTC and the clock
    // would go back instead of one hour ahead.
    clock.SetServerTime(*DateTime::Parse("2026-03-02T10:00:00")); // in UTC without saying so
    EXPECT_EQ(clock.GetUtcNow(), now + TimeSpan{TimeSpan::hour});
    DateTime then = clock.GetUtcNow();
    clock.SetFrozen(true);
    Pass(30);
    // Freezing a second time must not begin the freeze anew: the time stays at `then`, and the
    // frozen ticks count from the first call.
    clock.SetFrozen(true);
    EXPECT_EQ(clock.GetUtcNow(), then);
    EXPECT_EQ(clock.GetNow(), then.ToLocal());
    EXPECT_EQ(clock.GetFrozenTicks(), 30 * TimeSpan::second);
    clock.SetFrozen(false);
    // The 30 frozen seconds are caught up at once, not lost.
    EXPECT_EQ(clock.GetUtcNow(), then + TimeSpan::FromSeconds(30));
}

TEST_F(TimersTest, ChargesComeWithTheTime) {
    ChargeTimer timer(Instant::Now(), 120);
    Pass(330);
    // 330 seconds hold two charges of 120, and the 90 that remain leave 30 until the third. Tick
    // hands the charges out and moves the timer on, so the next call counts just what came since.
    auto [count, left] = timer.Tick(Instant::Now());
    EXPECT_EQ(count, 2);
    EXPECT_EQ(left, 30);
    Pass(29.5);
    // Half a second is left, which is rounded up to 1.
    EXPECT_EQ(timer.Tick(Instant::Now()).secondsLeft, 1);
    Pass(0.5);
    EXPECT_EQ(timer.Tick(Instant::Now()).count, 1);
    EXPECT_EQ(timer.Tick(Instant::Now()).secondsLeft, 0) << "exactly on the boundary";
    const Instant before = Instant::Now() - TimeSpan::FromSeconds(1000);
    // A moment before the start gives no charges and no time left, not negative numbers.
    EXPECT_EQ(timer.Tick(before).count, 0);
    EXPECT_EQ(timer.GetLeftSeconds(before), 0);
    EXPECT_EQ(ChargeTimer().Tick(Instant::Now()).count, 0);

    PausableChargeTimer pausable(Instant::Now(), 60);
    Pass(30);
    pausable.Pause();
    // The pause has to survive saving. Half of the minute was used before it and the hour within
    // it doesn't count, so 30 seconds remain.
    pausable = Reread(pausable);
    Pass(3600);
    EXPECT_EQ(pausable.Tick(Instant::Now()).count, 0);
    pausable.Resume();
    EXPECT_EQ(pausable.Tick(Instant::Now()).secondsLeft, 30);
}

TEST_F(TimersTest, CountdownsCanBePausedShortenedAndFinished) {
    CountdownTimer timer(600.);
    // Removed seconds shorten what is left, 600 - 200 = 400, but not the duration, which is still
    // 600 below.
    timer.AddRemovedSeconds(200);
    EXPECT_EQ(timer.GetLeft().TotalSeconds(), 400);
    timer.Pause();
    Pass(3600);
    timer = Reread(timer);
    EXPECT_FALSE(timer.IsFinished());
    timer.Resume();
    EXPECT_EQ(timer.GetLeft().TotalSeconds(), 400);
    EXPECT_EQ(timer.GetDuration().TotalSeconds(), 600);
    Pass(399);
    EXPECT_FALSE(timer.IsFinished());
    Pass(1);
    EXPECT_TRUE(timer.IsFinished());
    // A finished timer can't be paused.
    timer.Pause();
    EXPECT_FALSE(timer.IsPaused());

    CountdownTimer stopped(600.);
    stopped.Pause();
    // Finishing works during a pause too, and a negative length counts as finished from the start.
    stopped.Finish();
    EXPECT_TRUE(stopped.IsFinished());
    EXPECT_TRUE(CountdownTimer(-1).IsFinished());
}

TEST_F(TimersTest, DailyValuesHoldUntilMidnight) {
    DailyValue<int> value;
    EXPECT_EQ(value.Get(), 0);
    // Two seconds before midnight: after one the value still holds, and at 00:00:00 exactly it is
    // back to 0.
    now = DateTime::Of(2026, 3, 2, 23, 59, 58, DateTime::Kind::Utc);
    value.Set(3);
    Pass(1);
    EXPECT_EQ(Reread(value).Get(), 3);
    Pass(1);
    EXPECT_EQ(Reread(value).Get(), 0);
}

TEST_F(TimersTest, ADailyValueIsNeitherGivenTwiceNorLateWhateverTheClockShows) {
    DailyValue<int> value;
    clockAhead = TimeSpan::FromDays(400);
    value.Set(3);
    // No time passes in this loop, just the shown date jumps, so the value holds for a clock put
    // right, put back or set further ahead than when the value was given.
    for (int days : {0, 399, -5, 400, 401}) {
        clockAhead = TimeSpan::FromDays(days);
        EXPECT_EQ(Reread(value).Get(), 3) << days;
    }
    clockAhead = {};
    // 26 hours lead past midnight from whatever hour the test began.
    Pass(26 * 3600);
    EXPECT_EQ(value.Get(), 0);
}

TEST_F(TimersTest, WhatComesFromADeviceWhoseClockIsAheadBeginsNow) {
    CountdownTimer running(600), stopped(600), over(600);
    ChargeTimer charge(Instant::Now(), 120);
    DailyValue<int> daily;
    daily.Set(3);
    Pass(60);
    stopped.Pause();
    over.Finish();
    const std::string texts[]{ToText(running), ToText(stopped), ToText(over), ToText(charge), ToText(daily)};
    Restart();
    std::filesystem::remove_all(folder);
    // The starts in the texts now lie 300 days in the future. Taken literally, they would keep the
    // timers waiting for most of a year.
    now = now - TimeSpan::FromDays(300);
    // A start in the future counts as now: the full 600 seconds are left, though 60 had run when
    // the text was written.
    EXPECT_EQ(FromText<CountdownTimer>(texts[0]).GetLeft().TotalSeconds(), 600);
    auto paused = FromText<CountdownTimer>(texts[1]);
    paused.Resume();
    // A paused timer keeps its remaining time, 600 - 60 = 540, whatever the date.
    EXPECT_EQ(paused.GetLeft().TotalSeconds(), 540);
    EXPECT_TRUE(FromText<CountdownTimer>(texts[2]).IsFinished());
    auto charging = FromText<ChargeTimer>(texts[3]);
    daily = FromText<DailyValue<int>>(texts[4]);
    Pass(1);
    // The charge began anew when it was loaded, one second ago: 120 - 1 = 119.
    EXPECT_EQ(charging.Tick(Instant::Now()).secondsLeft, 119);
    EXPECT_EQ(daily.Get(), 3);
    Pass(26 * 3600);
    EXPECT_EQ(daily.Get(), 0);
}

TEST_F(TimersTest, ANewDayIsToldOnceAlsoAfterANightInTheBackground) {
    auto& clock = TimeManager::Instance();
    int days = 0;
    TimeManager::dayChanged.Add(&world->root, [&] { ++days; });
    // Looks twice, so that a day told twice would count as 2, and empties the counter for the next
    // call.
    auto look = [&] {
        clock.LookForNewDay();
        clock.LookForNewDay();
        return std::exchange(days, 0);
    };
    EXPECT_EQ(look(), 0);
    now = DateTime::Of(2026, 3, 2, 23, 59, 59, DateTime::Kind::Utc);
    EXPECT_EQ(look(), 0);
    Pass(1);
    EXPECT_EQ(look(), 1);
    clock.SetFrozen(true);
    Pass(86400);
    // A day that passes during a freeze is told after it, and once.
    EXPECT_EQ(look(), 0);
    clock.SetFrozen(false);
    EXPECT_EQ(look(), 1);
}

TEST_F(TimersTest, ADayIsOverAtMidnightWhereverThatIs) {
    struct Case {
        const char *what, *zone;
        DateTime marked; // in UTC
        double hours, turned;
        bool isOver;
        const char* fliesTo = nullptr;
    };
    // The day ends at local midnight. In Berlin, 23:30 UTC on 28 March is 00:30 on the 29th, whose
    // end comes at 22:00 UTC, 22.5 hours later. With the clock set back, a whole day must pass
    // instead. After the flight from Tokyo to Los Angeles, 26 hours aren't enough, as it is still
    // 2 March there; midnight comes 33 hours after the mark.
    for (auto& each : std::initializer_list<Case>{
             {"a minute to midnight", "UTC", DateTime::Of(2026, 3, 2, 23, 59), 0.01, 0, false},
             {"a minute later", "UTC", DateTime::Of(2026, 3, 2, 23, 59), 0.02, 0, true},
             {"New Year", "UTC", DateTime::Of(2026, 12, 31, 22), 2.5, 0, true},
             {"29 February", "UTC", DateTime::Of(2028, 2, 28, 12), 12.1, 0, true},
             {"summer begins: a day of 23 hours", "Europe/Berlin", DateTime::Of(2026, 3, 28, 23, 30), 22.6, 0, true},
             {"summer ends: a day of 25 hours", "Europe/Berlin", DateTime::Of(2026, 10, 24, 22, 10), 24.5, 0, false},
             {"and its end", "Europe/Berlin", DateTime::Of(2026, 10, 24, 22, 10), 24.9, 0, true},
             {"the clock set ahead", "UTC", DateTime::Of(2026, 3, 2, 9), 1, 72, false},
             {"set ahead, and the day is over", "UTC", DateTime::Of(2026, 3, 2, 9), 15.1, 72, true},
             {"set back", "UTC", DateTime::Of(2026, 3, 2, 9), 20, -72, false},
             {"set back, and a whole day has passed", "UTC", DateTime::Of(2026, 3, 2, 9), 25.1, -72, true},
             {"a flight to the east", "Europe/Berlin", DateTime::Of(2026, 3, 2, 17), 6.1, 0, true, "Asia/Tokyo"},
             {"a flight to the west", "Asia/Tokyo", DateTime::Of(2026, 3, 2, 1), 12, 0, false, "Europe/Berlin"},
             {"a longer one", "Asia/Tokyo", DateTime::Of(2026, 3, 1, 23), 26, 0, false, "America/Los_Angeles"},
             {"and its end", "Asia/Tokyo", DateTime::Of(2026, 3, 1, 23), 33.1, 0, true, "America/Los_Angeles"},
             {"a month away", "UTC", DateTime::Of(2026, 3, 2, 9), 720, 0, true}}) {
        InZone::Set(each.zone);
        now = each.marked;
        now.kind = DateTime::Kind::Utc;
        clockAhead = {};
        // The mark is made with the right clock in the first zone; time, clock and zone change
        // after it.
        const DayMark mark = DayMark::Now();
        Pass(each.hours * 3600);
        clockAhead = TimeSpan::FromHours(each.turned);
        if (each.fliesTo) InZone::Set(each.fliesTo);
        EXPECT_EQ(Reread(mark).IsOver(), each.isOver) << each.what;
    }
    EXPECT_TRUE(DayMark().IsOver());
}

TEST_F(TimersTest, NoTimeCountsUntilTheTrueOneIsKnown) {
    CountdownTimer timer(600);
    // The next run can only start from a time that was written down, so both calls come before
    // Restart().
    TimeManager::Instance().Save();
    LocalPreferences::Instance().Commit();
    Restart();
    Pass(300);
    clockAhead = TimeSpan::FromDays(-1);
    std::function<void()> answer;
    // Keeps the callback instead of answering, so that the state before the answer can be looked
    // at.
    TimeManager::askForTime.SetForThisRun([&](auto done) { answer = done; });
    auto& clock = TimeManager::Instance();
    EXPECT_EQ(timer.GetLeft().TotalSeconds(), 600);
    // Until the answer comes, the clock stands where the last run ended, neither 300 seconds later
    // nor a day back.
    EXPECT_EQ(clock.GetUtcNow(), now - TimeSpan::FromSeconds(300));
    ASSERT_TRUE(answer);
    clock.SetServerTime(now);
    // The time is set before the answer is reported; then the 300 seconds count at once.
    answer();
    EXPECT_EQ(timer.GetLeft().TotalSeconds(), 300);
    EXPECT_EQ(clock.GetUtcNow(), now);
}

// A save must mean the same moments after a journey, and after the clocks were changed.
TEST_F(TimersTest, MomentsStayTheSameEverywhere) {
    // The hour from 01:00 to 02:00 UTC follows the end of summer time in Berlin, which repeats it on the wall.
    for (DateTime moment :
         {DateTime::Of(2026, 10, 25, 0, 30), DateTime::Of(2026, 10, 25, 1, 30), DateTime::Of(2026, 7, 1)}) {
        now = moment;
        now.kind = DateTime::Kind::Utc;
        for (auto each : {"Europe/Berlin", "America/St_Johns", "Asia/Kolkata", "UTC"}) {
            InZone::Set(each);
            // Written in one zone and read in another while `now` stands still, so a start misread
            // by an hour would show as 3600 seconds too few. St John's and Kolkata have offsets
            // that aren't whole hours.
            std::string saved = ToText(CountdownTimer(7200.));
            InZone::Set("Asia/Seoul");
            EXPECT_EQ(FromText<CountdownTimer>(saved).GetLeft().TotalSeconds(), 7200) << saved;
        }
    }
    InZone::Set("Europe/Berlin");
    now = DateTime::Of(2026, 10, 25, 0, 30, 0, DateTime::Kind::Utc);
    // The wall shows 02:30 twice that night; the offset +02:00 marks this as the first one, and
    // the second would have +01:00.
    EXPECT_EQ(ToText(ChargeTimer(Instant::Now(), 5)), R"({"startTime":"2026-10-25T02:30:00+02:00","chargeSecond":5})");
    CountdownTimer running(7200.);
    Pass(5400);
    // Real time counts: the wall moved from 02:30 to 03:00 only, but 90 minutes have passed.
    EXPECT_EQ(running.GetLeft().TotalSeconds(), 1800);
}

} // namespace

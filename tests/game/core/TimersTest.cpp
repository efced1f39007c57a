#include "game/core/Timers.h"

#include "tests/game/core/GameTest.h"

#include <ctime>

namespace {

class TimersTest : public GameTest {
protected:
    ~TimersTest() override { SetZone("UTC"); }
    static void SetZone(const char* zone) {
        setenv("TZ", zone, 1);
        tzset();
    }
    void Pass(double seconds) { now += TimeSpan::FromSeconds(seconds); }
    template <class T>
    static T Reread(const T& record) {
        return FromText<T>(ToText(record));
    }
};

TEST_F(TimersTest, TheServerSetsTheClockRightWhenItIsFarOff) {
    auto& clock = TimeManager::Instance();
    struct Case {
        double serverAhead, offset;
    };
    for (Case each : {Case{59, 0}, {60, 0}, {61, 61}, {-61, -61}, {-60, 0}}) {
        clock.SetServerTime(now + TimeSpan::FromSeconds(each.serverAhead));
        EXPECT_EQ((clock.GetUtcNow() - now).TotalSeconds(), each.offset) << each.serverAhead;
    }
    SetZone("Asia/Seoul");
    clock.SetServerTime(*DateTime::Parse("2026-03-02T10:00:00")); // in UTC without saying so
    EXPECT_EQ(clock.GetUtcNow(), now + TimeSpan{TimeSpan::hour});
    DateTime then = clock.GetUtcNow();
    clock.SetFrozen(true);
    Pass(30);
    clock.SetFrozen(true);
    EXPECT_EQ(clock.GetUtcNow(), then);
    EXPECT_EQ(clock.GetNow(), then.ToLocal());
    EXPECT_EQ(clock.GetFrozenTicks(), 30 * TimeSpan::second);
    clock.SetFrozen(false);
    EXPECT_EQ(clock.GetUtcNow(), then + TimeSpan::FromSeconds(30));
}

TEST_F(TimersTest, ChargesComeWithTheTime) {
    ChargeTimer timer(now, 120);
    Pass(330);
    auto [count, left] = timer.Tick(now);
    EXPECT_EQ(count, 2);
    EXPECT_EQ(left, 30);
    Pass(29.5);
    EXPECT_EQ(timer.Tick(now).secondsLeft, 1);
    Pass(0.5);
    EXPECT_EQ(timer.Tick(now).count, 1);
    EXPECT_EQ(timer.Tick(now).secondsLeft, 0) << "exactly on the boundary";
    Pass(-1000);
    EXPECT_EQ(timer.Tick(now).count, 0);
    EXPECT_EQ(timer.GetLeftSeconds(now), 0);
    EXPECT_EQ(ChargeTimer().Tick(now).count, 0);

    PausableChargeTimer pausable(now, 60);
    Pass(30);
    pausable.Pause();
    pausable = Reread(pausable);
    Pass(3600);
    EXPECT_EQ(pausable.Tick(now).count, 0);
    pausable.Resume();
    EXPECT_EQ(pausable.Tick(now).secondsLeft, 30);
}

TEST_F(TimersTest, CountdownsCanBePausedShortenedAndFinished) {
    CountdownTimer timer(600.);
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
    timer.Pause();
    EXPECT_FALSE(timer.IsPaused());

    CountdownTimer stopped(600.);
    stopped.Pause();
    stopped.Finish();
    EXPECT_TRUE(stopped.IsFinished());
    EXPECT_TRUE(CountdownTimer(now, now - TimeSpan{1}).IsFinished());
}

TEST_F(TimersTest, DailyValuesHoldUntilMidnight) {
    DailyValue<int> value;
    EXPECT_EQ(value.Get(), 0);
    now = DateTime::Of(2026, 3, 2, 23, 59, 58, DateTime::Kind::Utc);
    value.Set(3);
    Pass(1);
    EXPECT_EQ(Reread(value).Get(), 3);
    Pass(1);
    EXPECT_EQ(Reread(value).Get(), 0);
}

// A save must mean the same moments after a journey, and after the clocks were changed.
TEST_F(TimersTest, MomentsStayTheSameEverywhere) {
    // The hour from 01:00 to 02:00 UTC follows the end of summer time in Berlin, which repeats it on the wall.
    for (DateTime moment :
         {DateTime::Of(2026, 10, 25, 0, 30), DateTime::Of(2026, 10, 25, 1, 30), DateTime::Of(2026, 7, 1)}) {
        now = moment;
        now.kind = DateTime::Kind::Utc;
        for (auto zone : {"Europe/Berlin", "America/St_Johns", "Asia/Kolkata", "UTC"}) {
            SetZone(zone);
            std::string saved = ToText(CountdownTimer(7200.));
            SetZone("Asia/Seoul");
            EXPECT_EQ(FromText<CountdownTimer>(saved).GetLeft().TotalSeconds(), 7200) << saved;
        }
    }
    SetZone("Europe/Berlin");
    now = DateTime::Of(2026, 10, 25, 0, 30, 0, DateTime::Kind::Utc);
    EXPECT_EQ(ToText(ChargeTimer(now, 5)), R"({"startTime":"2026-10-25T02:30:00+02:00","chargeSecond":5})");
    CountdownTimer running(7200.);
    Pass(5400);
    EXPECT_EQ(running.GetLeft().TotalSeconds(), 1800);
}

} // namespace

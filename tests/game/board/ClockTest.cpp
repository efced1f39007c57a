/*
 * Sets several waits going on one board, then lets time pass in play, in the background or while
 * closed, or shifts the device's clock, and compares what is left. Begin() builds the board,
 * LiveOn() does one thing to the phone and Look() runs frames and reads every wait. The tests
 * measure by `now`, which is the true time, while `clockAhead` only changes what the device
 * claims. So a wait may shrink with `now`, but a clock that is set must not move it.
 */
#include "engine/ui/Button.h"
#include "game/blocks/BlockActions.h"
#include "game/core/TimeManager.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "tests/game/board/BoardTest.h"

namespace {

// Everything that takes its time, under way at once.
class ClockTest : public BoardTest {
protected:
    struct Waits {
        std::map<std::string, double> secondsLeft; // 0 where it is over
        int energy = 0;
    };
    // The index is also the column on the board, and Begin() uses 1, 2 and 3 to give single blocks
    // their state, so the order matters.
    static constexpr std::array<const char*, 4> blocks{"OWL_01", "MARKET_BOX_02", "BASKET_03", "FOUNTAIN_01"};

    void Begin() {
        SavedBoard board;
        for (int x = 0; x < int(blocks.size()); ++x) board.blocks.push_back({{blocks[size_t(x)], true, 0, {}}, {x, 0}});
        board.blocks[2].Components.Data["CreateBlockComponent"] = "60"; // used up
        board.blocks[3].Components.Data["ConditionLockBlockComponent"] =
            R"({"firstConditionBlockCount": 9, "secondConditionBlockCount": 9})";
        Start(board.Write());
        // The button is looked up by name among what is active, so the box has to be selected and
        // two frames have to run before the click.
        Grid().Select(Map().TryGetBlock({1, 0}));
        Steps(2);
        world->root.FindActive("Open Button")->Get<Button>()->click();
        // The first test counts from these 10 when it works out the energy it expects.
        GoodsManager::Instance().SetGoods(UserGoodsKind::Energy, 10);
        EnergyManager::Instance()->AddInfinityTime(2000);
        EnergyManager::Instance()->FlushInfinityTime();
        Look();
    }
    // The rules look each second.
    Waits Look() {
        for (int i = 0; i < 3; ++i) world->Frame(1);
        Waits waits;
        // A timer without a value is read as 0, the same as one that is over.
        for (int x = 0; x < int(blocks.size()); ++x)
            waits.secondsLeft[blocks[size_t(x)]] =
                Map().TryGetBlock({x, 0})->object->Get<IWaitTimer>()->GetWaitSeconds().value_or(0);
        waits.secondsLeft["infinite energy"] = std::max(0, EnergyManager::Instance()->GetInfinityLeftTime());
        waits.energy = Goods(UserGoodsKind::Energy);
        return waits;
    }
    void Pass(double seconds) { now += TimeSpan::FromSeconds(seconds); }

    // One thing of those that happen to a phone, and what it was. Some of them take time.
    std::string LiveOn(Random& random, bool deviceRests) {
        const double seconds = random.Range(0, 1200);
        switch (random.Range(0, 5)) {
            case 0:
                Pass(seconds);
                return fmt::format("{} s of play", seconds);
            case 1:
                SaveDataManager::Instance().SaveAll();
                TimeManager::Instance().SetFrozen(true);
                Pass(seconds);
                TimeManager::Instance().Continue();
                return fmt::format("{} s in the background", seconds);
            case 2:
                // StartAgain() builds the game from what was saved, so saving comes first and the
                // time passes while nothing runs.
                SaveDataManager::Instance().SaveAll();
                Pass(seconds);
                if (deviceRests) deviceStart += "1";
                StartAgain();
                return fmt::format("closed for {} s", seconds);
            default:
                // This replaces the offset of an earlier step and leaves `now` alone, so no wait
                // may change by it.
                clockAhead = TimeSpan::FromHours(random.Range(-80, 80));
                return fmt::format("clock set to {} h", clockAhead.TotalHours());
        }
    }
};

TEST_F(ClockTest, WhateverThePlayerDoesToTheClockEverythingTakesItsTime) {
    for (int seed = 0; seed < 3; ++seed) {
        Random random(seed);
        clockAhead = {};
        Begin();
        const Waits whole = Look();
        const DateTime start = now;
        for (auto& [name, left] : whole.secondsLeft) ASSERT_GT(left, 0) << name;
        std::string story;
        for (int step = 0; step < 25; ++step) {
            story += "\n" + LiveOn(random, false);
            const double passed = (now - start).TotalSeconds();
            const Waits waits = Look();
            // An infinite energy of 2000 s should show about 1700 after 300 s, and 0 from 2000 s
            // on; two seconds of tolerance cover the frames.
            for (auto& [name, left] : whole.secondsLeft)
                ASSERT_NEAR(waits.secondsLeft.at(name), std::max(0., left - passed), 2) << name << story;
            // One energy comes every 120 s: after 300 s it is 10 + 2 = 12, and from 10800 s on it
            // stays at 100.
            ASSERT_EQ(waits.energy, std::min(100, 10 + int(passed / 120))) << story;
        }
        // `events` was made from the old world and has to go before it; without the folder the
        // next seed starts afresh.
        events.reset();
        Restart();
        std::filesystem::remove_all(folder);
    }
}

// How long it was off only its clock knows, which may tell lies.
TEST_F(ClockTest, ADeviceThatWasOffMakesNobodyWaitLongerAndOpensNothingAgain) {
    Random random(7);
    Begin();
    Waits before = Look();
    std::string story;
    for (int step = 0; step < 40; ++step) {
        story += "\n" + LiveOn(random, true);
        const Waits waits = Look();
        // Compared with the look before, not with the start: a wait may stand still or jump ahead,
        // but no step may lengthen it.
        for (auto& [name, left] : waits.secondsLeft) ASSERT_LE(left, before.secondsLeft.at(name)) << name << story;
        ASSERT_GE(waits.energy, before.energy) << story;
        before = waits;
    }
}

// A player who turns the clock forth and back, and his phone off and on, again and again.
TEST_F(ClockTest, TheSameTrickWorksOnlyOnce) {
    Begin();
    GoodsManager::Instance().SetGoods(UserGoodsKind::Energy, 0);
    for (int times = 0; times < 5; ++times) {
        for (double hours : {72, -72}) {
            clockAhead = TimeSpan::FromHours(hours);
            SaveDataManager::Instance().SaveAll();
            deviceStart += "1";
            StartAgain();
        }
        // `now` hasn't moved, so all energy here comes from the clock. The first round of 72 hours
        // forth and back fills it to 100; later rounds over the same hours give nothing.
        EXPECT_EQ(Look().energy, times == 0 ? 100 : 0) << times;
        GoodsManager::Instance().SetGoods(UserGoodsKind::Energy, 0);
    }
}

} // namespace

/*
 * Checks the player's goods and the charging of energy, through saves, restarts, damaged saves and
 * clocks that are turned. The first tests cover single rules: limits, the order of messages,
 * loading, the pass and infinite energy. The last one plays random steps on the game and on a
 * simple Model side by side and compares both after each step. Time moves through Pass() while the
 * game runs, and through `now` alone while it is closed.
 */
#include "engine/base/Random.h"
#include "tests/game/economy/EconomyTest.h"

// Stands here and not in the header, which other tests include too, so that the scene is
// registered once.
REGISTER(EconomyScene)

namespace {

using testing::ElementsAre;
using enum UserGoodsKind;

TEST_F(EconomyTest, GoodsAreEarnedAndPaid) {
    std::vector<std::string> heard;
    auto& goods = Goods();
    for (auto kind : {Memo, None}) {
        goods.AddChangeListener(kind, nullptr,
                                [&](int before, int now) { heard.push_back(fmt::format("{} to {}", before, now)); });
        goods.AddGainListener(kind, nullptr, [&](int amount) { heard.push_back(fmt::format("gain {}", amount)); });
        goods.AddNotEnoughListener(kind, nullptr, [&] { heard.push_back("not enough"); });
    }
    // Compares result, count and messages, and empties the list, so that each step sees its own
    // messages alone.
    auto expect = [&](bool result, bool expected, int count, std::vector<std::string> told) {
        EXPECT_EQ(result, expected);
        EXPECT_EQ(Count(Memo), count);
        EXPECT_EQ(std::exchange(heard, {}), told);
    };
    EXPECT_FALSE(goods.HasGoods(Memo));
    // Adding 0 is told as a gain but not as a change, and from then on the player counts as having
    // the kind.
    expect(goods.AddGoods(Memo, 0), true, 0, {"gain 0"});
    EXPECT_TRUE(goods.HasGoods(Memo));
    expect(goods.AddGoods(Memo, 20), true, 20, {"0 to 20", "gain 20"});
    // A negative amount can't be used to pay: it is refused and the count stays at 20.
    expect(goods.AddGoods(Memo, -30), false, 20, {"not enough"});
    expect(goods.UseGoods(Memo, 21), false, 20, {"not enough"});
    expect(goods.UseGoods(Memo, 20), true, 0, {"20 to 0"});
    expect(goods.AddGoods(Memo, INT32_MAX), true, INT32_MAX, {"0 to 2147483647", "gain 2147483647"});
    // The count stops at the largest int instead of overflowing. Nothing changes, so just the gain
    // is told.
    expect(goods.AddGoods(Memo, 5), true, INT32_MAX, {"gain 5"});
    expect(goods.UseGoods(None, 1), false, INT32_MAX, {"not enough"});
    goods.SetGoods(None, 5);
    EXPECT_EQ(Count(None), 0);
}

TEST_F(EconomyTest, AllHearOfChangesInTheirOrder) {
    std::string heard;
    Goods().AddChangeListener(Memo, nullptr, [&](int, int now) {
        // Spends from within a message. The second listener must still hear "0 to 50" first; told
        // at once, the nested change would reach it before the one that caused it.
        if (now == 50) Goods().UseGoods(Memo, 50);
    });
    Goods().AddChangeListener(Memo, nullptr,
                              [&](int before, int now) { heard += fmt::format("{} to {}, ", before, now); });
    Goods().AddGoods(Memo, 50);
    EXPECT_EQ(heard, "0 to 50, 50 to 0, ");
}

TEST_F(EconomyTest, ANewPlayerStartsWithAHundredOfEach) {
    EXPECT_THAT((std::vector{Count(Energy), Count(Coin), Count(Jewel), Count(Exp)}), ElementsAre(100, 100, 100, 0));
    Goods().UseGoods(Coin, 100);
    SaveAndStart();
    EXPECT_EQ(Count(Coin), 0);
    // A count of 0 has to be saved as well. Left out, it would look like a new player's, who gets
    // 100.
    EXPECT_EQ(SaveDataManager::Instance().GetString("Main_Goods"), R"({"Coin":0,"Energy":100,"Jewel":100})");
    SaveDataManager::Instance().DeleteAll();
    EXPECT_EQ(Count(Coin), 100) << "the next player doesn't wait for the next scene";
}

TEST_F(EconomyTest, GoodsOfALaterVersionStaySaved) {
    // "Tickets" is a kind this game doesn't know. Loading must not stumble over it, and saving
    // must write it back.
    SaveDataManager::Instance().SetString("Main_Goods", R"({"Coin":500,"Tickets":3})");
    StartScene();
    EXPECT_EQ(Count(Coin), 500);
    SaveAndStart();
    EXPECT_THAT(*SaveDataManager::Instance().GetString("Main_Goods"), testing::HasSubstr(R"("Tickets":3)"));
}

TEST_F(EconomyTest, ADamagedSaveLeavesNobodyInDebt) {
    SaveDataManager::Instance().SetString("Main_Goods", R"({"Energy":-5000})");
    StartScene();
    // The negative count is taken as 0, so one added point gives 1 and not -4999.
    EXPECT_TRUE(Goods().AddGoods(Energy, 1));
    EXPECT_EQ(Count(Energy), 1);
}

TEST_F(EconomyTest, LoadingTellsOfWhatChanges) {
    Goods().SetGoods(Memo, 50);
    std::vector<int> heard;
    Goods().AddChangeListener(Memo, nullptr, [&](int before, int now) { heard = {before, now, Count(Memo)}; });
    Goods().Load();
    // The save has no Memo, so loading takes the 50 away. The listener hears 50 to 0 while Count()
    // still gives 50: the message comes before the loaded goods are in place.
    EXPECT_THAT(heard, ElementsAre(50, 0, 50));
    EXPECT_FALSE(Goods().HasGoods(Memo));
}

TEST_F(EconomyTest, SavingWhileLoadingLosesNothing) {
    Charger().AddInfinityTime(60);
    SaveDataManager::Instance().SaveAll();
    Restart();
    // Added after the restart and before the scene, so it hears the loading itself and saves in
    // the midst of it. The next start reads that save, which must hold neither half the goods nor
    // lose the infinite energy.
    Goods().AddChangeListener(Coin, nullptr, [](int, int) { SaveDataManager::Instance().SaveAll(); });
    StartScene();
    KillAndStart();
    EXPECT_EQ(Count(Coin), 100);
    EXPECT_TRUE(Charger().IsInfinityState());
}

TEST_F(EconomyTest, EnergyChargesUpToTheMaximum) {
    std::vector<std::string> heard;
    auto listen = [&] {
        Charger().chargeStartEvent.Add([&] { heard.push_back("start"); });
        Charger().chargeStopEvent.Add([&] { heard.push_back("stop"); });
    };
    listen();
    Goods().UseGoods(Energy, 5);
    // Five points are missing at 120 seconds each.
    EXPECT_EQ(Charger().GetFullChargeLeftSeconds(), 5 * 120);
    Pass(90);
    Goods().UseGoods(Energy, 1); // doesn't begin the two minutes again
    // Six points are missing now, less the 90 seconds already waited: 720 - 90 = 630.
    EXPECT_EQ(Charger().GetFullChargeLeftSeconds(), 5 * 120 + 30);
    Pass(30);
    EXPECT_EQ(Count(Energy), 95);
    // The second payment fell into a charge already running, so there is no second start.
    EXPECT_THAT(heard, ElementsAre("start"));

    // A closed game charges too, but not beyond the maximum, and time spent full doesn't count.
    SaveDataManager::Instance().SaveAll();
    Restart();
    // Enough for 83 points, of which five are needed. The rest must not be kept, which the 119
    // seconds without a point show below.
    now += TimeSpan::FromSeconds(10000);
    StartScene();
    EXPECT_EQ(Count(Energy), 100);
    EXPECT_FALSE(Charger().IsCharging());
    Goods().UseGoods(Energy, 1);
    Pass(119);
    EXPECT_EQ(Count(Energy), 99);

    // Whatever was bought stays beyond it.
    heard.clear();
    // The restart made a new manager, which doesn't have the earlier listeners.
    listen();
    // 99 + 61 = 160 lies beyond the maximum, so charging stops and the next 1000 seconds add
    // nothing.
    Goods().AddGoods(Energy, 61);
    EXPECT_THAT(heard, ElementsAre("stop"));
    Pass(1000);
    EXPECT_EQ(Count(Energy), 160);
}

TEST_F(EconomyTest, ThePassRaisesTheMaximum) {
    DateTime end = now + TimeSpan::FromDays(1);
    // Works out the rest anew at each call, so setting `end` to `now` later ends the pass.
    EnergyManager::passLeft.SetForThisRun([&] { return end - now; });
    Pass(0);
    Pass(50 * 120);
    // Fifty points at 120 seconds each. When the pass ends, they stay, but no more are added.
    EXPECT_EQ(Count(Energy), 150);
    end = now;
    Pass(500);
    EXPECT_EQ(Count(Energy), 150);
    EXPECT_FALSE(Charger().IsCharging());
}

TEST_F(EconomyTest, ThePassFillsItsPotUntilItsEndAlsoWhileTheGameIsClosed) {
    struct Case {
        int energy, pointsUntilEnd, inTheMorning;
    };
    DateTime end;
    auto hold = [&] { EnergyManager::passLeft.SetForThisRun([&] { return end - now; }); };
    hold();
    // Fourteen hours are enough for 420 points. With 300 to go on the pass, 100 grows to 200 and
    // stops; with 30 it reaches 130. From 50 with 10 to go, the pass leads to 60 and the usual
    // charging goes on to 100.
    for (Case each : {Case{100, 300, 200}, {100, 30, 130}, {50, 10, 100}, {90, 30, 120}, {180, 0, 180}}) {
        // The extra minute is half a point, which keeps the end of the pass away from the moment a
        // point is due.
        end = now + TimeSpan::FromSeconds(each.pointsUntilEnd * 120 + 60);
        Goods().SetGoods(Energy, each.energy);
        Pass(0);
        SaveDataManager::Instance().SaveAll();
        Restart();
        // Set again before the scene starts, so that the pass is known when the closed hours are
        // counted.
        hold();
        now += TimeSpan::FromHours(14);
        StartScene();
        Pass(0);
        EXPECT_EQ(Count(Energy), each.inTheMorning) << each.energy << " and " << each.pointsUntilEnd << " points to go";
    }
}

TEST_F(EconomyTest, InfiniteEnergyWaitsUntilItArrives) {
    auto& energy = Charger();
    energy.AddInfinityTime(600);
    energy.AddInfinityTime(600);
    EXPECT_FALSE(energy.IsInfinityState());
    // Both waiting amounts begin together as one stretch of 1200 seconds.
    energy.FlushInfinityTime();
    EXPECT_EQ(energy.GetInfinityLeftTime(), 1200);
    Pass(300);
    energy.AddInfinityTime(60);
    energy.FlushInfinityTime();
    // A later amount lengthens the running one: 1200 - 300 + 60 = 960.
    EXPECT_EQ(energy.GetInfinityLeftTime(), 960);
    Pass(960);
    EXPECT_FALSE(energy.IsInfinityState());

    // What waited when the game ended begins with the next start, as a fresh window.
    energy.AddInfinityTime(600);
    SaveDataManager::Instance().SaveAll();
    Restart();
    now += TimeSpan::FromHours(5);
    StartScene();
    EXPECT_EQ(Charger().GetInfinityLeftTime(), 600);
    // Setting the clock back doesn't lengthen it.
    Pass(100);
    clockAhead = TimeSpan::FromDays(-1);
    Pass(0);
    // 600 - 100 = 500; the day the clock was set back doesn't count.
    EXPECT_EQ(Charger().GetInfinityLeftTime(), 500);
}

// The player's goods as the rules have them, in the simplest form.
struct Model {
    int coins = 100, energy = 100;
    std::optional<DateTime> chargeStart;

    void Charge(DateTime now) {
        // Gives one point for each full 120 seconds and moves the start on by as much, which keeps
        // the remainder. Spend(0) after each point ends the charging once 100 is reached.
        for (; chargeStart && now - *chargeStart >= TimeSpan::FromSeconds(120); Spend(0, now)) {
            *chargeStart += TimeSpan::FromSeconds(120);
            ++energy;
        }
    }
    // A negative amount buys energy. A charge already running keeps its start, so spending more
    // doesn't begin the two minutes again.
    void Spend(int amount, DateTime now) {
        energy -= amount;
        if (energy >= 100)
            chargeStart.reset();
        else if (!chargeStart)
            chargeStart = now;
    }
};

TEST_F(EconomyTest, NoOrderOfEventsMakesOrLosesGoods) {
    for (int seed = 0; seed < 4; seed++) {
        Random random(seed);
        SaveDataManager::Instance().DeleteAll();
        Goods().SetGoods(Coin, 100);
        Goods().SetGoods(Energy, 100);
        // `saved` is the model as of the last save, to which a killed game must return.
        Model model, saved;
        auto save = [&] {
            SaveDataManager::Instance().SaveAll();
            saved = model;
        };
        save();
        std::string story;
        for (int step = 0; step < 150; step++) {
            int what = random.Range(0, 10), amount = random.Range(0, 60);
            story += fmt::format(" {}:{}", what, amount);
            switch (what) {
                case 0: // earn
                    Goods().AddGoods(Coin, amount);
                    model.coins += amount;
                    break;
                case 1: // buy energy
                    if (Goods().UseGoods(Coin, amount)) Goods().AddGoods(Energy, amount);
                    if (model.coins >= amount) model.coins -= amount, model.Spend(-amount, now);
                    break;
                case 2:
                case 3: // play
                    if (Goods().UseGoods(Energy, amount)) Goods().AddGoods(Coin, 1);
                    if (model.energy >= amount) model.coins++, model.Spend(amount, now);
                    break;
                case 4: // wait
                    Pass(amount * 20);
                    break;
                case 5: // leave the game in the background
                    save();
                    TimeManager::Instance().SetFrozen(true);
                    Pass(amount * 100);
                    TimeManager::Instance().SetFrozen(false);
                    break;
                case 6: // quit, and come back later
                    save();
                    [[fallthrough]];
                case 7: // the same without a word of warning
                    // The start of the charge comes back as a moment, so the time since then,
                    // closed hours included, is counted by Charge() below.
                    model = saved;
                    Restart();
                    now += TimeSpan::FromSeconds(amount * 10);
                    StartScene();
                    break;
                case 8: // change the scene
                    save();
                    StartScene();
                    break;
                case 9: // turn the clock, either way
                    // The model is left alone: turning the device's clock must neither give nor
                    // take anything.
                    clockAhead = TimeSpan::FromHours(amount - 30);
                    break;
            }
            // Lets the game count the time that has passed before the model does the same and both
            // are compared.
            Pass(0);
            model.Charge(now);
            // The seed and the list of steps with their amounts are enough to follow a failure
            // from the start.
            ASSERT_EQ(Count(Coin), model.coins) << "seed " << seed << story;
            ASSERT_EQ(Count(Energy), model.energy) << "seed " << seed << story;
        }
    }
}

} // namespace

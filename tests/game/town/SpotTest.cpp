/*
 * Refreshing fills three of the five places through one shared manager, and a place whose reward
 * was taken stays empty for three hours, also after a restart. The goods are loaded before the
 * spots, and both before the first refresh.
 */
#include "game/core/SaveDataManager.h"
#include "game/economy/GoodsManager.h"
#include "game/town/SpotRewardInfoManager.h"
#include "tests/game/core/GameTest.h"

namespace {

class SpotTest : public GameTest {
protected:
    static SpotRewardInfoManager& Spots() { return SpotRewardInfoManager::Instance(); }
    std::vector<std::string> Filled() const {
        std::vector<std::string> filled;
        for (auto& place : places)
            if (Spots().Find(place)) filled.push_back(place);
        return filled;
    }

    std::vector<std::string> places{"A", "B", "C", "D", "E"};
};

TEST_F(SpotTest, ThreeLieAboutAndEveryFifthIsForAFilm) {
    GoodsManager::Instance().Load();
    Spots().Load();
    std::vector<bool> special;
    for (int round = 0; round < 8; ++round) {
        Spots().Refresh(places);
        ASSERT_EQ(Filled().size(), 3u);
        const std::string place = Filled().front();
        special.push_back(Spots().Find(place)->isSpecial);
        Spots().Receive(place);
        EXPECT_FALSE(Spots().Find(place));
        Spots().Refresh(places); // a taken one still counts, for three hours
        EXPECT_EQ(Filled().size(), 2u);
        // One second over the three hours, so that the next round's refresh can fill the place
        // again and finds three.
        now += TimeSpan::FromSeconds(3 * 60 * 60 + 1);
    }
    // One in five over eight rounds comes to 1.6, so one and two are both right.
    EXPECT_GE(std::ranges::count(special, true), 1);
    EXPECT_LE(std::ranges::count(special, true), 2);

    Spots().Refresh({"A"}); // the others can't be reached any more
    // Filled still looks in all five places, so a reward left lying in B to E would be counted
    // here.
    EXPECT_EQ(Filled().size(), 1u);
}

TEST_F(SpotTest, WhatWasTakenStaysTakenAfterARestart) {
    GoodsManager::Instance().Load();
    Spots().Load();
    Spots().Refresh(places);
    const std::string place = Filled().front();
    SaveDataManager::Instance().SaveTogether([&] { Spots().Receive(place); });
    Spots().Save();
    SaveDataManager::Instance().Flush();
    Restart();
    Spots().Load();
    Spots().Refresh(places);
    EXPECT_FALSE(Spots().Find(place));
}

} // namespace

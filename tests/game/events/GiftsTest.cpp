/*
 * Checks which gifts wait for a player after some days or quests, and that each is handed out as
 * often as it should be. The fixture keeps the clock and the last cleared quest, Away saves and
 * comes back later, and Unpack receives whatever is due until nothing is left.
 */
#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/economy/GoodsManager.h"
#include "game/events/gifts/SurvivalRewardManager.h"
#include "tests/game/core/GameTest.h"

namespace {

class GiftsTest : public GameTest {
protected:
    GiftsTest() {
        // The rule reads lastQuest at each call, so a test moves the story on by assigning to it.
        Features::isQuestCleared.SetForThisRun([this](auto& quest) { return quest <= lastQuest; });
        SystemUserSetting::Instance().SetCreateAccountTime(now);
        Visit();
    }
    static SurvivalRewardManager& Gifts() { return SurvivalRewardManager::Instance(); }
    static void Visit() {
        GoodsManager::Instance().Load();
        Gifts().Load();
    }
    void Away(double days) {
        Gifts().Save();
        now += TimeSpan::FromDays(days);
        Visit();
    }
    // All that wait, in their order.
    std::vector<std::string> Unpack() {
        std::vector<std::string> ids;
        while (auto due = Gifts().Due(now)) {
            ids.push_back(due->id);
            EXPECT_TRUE(Gifts().Receive(*due));
            // A gift that repeats isn't tried a second time here.
            EXPECT_TRUE(due->repeat || !Gifts().Receive(*due)) << "once";
        }
        return ids;
    }

    std::string lastQuest = "Q_003_01";
};

TEST_F(GiftsTest, EachReasonCountsOnce) {
    using testing::ElementsAre, testing::IsEmpty;
    EXPECT_THAT(Unpack(), IsEmpty());
    lastQuest = "Q_010_10";
    // No day has passed since the account was made, so it is the quest that releases both.
    EXPECT_THAT(Unpack(), ElementsAre("DAYS_5", "DAYS_10"));
    Away(14.5);
    EXPECT_THAT(Unpack(), IsEmpty());
    clockAhead = TimeSpan::FromDays(40); // only turned
    Away(0);
    EXPECT_THAT(Unpack(), IsEmpty());
    clockAhead = {};
    Away(16);
    // An absence of 14.5 days brought nothing, one of 16 does, and a short visit afterwards
    // neither takes that gift away nor doubles it.
    Away(1); // he hasn't unpacked it yet
    EXPECT_THAT(Unpack(), ElementsAre("BACK"));
    Away(2);
    EXPECT_THAT(Unpack(), IsEmpty());
    // BACK comes a second time, as it repeats.
    Away(400);
    EXPECT_THAT(Unpack(), ElementsAre("BACK", "YEAR_1"));
}

TEST_F(GiftsTest, WhatAnEarlierVersionGaveDoesNotComeAgain) {
    SaveDataManager::Instance().SetString("SurvivalReward", R"({"receivedID": ["DAYS_5", "GONE"]})");
    lastQuest = "Q_010_10";
    Visit();
    EXPECT_THAT(Unpack(), testing::ElementsAre("DAYS_10"));
}

} // namespace

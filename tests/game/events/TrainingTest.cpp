/*
 * Plays the training event from its first Monday and checks what is paid, what is marked and what
 * becomes of a reward that was left. BringAll() hands over the open list, ReceiveReward() then
 * takes its present, and StartAgain() in between shows what a restart keeps. The tests work on the
 * game's shared singletons, so each step builds on the state the last one left.
 */
#include "game/board/BlockCountHelper.h"
#include "game/core/LocalPreferences.h"
#include "game/core/TextHelper.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/UIWantedThing.h"
#include "game/events/apprentice/ApprenticeOnLine.h"
#include "game/events/apprentice/TrainingEventManager.h"
#include "game/server/AppConfig.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"
#include "tests/game/board/BoardTest.h"

namespace {

// The first Monday that has an apprentice.
class TrainingTest : public BoardTest {
protected:
    // 4 January 2027 is a Monday. The config is stored before Begin(), so the event is already
    // switched on when the story is entered.
    TrainingTest() {
        LocalPreferences::Instance().SetString("APP_CONFIG_COMMON",
                                               ToText(AppConfigData{.Data = {{"TrainingEvent", R"({"use": true})"}}}));
        now = DateTime::Of(2027, 1, 4, 9);
        Begin("Q_013_05");
    }
    static TrainingEventManager& Training() { return TrainingEventManager::Instance(); }
    static int Coins() { return Goods(UserGoodsKind::Coin); }
    // Whatever the open list asks for is there, and is brought.
    void BringAll() {
        for (auto& id : Training().WantedBlocks()) {
            // Made one at a time, so News() is exactly one for each. The second SetMissionBlock()
            // must refuse, or one block would be paid twice.
            Make(id);
            EXPECT_EQ(Training().News(), 1) << id;
            EXPECT_TRUE(Training().SetMissionBlock(id)) << id;
            EXPECT_FALSE(Training().SetMissionBlock(id)) << id;
        }
    }
};

TEST_F(TrainingTest, WhatIsBroughtIsPaidOnceAndTheListOnceMore) {
    ASSERT_TRUE(Training().IsOn());
    EXPECT_FALSE(Training().SetMissionBlock(Training().WantedBlocks().front())) << "it isn't there";
    for (int round = 1; round <= 3; ++round) {
        // A copy, so the coins are compared with this round's rewards whatever the manager does
        // with its own list meanwhile.
        const TrainingRoundData list = *Training().CurrentRoundData();
        ASSERT_EQ(list.round, round);
        EXPECT_FALSE(Training().ReceiveReward());
        const int before = Coins();
        BringAll();
        EXPECT_EQ(Coins() - before, std::accumulate(list.stepCoinReward.begin(), list.stepCoinReward.end(), 0));
        StartAgain();
        EXPECT_EQ(Training().News(), 1) << "its present waits";
        EXPECT_TRUE(Training().ReceiveReward());
    }
    // After the third list a restart must not bring the present back, and there is no further
    // round.
    StartAgain();
    EXPECT_FALSE(Training().ReceiveReward());
    EXPECT_EQ(Training().CurrentRoundData(), nullptr);
}

// As when one thing on the list is merged into another one.
TEST_F(TrainingTest, OnTheWashingLineOneSeesWhichThingsAreThere) {
    const auto wanted = Training().WantedBlocks();
    Make(wanted[0]);
    PassHours(0);
    // The first thing is gone again before the second is made, so a mark that is set once and not
    // taken back would fail here.
    BlockCountHelper::TryConsumeBlocks({{wanted[0], 1}});
    Make(wanted[1]);
    PassHours(0);
    std::vector<bool> marks;
    for (auto thing : UIManager::Instance()->object->GetBelow<UITrainingOnLine>()->object->AllBelow<UIWantedThing>())
        marks.push_back(thing->object->Find("Check")->Active());
    ASSERT_EQ(marks.size(), wanted.size());
    EXPECT_FALSE(marks[0]);
    EXPECT_TRUE(marks[1]);
}

TEST_F(TrainingTest, HeGivesWhatWaitsWhenTheWeekIsOver) {
    for (int round = 1; round <= 3; ++round) {
        BringAll();
        if (round < 3) Training().ReceiveReward();
    }
    Training().Open();
    // Monday 9:00 plus 87 hours, which is 3 days and 15 hours, is Friday 0:00.
    PassHours(87);
    EXPECT_FALSE(Training().IsOn()) << "it's Friday";
    EXPECT_EQ(Training().CurrentRoundData(), nullptr);
    StartAgain();
    EXPECT_FALSE(Training().ReceiveReward());
}

// He has forgotten to take what the last list brings, and is away until somebody else teaches.
TEST_F(TrainingTest, HisLastWordsWaitForWhoeverIsAway) {
    for (int round = 1; round <= 3; ++round) {
        BringAll();
        if (round < 3) Training().ReceiveReward();
    }
    // Read before the two weeks pass, as somebody else teaches by then. TEACHER_X would give
    // apprentice_bye_X.
    const std::string words = "apprentice_bye_" + Training().TrainingEventInfo().teacher.substr(strlen("TEACHER_"));
    SaveDataManager::Instance().SaveAll();
    Unasked::isWanted.SetForThisRun([] { return true; });
    PassDays(14);
    EXPECT_TRUE(Training().IsOn());
    auto goodbye = UIManager::Instance()->FindPopup<UIPopupExploreDirection>();
    ASSERT_TRUE(goodbye);
    EXPECT_TRUE(std::ranges::any_of(goodbye->object->AllBelow<Label>(),
                                    [&](auto label) { return label->text == TextHelper::GetText(words); }));
}

TEST_F(TrainingTest, HisListsGoWhenAnotherPhoneTakesOver) {
    ASSERT_NE(Training().Open(), nullptr);
    Steps(60);
    SaveDataManager::Instance().ReplaceAll({}, 1);
    EXPECT_FALSE(UIManager::Instance()->IsOpenPopup());
    // Nothing is checked after these steps: the game just has to run on with its lists gone.
    Steps(60);
}

TEST_F(TrainingTest, EachNeighbourHasHisTurn) {
    std::set<std::string> teachers;
    for (int week = 0; week < 60; week += 2) {
        if (Training().IsOn()) {
            const std::string teacher = Training().TrainingEventInfo().teacher;
            // Ends at the first teacher who comes again, so twelve names also mean that nobody
            // returns before the others have had their turn. Without a repeat it stops after 30
            // tries.
            if (!teachers.insert(teacher).second) break;
        }
        PassHours(14 * 24);
    }
    EXPECT_EQ(teachers.size(), 12) << "all whom the player knows by now";
}

} // namespace

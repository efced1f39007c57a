/*
 * Plays through the spring flower event on a real board, with a clock that the tests move by hand.
 * The fixture lays out blocks, ClearQuest hands over what the current step wants, and WantedBlocks
 * tells what to bring next. Progress is read back after restarts, midnights and turned clocks. Two
 * tests walk through the story to see that the event's wishes never meet those of the neighbours.
 */
#include "game/events/flowers/AttendanceMissionEventManager.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

namespace {

// The first morning of spring, on a board where all lies that the first two flowers would like.
class FlowersTest : public BoardTest {
protected:
    FlowersTest() {
        // The clock is set before Begin, so the board starts with spring already on.
        now = DateTime::Of(2026, 3, 20, 9, 0, 0, DateTime::Kind::Utc);
        Begin("Q_008_02", {{"FLOWER_01", {0, 0}},
                           {"WATER_02", {1, 0}},
                           {"WATER_02", {2, 0}},
                           {"OXYGEN_02", {3, 0}},
                           {"VEGETABLE_02", {4, 0}},
                           {"FLOWER_03", {5, 0}},
                           {"FLOWER_01", {0, 1}},
                           {"FLOWER_02", {1, 1}},
                           {"WATER_02", {2, 1}},
                           {"WATER_02", {3, 1}}});
    }
    static AttendanceMissionEventManager& Flowers() { return AttendanceMissionEventManager::Instance(); }
};

TEST_F(FlowersTest, AFlowerGrowsWithinADayOrBeginsAgain) {
    ASSERT_TRUE(Flowers().IsShown());
    EXPECT_EQ(Flowers().News(), 1);
    EXPECT_TRUE(Flowers().ClearQuest());
    EXPECT_EQ(At({0, 0}), "") << "it has been planted";
    StartAgain();
    EXPECT_EQ(Flowers().ClearStep(), 1);
    EXPECT_EQ(At({0, 0}), "");
    // One step of the first day was done, but the flower wasn't finished, so the next morning
    // ClearStep is back at 0 while CurrentDay is still 1.
    PassHours(24);
    EXPECT_EQ(Flowers().ClearStep(), 0);
    EXPECT_EQ(Flowers().CurrentDay(), 1);

    const int energy = Goods(UserGoodsKind::Energy);
    // Three steps finish a flower. The restart right after them shows that the reward and the
    // progress were saved together.
    for (int step = 0; step < 3; ++step) EXPECT_TRUE(Flowers().ClearQuest()) << step;
    StartAgain();
    EXPECT_EQ(Goods(UserGoodsKind::Energy), energy + 20) << "saved with the flower";
    EXPECT_TRUE(Flowers().IsClearToday());
    EXPECT_FALSE(Flowers().ClearQuest()) << "one a day";
    EXPECT_THAT(Flowers().WantedBlocks(), testing::IsEmpty());
    EXPECT_FALSE(Flowers().IsShown()) << "there is nothing more to bring";

    Flowers().Open();
    // From nine in the morning 15 hours lead to midnight.
    PassHours(15);
    EXPECT_EQ(Flowers().CurrentDay(), 2) << "after midnight, with the popup open";
    UIManager::Instance()->ClosePopupAll();
    EXPECT_TRUE(Flowers().ClearQuest());
    EXPECT_FALSE(Flowers().ClearQuest()) << "something is missing, so nothing is taken";
    EXPECT_EQ(Flowers().ClearStep(), 1);

    // A year ahead the progress counts for nothing, yet it isn't lost: with the clock put right,
    // the finished day and the single step of the second flower are there again.
    clockAhead = TimeSpan::FromDays(365);
    PassHours(0);
    EXPECT_EQ(Flowers().ClearDay(), 0) << "another spring";
    clockAhead = {};
    PassHours(0);
    EXPECT_EQ(Flowers().ClearDay(), 1);
    EXPECT_EQ(Flowers().ClearStep(), 1);
}

TEST_F(FlowersTest, NoFlowerWouldLikeWhatANeighbourWaitsFor) {
    auto& story = QuestManager::Instance();
    for (auto& quest : story.GetQuestInfos()) {
        // Ids are compared as text, which follows the story because their numbers are padded with
        // zeros.
        if (quest.questID < "Q_008_02") continue;
        story.JumpTo(quest.questID);
        // The event gets its chance to choose anew after the jump, before its wishes are read.
        LiveEvent::LookAtAll();
        const auto wanted = Flowers().WantedBlocks();
        EXPECT_EQ(std::set(wanted.begin(), wanted.end()).size(), 2u) << quest.questID;
        for (auto& id : wanted) EXPECT_FALSE(story.IsWanted(id)) << quest.questID << " " << id;
    }
}

// Neither does the next step, nor the flower that midnight brings under the open window.
TEST_F(FlowersTest, WhoeverStaysAtTheBedLosesNothingThatANeighbourWaitsFor) {
    QuestManager::Instance().JumpTo("Q_011_08"); // a bouquet
    Flowers().Open();
    for (int step = 0; !Flowers().IsAllClear(); ++step) {
        if (Flowers().IsClearToday()) {
            clockAhead = clockAhead + TimeSpan::FromSeconds(10); // put right by the network, which timers don't notice
            // The player's clock is now plus clockAhead, so this makes it show midnight exactly.
            // On the first day it is 10 seconds ahead, and now becomes 23:59:50.
            now = DateTime{(now + clockAhead).Date().AddDays(1).ticks, DateTime::Kind::Utc} - clockAhead;
            PassHours(0);
            PassHours(1);
        }
        Steps(40);
        ASSERT_TRUE(UIManager::Instance()->IsOpenPopup());
        for (auto& id : Flowers().WantedBlocks()) {
            EXPECT_FALSE(QuestManager::Instance().IsWanted(id)) << id << " in step " << step;
            Make(id);
        }
        // A refused step would leave the loop without progress, so the test stops here.
        ASSERT_TRUE(Flowers().ClearQuest());
    }
}

} // namespace

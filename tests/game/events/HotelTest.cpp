/*
 * Plays the weekend event, in which guests on a floor of 19 cells fall asleep once they get the
 * block they ask for. Deliver takes the block, pays for finished lines and reports them, and
 * SetNextRound buys the next floor when all are asleep. The tests cover payment, restarts, double
 * taps and the change of days. The last one lets the simulated player fill whole floors through
 * Wishes and Wish, and can compare the energy he needs with the plan.
 */
#include "game/board/InGameAutoSaver.h"
#include "game/events/hotel/UIPopupWeekendEvent.h"
#include "game/events/hotel/UIPopupWeekendReviews.h"
#include "game/ui/Unasked.h"
#include "tests/game/board/Player.h"

// A Saturday morning on the board of somebody who has come so far in the story.
class HotelTest : public Player {
protected:
    HotelTest() { now = DateTime::Of(2026, 5, 16, 9, 0, 0, DateTime::Kind::Utc); }
    void Open(const std::string& quest = "Q_016_01", const Blocks& blocks = {}) {
        // The generator is set before Begin, so that whatever is drawn at the start already comes
        // from chance.
        Random::Shared() = chance;
        Begin(quest, blocks);
        ASSERT_TRUE(Hotel().IsOn());
    }
    static WeekendEventManager& Hotel() { return WeekendEventManager::Instance(); }
    static const WeekendRoundData& Floor() { return Hotel().GetCurrentRoundData(); }
    // Puts the wanted block on the board first, so a refusal is due to the cell and not to a
    // missing block.
    static WeekendDelivery Give(int cell) {
        Make(Floor().combItemList[cell].requireBlock);
        return Hotel().Deliver(cell);
    }
    static std::vector<bool> Asleep() {
        std::vector<bool> asleep;
        for (auto& cell : Floor().combItemList) asleep.push_back(cell.isComplete);
        return asleep;
    }

    // Who plays has no eyes for the story here.
    std::vector<std::string> Wishes() override { return Hotel().WantedBlocks(); }
    // Serves the first guest whose block is there, at most one a call. False tells that nobody
    // could be served.
    bool Wish() override {
        for (int cell = 0; cell < int(Floor().combItemList.size()); ++cell)
            if (Hotel().HasBlockFor(Floor().combItemList[cell])) return Hotel().Deliver(cell).isTaken;
        return false;
    }
};

TEST_F(HotelTest, RowsThatSleepPayOnceAndInOneStep) {
    Open();
    EXPECT_FALSE(Hotel().Deliver(9).isTaken) << "it isn't there";
    // The cells lie in rows of 3, 4, 5, 4 and 3, numbered from 0 at the top left: 0-2, 3-6, 7-11,
    // 12-15 and 16-18. These eleven leave each line with a gap.
    for (int cell : {7, 8, 10, 11, 0, 4, 14, 18, 2, 5, 13}) EXPECT_THAT(Give(cell).lines, testing::IsEmpty());
    const int coins = Goods(UserGoodsKind::Coin), energy = Goods(UserGoodsKind::Energy);
    EXPECT_THAT(Give(1).lines, testing::SizeIs(1)) << "three in the first row";
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 4);
    Give(16);
    // Cell 9 is the centre, where the middle row and both long diagonals cross, so one delivery
    // finishes all three and the snowflake with them.
    const auto middle = Give(9).lines;
    ASSERT_THAT(middle, testing::SizeIs(4));
    EXPECT_THAT(middle[0].cells, testing::ElementsAre(7, 8, 9, 10, 11));
    EXPECT_THAT(middle[1].cells, testing::ElementsAre(0, 4, 9, 14, 18));
    EXPECT_THAT(middle[2].cells, testing::ElementsAre(2, 5, 9, 13, 16));
    EXPECT_TRUE(middle[3].isSnowFlake);
    // Three lines of five share the centre: 3 * 5 - 2 = 13 cells.
    EXPECT_THAT(middle[3].cells, testing::SizeIs(13));
    // Each of the three lines pays 5 and the snowflake 15, 30 in all.
    EXPECT_EQ(Goods(UserGoodsKind::Energy), energy + 3 * 5 + 15);

    const auto asleep = Asleep();
    StartAgain();
    Steps(70);
    EXPECT_EQ(Asleep(), asleep) << "killed right after that";
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 4);
    EXPECT_EQ(Goods(UserGoodsKind::Energy), energy + 30);
    // The block is there again, but the guest already sleeps, so it isn't taken.
    EXPECT_FALSE(Give(9).isTaken);
}

TEST_F(HotelTest, TheNextFloorCostsWhatWasShown) {
    Open();
    GoodsManager::Instance().AddGoods(UserGoodsKind::Coin, 500);
    // Emptied, so that the box found later can have come from this floor alone.
    RewardBlockBox::GetInstance("Main").Clear();
    EXPECT_FALSE(Hotel().SetNextRound({UserGoodsKind::Coin, 120})) << "somebody is awake";
    // Just the last of the 19 deliveries reports the floor as cleared.
    for (int cell = 0; cell < 19; ++cell) EXPECT_EQ(bool(Give(cell).allClear), cell == 18);
    EXPECT_THAT(RewardBlockBox::GetInstance("Main").GetBlockIDs(), testing::ElementsAre("MARKET_BOX_01"));
    const int coins = Goods(UserGoodsKind::Coin);
    EXPECT_TRUE(Hotel().Share("Twitter"));
    EXPECT_FALSE(Hotel().Share("Twitter"));
    ASSERT_TRUE(Hotel().SetNextRound(Hotel().GetNextRoundData()->roundInfo.GetPrice()));
    // The first share pays 10 coins, the second nothing, and the floor costs the 120 that its
    // price said.
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 10 - 120);
    StartAgain();
    Steps(70);
    EXPECT_EQ(Hotel().CurrentRound(), 2);
    EXPECT_FALSE(Floor().IsAllClear());
}

TEST_F(HotelTest, NoGuestMissesWhatTheStoryAsksFor) {
    Open("Q_013_06");
    auto& story = QuestManager::Instance();
    for (auto& quest : story.GetQuestInfos()) {
        // The start quest itself is skipped as well, and the wishes are looked at from the next
        // one on.
        if (quest.questID <= "Q_013_06") continue;
        story.JumpTo(quest.questID);
        LiveEvent::LookAtAll();
        for (auto& id : Hotel().WantedBlocks()) EXPECT_FALSE(story.IsWanted(id)) << quest.questID << " " << id;
    }
}

TEST_F(HotelTest, WhoIsTappedTwiceSleepsAllTheSame) {
    Open();
    Make(Floor().combItemList[3].requireBlock);
    // The rooms lie below the popup in the order of combItemList, so index 3 is the guest whose
    // block was made.
    auto& room = *Hotel().Open()->object->AllBelow<CombItem>()[3]->object;
    // The taps come at 0, 0.1 and 0.7 seconds, so the later ones may fall into the animation of
    // the first. The last wait lets it end.
    for (double seconds : {0.1, 0.6, 2.}) {
        room.Get<Button>()->click();
        Frames(seconds);
    }
    EXPECT_EQ(room.Find("Lamp")->Get<CanvasGroup>()->alpha, 0);
    EXPECT_EQ(room.Find("Asleep/Blanket")->scale.y, 1);
}

TEST_F(HotelTest, OnMondayTheyLeave) {
    Unasked::isWanted.SetForThisRun([] { return true; });
    Open();
    // Ten seconds before midnight on Sunday, so the delivery still counts and the popup can open
    // before the day changes.
    now = DateTime::Of(2026, 5, 17, 23, 59, 50, DateTime::Kind::Utc);
    Steps(70);
    Give(0);
    Hotel().Open();
    Steps(30);
    // The clock passes midnight while the popup is open. The event must end nevertheless and show
    // the reviews.
    now += TimeSpan::FromSeconds(15);
    Steps(200);
    EXPECT_FALSE(Hotel().IsOn());
    EXPECT_EQ(Hotel().News(), 0);
    EXPECT_TRUE(UIManager::Instance()->FindPopup<UIPopupWeekendReviews>());
    UIManager::Instance()->ClosePopupAll();
    // Thursday, just before midnight. Fifteen seconds later it is Friday, and a floor begins with
    // everybody awake.
    now = DateTime::Of(2026, 5, 21, 23, 59, 50, DateTime::Kind::Utc);
    Steps(130);
    EXPECT_FALSE(Hotel().IsOn());
    now += TimeSpan::FromSeconds(15);
    Steps(130);
    EXPECT_TRUE(Hotel().IsOn());
    EXPECT_THAT(Asleep(), testing::Each(false));
}

// Whatever is drawn can be made. What it takes differs too much from weekend to weekend to be judged by one:
// `tools/year check` guards each board, and WEEKENDS=12 plays so many and compares them with the 383 energy that the
// year promises. Who follows the story as well pays three fifths of what he does here, since the rest serves the
// neighbours.
TEST_F(HotelTest, EachFloorCanBeFilled) {
    step = 0.5;
    Open("Q_013_06", {{"TOOL_BOX_07", {0, 0}},
                      {"SUITCASE_06", {1, 0}},
                      {"BOAT_05", {2, 0}},
                      {"MAILBOX_06", {3, 0}},
                      {"TRAIN_06", {4, 0}}});
    InGameAutoSaver::Instance()->Destroy(); // it would take most of the time
    // Fills floor after floor until there is no next one. It returns nothing, since ASSERT needs a
    // void function.
    auto fillAllFloors = [this] {
        for (;;) {
            for (int seconds = 0; !Floor().IsAllClear(); ++seconds) {
                ASSERT_LT(seconds, 2000) << Floor().roundInfo.bid << " has no end";
                // Energy is topped up so that play never stops for want of it. The comparison
                // below counts what is spent, not what is left.
                if (Goods(UserGoodsKind::Energy) < 10) GoodsManager::Instance().AddGoods(UserGoodsKind::Energy, 50);
                Act();
                Pass(1);
            }
            if (!Hotel().GetNextRoundData()) break;
            GoodsManager::Instance().AddGoods(UserGoodsKind::Coin, 240);
            ASSERT_TRUE(Hotel().SetNextRound(Hotel().GetNextRoundData()->roundInfo.GetPrice()));
        }
    };
    fillAllFloors();
    // Without WEEKENDS the test ends after the first weekend.
    const int weekends = Number("WEEKENDS", 0);
    if (weekends == 0) return;
    // Now his board is as full as others' are.
    const int before = spent + forFree;
    for (int weekend = 0; weekend < weekends; ++weekend) {
        // Of four weekends three are played with the story at "none" and the fourth at Q_013_06.
        QuestManager::Instance().JumpTo(weekend % 4 < 3 ? "none" : "Q_013_06"); // each has boards of its own
        now += TimeSpan::FromDays(7);
        Pass(3);
        fillAllFloors();
    }
    // Integers, reckoned from left to right: 7800 in 12 weekends give 650 each, and three fifths
    // of that are 390. The tolerance is 383 / 5 = 76, so 307 to 459 will pass.
    EXPECT_NEAR((spent + forFree - before) / weekends * 3 / 5, 383, 383 / 5);
}

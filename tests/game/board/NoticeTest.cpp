/*
 * Announces things that come due at a given time and checks when their notices appear, fold, lead
 * somewhere and make way. The sources must be added to underWay before Start, and Pass then moves
 * clock and frames together.
 */
#include "game/board/InGameNotice.h"

#include "engine/ui/Button.h"
#include "tests/game/board/BoardTest.h"

class NoticeTest : public BoardTest {
protected:
    InGameNoticeData In(double seconds, std::function<void()> onShortcut = {}) {
        return {Instant::Now() + TimeSpan::FromSeconds(seconds), "InGameNoticeItem_Blue", "Map", "Done", onShortcut};
    }
    std::vector<InGameNoticeItem*> Shown() { return world->root.AllBelow<InGameNoticeItem>(); }
    // The clock goes with the game.
    void Pass(double seconds) {
        now += TimeSpan::FromSeconds(seconds);
        Steps(int(seconds * 60));
    }
    void Tap(InGameNoticeItem& item) { item.object->AllBelow<Button>()[0]->click(); }
};

TEST_F(NoticeTest, ComesInTimeFoldsAndLeadsThereOnce) {
    int led = 0;
    // The first one was due a second ago and must never appear. The other is due in 60 seconds.
    InGameNotice::underWay.AddForThisRun([&] { return std::vector{In(-1), In(60, [&] { ++led; })}; });
    Start(Saved({}));
    EXPECT_TRUE(Shown().empty());
    Pass(61);
    ASSERT_EQ(Shown().size(), 1u);
    Pass(5);
    Tap(*Shown()[0]);
    EXPECT_EQ(led, 0) << "it was folded";
    Pass(1);
    auto item = Shown()[0];
    Tap(*item);
    Tap(*item);
    EXPECT_EQ(led, 1);
    Pass(1);
    EXPECT_TRUE(Shown().empty());
}

TEST_F(NoticeTest, NewOnesPushOutTheOldest) {
    InGameNotice::underWay.AddForThisRun([this] {
        std::vector<InGameNoticeData> nine;
        for (int i = 0; i < 9; ++i) nine.push_back(In(10 + i));
        return nine;
    });
    Start(Saved({}));
    // Single seconds let the nine, due from 10 to 18, come one after another. A single Pass(25)
    // would move the clock past all of them at once.
    for (int i = 0; i < 25; ++i) Pass(1);
    const auto shown = Shown();
    ASSERT_EQ(shown.size(), 7u);
    const float height = shown.front()->object->WorldPosition().y - shown.back()->object->WorldPosition().y;
    EXPECT_LT(height, 3) << "they cover the board";
}

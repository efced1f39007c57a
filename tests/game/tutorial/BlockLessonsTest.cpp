/*
 * Plays the start of a lesson on a test board. Each test loads saved blocks, holds one until a
 * lesson starts, then drops it where the lesson has nothing left to point at. Either way the
 * lesson must still be playable later, not used up.
 */
#include "game/tutorial/TutorialManager.h"
#include "game/tutorial/TutorialPlayer.h"
#include "game/ui/UIDialog.h"
#include "tests/game/board/BoardTest.h"

namespace {

class BlockLessonsTest : public BoardTest {
protected:
    // A lesson begins while the player holds the first block, and he goes on with that.
    void HoldUntilLesson(const std::string& made) {
        // Teaching has to be on before Make, whose block sets the lesson off. The finger is still
        // down on return, so DropAt must follow to end the touch.
        TutorialManager::isTeaching.SetForThisRun([] { return true; });
        Touch(Phase::Down, Screen({0, 0}));
        Steps(2);
        Touch(Phase::Move, Screen({0, 0}) + Vec2{20, 20});
        Steps(2);
        Make(made);
        Steps(10);
        ASSERT_TRUE(TutorialPlayer::IsPlaying());
    }
    void DropAt(Vec2 place) {
        Touch(Phase::Move, place);
        Steps(2);
        Touch(Phase::Up, place);
        Steps(120);
    }
};

TEST_F(BlockLessonsTest, WhatHasNothingToShowComesAnotherTime) {
    Blocks full;
    // The loops fill 70 cells and pop_back frees {6, 9}, the one gap for the block that
    // HoldUntilLesson makes. Dropping {0, 0} on {1, 0} then merges the two FLOWER_01.
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 7; ++x) full.push_back({y == 0 && x < 2 ? "FLOWER_01" : "FLOWER_05", {x, y}});
    full.pop_back();
    Start(Saved(full));
    HoldUntilLesson("FLOWER_05");
    DropAt(Screen({1, 0}));
    EXPECT_EQ(At({1, 0}), "FLOWER_02");
    EXPECT_FALSE(TutorialPlayer::IsPlaying());
    EXPECT_TRUE(TutorialManager::Instance().CanPlay("TutorialDataSellBlock"));
}

TEST_F(BlockLessonsTest, NobodyExplainsALockThatHasGoneIntoTheBag) {
    Start(Saved({{"FOUNTAIN_01", {0, 0}}}));
    HoldUntilLesson("TOOL_03");
    DropAt(Camera::MainView() * Bag().button->WorldPosition());
    EXPECT_EQ(Bag().Blocks().size(), 1u);
    EXPECT_FALSE(UIDialog::Current());
    EXPECT_TRUE(TutorialManager::Instance().CanPlay("TutorialDataConditionLock"));
}

} // namespace

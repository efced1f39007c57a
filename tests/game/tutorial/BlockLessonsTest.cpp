#include "game/tutorial/TutorialManager.h"
#include "game/tutorial/TutorialPlayer.h"
#include "game/ui/UIDialog.h"
#include "tests/game/board/BoardTest.h"

namespace {

class BlockLessonsTest : public BoardTest {};

// Until the lesson speaks the player goes on, and merges just what it is about.
TEST_F(BlockLessonsTest, WhatHasNothingToShowComesAnotherTime) {
    Blocks full;
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 7; ++x) full.push_back({y == 0 && x < 2 ? "FLOWER_01" : "FLOWER_05", {x, y}});
    full.pop_back();
    Start(Saved(full));
    TutorialManager::isTeaching.SetForThisRun([] { return true; });
    Touch(Phase::Down, Screen({0, 0}));
    Steps(2);
    Touch(Phase::Move, Screen({0, 0}) + Vec2{20, 20});
    Steps(2);
    Make("FLOWER_05");
    Steps(10);
    ASSERT_TRUE(TutorialPlayer::IsPlaying());
    Touch(Phase::Move, Screen({1, 0}));
    Steps(2);
    Touch(Phase::Up, Screen({1, 0}));
    Steps(120);
    EXPECT_EQ(At({1, 0}), "FLOWER_02");
    EXPECT_FALSE(TutorialPlayer::IsPlaying());
    EXPECT_TRUE(TutorialManager::Instance().CanPlay("TutorialDataSellBlock"));
}

TEST_F(BlockLessonsTest, NobodyExplainsALockThatHasGoneIntoTheBag) {
    Start(Saved({{"FOUNTAIN_01", {0, 0}}}));
    TutorialManager::isTeaching.SetForThisRun([] { return true; });
    Touch(Phase::Down, Screen({0, 0}));
    Steps(2);
    Touch(Phase::Move, Screen({0, 0}) + Vec2{20, 20});
    Steps(2);
    Make("TOOL_03");
    Steps(10);
    ASSERT_TRUE(TutorialPlayer::IsPlaying());
    const Vec2 bag = Camera::MainView() * Bag().button->WorldPosition();
    Touch(Phase::Move, bag);
    Steps(2);
    Touch(Phase::Up, bag);
    Steps(60);
    EXPECT_EQ(Bag().Blocks().size(), 1u);
    EXPECT_FALSE(UIDialog::Current());
    EXPECT_TRUE(TutorialManager::Instance().CanPlay("TutorialDataConditionLock"));
}

} // namespace

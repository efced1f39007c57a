#include "game/board/InGameHints.h"
#include "tests/game/board/BoardTest.h"

class HintTest : public BoardTest {
protected:
    template <class T>
    T& Module() {
        return *world->root.GetBelow<T>();
    }
};

TEST_F(HintTest, PairsAreShownUntilATouch) {
    Start(Saved({{"FLOWER_01", {0, 0}}, {"TOOL_01", {1, 0}}, {"TOOL_01", {4, 4}}}));
    auto& merge = Module<InGameHintMergeModule>();
    for (int left = 300; left > 0 && !merge.IsPlaying(); --left) Steps(1);
    ASSERT_TRUE(merge.IsPlaying());
    EXPECT_EQ(merge.First()->ID(), "TOOL_01");
    Touch(Phase::Down, Screen({6, 9}));
    Steps(200);
    EXPECT_FALSE(merge.IsPlaying()) << "as long as the finger stays";
    Touch(Phase::Up, Screen({6, 9}));
    Steps(60);
    EXPECT_FALSE(merge.IsPlaying());
    Steps(70);
    EXPECT_TRUE(merge.IsPlaying());

    BlockFactory::CreateBlock("FLOWER_01", {3, 3}, BlockAddCause::CreateBlock);
    Steps(1);
    EXPECT_TRUE(merge.CanPlay());
    EXPECT_EQ(merge.First()->ID(), "FLOWER_01") << "what is new goes first";
}

TEST_F(HintTest, TwoThatCantMoveAreNoPair) {
    Start(Saved({{"TOOL_01", {1, 0}}, {"TOOL_01", {4, 4}}}));
    auto& merge = Module<InGameHintMergeModule>();
    for (auto& entry : Map().Blocks()) entry.block->moveState.Add(-1);
    EXPECT_FALSE(merge.CanPlay());
    Map().Blocks()[1].block->moveState.Add(1);
    EXPECT_TRUE(merge.CanPlay());
}

TEST_F(HintTest, AFullBoardLeadsToTheBag) {
    Start(Saved({{"TOOL_01", {0, 0}}}));
    auto& bag = Module<InGameHintInventoryModule>();
    EXPECT_FALSE(bag.CanPlay());
    while (!Map().FindEmptyGridPoints({0, 0}, 1).empty())
        BlockFactory::CreateBlock("TOOL_01", Map().FindEmptyGridPoints({0, 0}, 1)[0], BlockAddCause::None);
    EXPECT_TRUE(bag.CanPlay());
    while (Bag().CanAdd()) Bag().Add(*BlockFactory::InstantiateBlock("TOOL_01"));
    EXPECT_FALSE(bag.CanPlay());
}

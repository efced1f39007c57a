/*
 * Lays out boards and asks the hint modules of the scene what they would show. Some tests let
 * frames run until a hint plays by itself, others call CanPlay() directly after a change and then
 * read the blocks it picked. Energy, the room on the board, the part in view and wishes decide
 * which hint is possible.
 */
#include "engine/ui/Button.h"
#include "game/blocks/components/ConditionLockBlockComponent.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/InGameHintHandModules.h"
#include "game/board/InGameHintMergeModule.h"
#include "game/board/InGameHintQuestModule.h"
#include "game/board/InGameHintSwellModules.h"
#include "game/economy/GoodsManager.h"
#include "tests/game/board/BoardTest.h"

class HintTest : public BoardTest {
protected:
    template <class T>
    T& Module() {
        // The result is used without a check, so the board has to be started before a module is
        // asked for.
        return *world->root.GetBelow<T>();
    }
};

TEST_F(HintTest, PairsAreShownUntilATouch) {
    // The tools are 3 columns and 4 rows apart, a distance of 5; the breads are 6 and 7 apart,
    // about 9.2. The flower has no partner yet.
    Start(Saved(
        {{"BREAD_01", {0, 1}}, {"BREAD_01", {6, 8}}, {"FLOWER_01", {0, 0}}, {"TOOL_01", {1, 0}}, {"TOOL_01", {4, 4}}}));
    auto& merge = Module<InGameHintMergeModule>();
    // Steps() runs 60 frames to the second, which turns the wait into frames.
    const int wait = int(world->root.GetBelow<InGameHintPlayer>()->waitTime * 60);
    for (int left = 600; left > 0 && !merge.IsPlaying(); --left) Steps(1);
    ASSERT_TRUE(merge.IsPlaying());
    EXPECT_EQ(merge.First()->ID(), "TOOL_01") << "what is nearest to each other";
    Touch(Phase::Down, Screen({6, 9}));
    Steps(2 * wait);
    EXPECT_FALSE(merge.IsPlaying()) << "as long as the finger stays";
    Touch(Phase::Up, Screen({6, 9}));
    // The wait begins anew when the finger lifts: ten frames before its end nothing plays, and
    // twenty frames later, ten past it, the hint is there.
    Steps(wait - 10);
    EXPECT_FALSE(merge.IsPlaying());
    Steps(20);
    EXPECT_TRUE(merge.IsPlaying());

    BlockFactory::CreateBlock("FLOWER_01", {3, 3}, BlockAddCause::CreateBlock);
    Steps(1);
    EXPECT_TRUE(merge.CanPlay());
    EXPECT_EQ(merge.First()->ID(), "FLOWER_01") << "what is new goes first";
}

TEST_F(HintTest, WhatIsInViewIsShownFirst) {
    // Four rows more than the usual ten make rows 0 to 13, of which 0 to 9 are in view at first.
    SaveDataManager::Instance().SetString(std::string(key) + "_ExpandInfo", "4");
    Start(Saved({{"BREAD_01", {0, 12}},
                 {"BREAD_01", {0, 13}},
                 {"TOOL_01", {0, 0}},
                 {"TOOL_01", {5, 5}},
                 {"TOOL_01", {5, 11}},
                 {"COIN_01", {1, 13}},
                 {"MARKET_BOX_01", {2, 13}}}));
    auto& merge = Module<InGameHintMergeModule>();
    EXPECT_TRUE(merge.CanPlay());
    // The breads touch each other but lie below the view, as does the tool at row 11, so the pair
    // is made of the tools at 0,0 and 5,5.
    EXPECT_EQ(merge.Second(), Map().TryGetBlock({5, 5}));
    EXPECT_FALSE(Module<InGameHintGoodsModule>().CanPlay());
    EXPECT_FALSE(Module<InGameHintBoxModule>().CanPlay());

    Map().TryGetBlock({5, 5})->object->Destroy();
    Steps(1);
    // The tool at 0,0 has only the one at row 11 left as a partner, and that can't be seen.
    EXPECT_FALSE(merge.CanPlay());
    for (int left = 6000; left > 0 && !Grid().IsInsideGridPoint({0, 13}); --left) Steps(1);
    EXPECT_TRUE(Grid().IsInsideGridPoint({0, 13})) << "once there is nothing else the board moves on";
}

TEST_F(HintTest, WithoutEnergyPresentsGoFirst) {
    Start(Saved({{"TOOL_01", {0, 0}}, {"TOOL_01", {1, 0}}, {"PIGGYBANK_01", {5, 5}}}));
    auto& energy = Module<InGameHintEnergyModule>();
    EXPECT_FALSE(energy.CanPlay());
    // Only now is the module needed: while there was energy, the piggy bank alone gave no hint.
    GoodsManager::Instance().UseGoods(UserGoodsKind::Energy, 100);
    for (int left = 600; left > 0 && !energy.IsPlaying(); --left) Steps(1);
    EXPECT_EQ(energy.Target(), Map().TryGetBlock({5, 5}));
    BlockFactory::CreateBlock("BATTERY_01", {3, 3}, BlockAddCause::None);
    Steps(1);
    EXPECT_TRUE(energy.CanPlay());
    EXPECT_EQ(energy.Target()->ID(), "BATTERY_01");
    // Each newcomer takes over from the target before it: the battery from the piggy bank, and
    // this from the battery.
    BlockFactory::CreateBlock("INFINITE_ENERGY_01", {4, 4}, BlockAddCause::None);
    Steps(1);
    EXPECT_TRUE(energy.CanPlay());
    EXPECT_EQ(energy.Target()->ID(), "INFINITE_ENERGY_01");
}

TEST_F(HintTest, TwoThatCantMoveAreNoPair) {
    Start(Saved({{"TOOL_01", {1, 0}}, {"TOOL_01", {4, 4}}}));
    auto& merge = Module<InGameHintMergeModule>();
    for (auto& entry : Map().Blocks()) entry.block->moveState.Add(-1);
    EXPECT_FALSE(merge.CanPlay());
    // One block that moves is enough, since it can be dragged onto the one that doesn't.
    Map().Blocks()[1].block->moveState.Add(1);
    EXPECT_TRUE(merge.CanPlay());
}

TEST_F(HintTest, AFountainThatRestsIsNoHelp) {
    // The wish gives the fountain something to make that is wanted.
    WantedBlocks::wishes.AddForThisRun([](auto&) { return std::vector<std::string>{"WATER_01"}; });
    const std::string open = ToText(ConditionLockSaveData{CountdownTimer(0), 2, 1});
    SavedBoard board;
    board.blocks = {{{"FOUNTAIN_01", true, 0, {{{"ConditionLockBlockComponent", open}}}}, {0, 0}}};
    Start(board.Write());
    auto& hint = Module<InGameHintMakerModule>();
    EXPECT_TRUE(hint.CanPlay());
    auto& fountain = *Map().TryGetBlock({0, 0})->object->Get<CreateBlockComponent>();
    // Each block made is removed at once, so that 1,1 is free for the next and the loop ends
    // because the fountain is used up, not for lack of room.
    while (fountain.CanCreateBlock()) {
        fountain.CreateBlock({1, 1});
        Map().TryGetBlock({1, 1})->object->DestroyNow();
    }
    EXPECT_FALSE(hint.CanPlay());
}

TEST_F(HintTest, AFullBoardLeadsToTheBag) {
    Start(Saved({{"TOOL_01", {0, 0}}, {"MARKET_BOX_01", {1, 0}}, {"FLOWER_05", {3, 5}}, {"FLOWER_04", {3, 6}}}));
    auto& bag = Module<InGameHintInventoryModule>();
    auto& boxes = Module<InGameHintBoxModule>();
    EXPECT_FALSE(bag.CanPlay());
    EXPECT_TRUE(boxes.CanPlay());
    // The bag is worth a hint only once no cell is free; until then the same board gives none.
    FillBoard();
    EXPECT_TRUE(bag.CanPlay());
    EXPECT_FALSE(boxes.CanPlay()) << "what is in it needs room, too";
    EXPECT_EQ(Bag().Suggest()->ID(), "FLOWER_04");
    WantedBlocks::wishes.AddForThisRun([](auto&) { return std::vector<std::string>{"FLOWER_04"}; });
    EXPECT_EQ(Bag().Suggest()->ID(), "FLOWER_05") << "in the bag the other wouldn't count for the wish";
    while (Bag().CanAdd()) Bag().Add(*BlockFactory::InstantiateBlock("TOOL_01"), 0);
    // With the bag full as well there is nowhere to put a block, so the hint ends.
    EXPECT_FALSE(bag.CanPlay());
}

TEST_F(HintTest, CoinsAndChestsAreShown) {
    Start(Saved({{"COIN_01", {0, 0}}, {"COIN_03", {1, 0}}, {"COIN_03", {2, 0}}}));
    auto& goods = Module<InGameHintGoodsModule>();
    auto& boxes = Module<InGameHintBoxModule>();
    EXPECT_TRUE(goods.CanPlay());
    // The two COIN_03 go before the COIN_01, although that one is first on the board, and of
    // equals the first is taken.
    EXPECT_EQ(goods.Target(), Map().TryGetBlock({1, 0}));
    goods.Play();
    Steps(10);
    EXPECT_GT(goods.Target()->object->scale.x, 1);
    goods.Stop();
    // Stop() has to restore the size exactly, or the coin would stay swollen after the hint.
    EXPECT_EQ(goods.Target()->object->scale.x, 1);

    EXPECT_FALSE(boxes.CanPlay());
    Block* first = BlockFactory::CreateBlock("MARKET_BOX_01", {3, 3}, BlockAddCause::None);
    BlockFactory::CreateBlock("MARKET_BOX_01", {4, 4}, BlockAddCause::None);
    Steps(1);
    EXPECT_TRUE(boxes.CanPlay());
    EXPECT_EQ(boxes.Target(), first);
    // Opening goes the player's way: the box is selected, the button appears within two frames,
    // and a click starts it. The second box is still closed, yet no longer hinted at.
    first->InspectorSetBlock();
    Steps(2);
    world->root.FindActive("Open Button")->Get<Button>()->click();
    EXPECT_FALSE(boxes.CanPlay()) << "one at a time";
}

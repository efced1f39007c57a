/*
 * Checks that two boards live side by side without sharing blocks, bag slots or rewards, and that
 * wishes, hints and winnings reach the right one. Go() takes the name of a scene, while boxes and
 * wishes go by the name of the game: "InGame" is "Main" and "SecondBoard" is "CharacterStory".
 * Here() reads whichever board is open, so a test has to enter a board before it compares.
 */
#include "engine/scene/Layout.h"
#include "game/blocks/components/SaleBlockComponent.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/InGameHintQuestModule.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/board/InventorySlotShop.h"
#include "game/core/AppEventName.h"
#include "game/economy/Earn.h"
#include "game/economy/FlyingRewardManager.h"
#include "game/economy/RewardBlockBox.h"
#include "tests/game/board/BoardTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Somebody's own board beside that of the town.
class SecondBoardTest : public BoardTest {
protected:
    // What one can have on a board, in its bag and in its box of rewards.
    using Things = std::array<std::vector<std::string>, 3>;
    // The three lists are board, bag and box. They compare in order, so the board's blocks must be
    // expected in the order in which Map().Blocks() gives them.
    static Things Here() {
        Things here;
        for (auto& [cell, block] : Map().Blocks()) here[0].push_back(block->ID());
        for (Block* block : Bag().Blocks()) here[1].push_back(block->ID());
        here[2] = RewardBlockBox::GetInstance(GameManager::GetManager()->gameName).GetBlockIDs();
        return here;
    }
    void Go(const std::string& board) {
        Enter(board);
        Steps(10);
    }
    // On the same data, after the game was ended or killed.
    void ComeBack(const std::string& board) {
        // events is built on the world, so it goes before the restart and is made anew on the
        // world that follows. Nothing is saved here: what should be found again must have been
        // saved before.
        events.reset();
        Restart();
        events.emplace(*world);
        Layouts::AddFolder("tests/layouts");
        Go(board);
    }
    void Put(const std::string& blockID, GridPoint cell) {
        BlockFactory::CreateBlock(blockID, cell, BlockAddCause::CreateBlock);
        Steps(2);
    }
    // The cell has to hold a block. A mark that exists but is not active doesn't count.
    static bool HasMark(GridPoint cell, const char* mark) {
        return Map().TryGetBlock(cell)->UIRoot().object->FindActive(mark);
    }
};

TEST_F(SecondBoardTest, EachHasItsOwnBlocksBagAndRewardsWhateverHappens) {
    Layouts::AddFolder("tests/layouts");
    // This is saved under the town's key before Start, so the town opens with 12 rows while the
    // other board has 10.
    SaveDataManager::Instance().SetString(std::string(key) + "_ExpandInfo", "2");
    Start(Saved({{"TOOL_01", {0, 0}}, {"TOOL_02", {1, 0}}}));
    EXPECT_EQ(Map().Rows(), 12);
    Bag().Add(*Map().TryGetBlock({1, 0}), 0);
    RewardBlockBox::GetInstance("Main").AddBlock("TOOL_03");
    // The slot is the town's alone: the other board is expected to have 5, and the town still 6 on
    // the way back.
    InventorySlotShop::GetInstance("Main").AddFreeSlot(InventoryFreeSlotType::DYAS_CLEAR, "", 1);
    InventorySlotShop::GetInstance("Main").AcceptNextSlot();
    const Things town{{{"TOOL_01"}, {"TOOL_02"}, {"TOOL_03"}}};
    EXPECT_EQ(Here(), town);

    Go("SecondBoard");
    EXPECT_EQ(Here(), Things()) << "it begins with nothing";
    EXPECT_EQ(Map().Rows(), 10);
    EXPECT_EQ(Bag().TotalSlotCount(), 5);
    Put("BREAD_01", {0, 0});
    Put("BREAD_02", {1, 1});
    Put("BREAD_03", {2, 2});
    EXPECT_TRUE(Bag().Add(*Map().TryGetBlock({2, 2}), 0));
    RewardBlockBox::GetInstance("CharacterStory").AddBlock("BREAD_04");
    SaveDataManager::Instance().SaveAll();
    Things own{{{"BREAD_01", "BREAD_02"}, {"BREAD_03"}, {"BREAD_04"}}};
    EXPECT_EQ(Here(), own);

    ComeBack("SecondBoard"); // killed
    EXPECT_EQ(Here(), own);
    Go("InGame");
    EXPECT_EQ(Here(), town);
    EXPECT_EQ(Bag().TotalSlotCount(), 6);
    Go("SecondBoard");
    EXPECT_EQ(Here(), own);
    // BREAD_03 leaves the bag and BREAD_04 the box, so all four end on the board and the other two
    // lists are empty.
    EXPECT_TRUE(Bag().SendToBoard(*Bag().Blocks()[0]));
    world->root.GetBelow<InGameRewardBlockBoxDisplay>()->OnClick();
    Steps(60);
    own = {{{"BREAD_01", "BREAD_02", "BREAD_03", "BREAD_04"}}};
    EXPECT_EQ(Here(), own);
    Go("InGame");
    ComeBack("InGame");
    EXPECT_EQ(Here(), town);
}

TEST_F(SecondBoardTest, MarksAndHintsAreForThoseWhoAskThere) {
    Layouts::AddFolder("tests/layouts");
    // The answer depends on which game asks. The TOOL_01 put on the second board below would get a
    // mark if the town's wish counted there.
    WantedBlocks::wishes.AddForThisRun(
        [](auto& game) { return std::vector<std::string>{game == "CharacterStory" ? "FLOWER_01" : "TOOL_01"}; });
    events.emplace(*world);
    Go("SecondBoard");
    Put("TOOL_01", {0, 0});
    Put("GARDEN_BOX_04", {1, 0});
    Put("BASKET_05", {2, 0});
    // Of the two blocks beside the tool, the hint has to choose BASKET_05 for the wanted
    // FLOWER_01. Once the flower lies on the board, there is nothing left to hint at.
    auto& hint = *world->root.GetBelow<InGameHintMakerModule>();
    EXPECT_TRUE(hint.CanPlay());
    EXPECT_EQ(hint.Target(), Map().TryGetBlock({2, 0}));
    Put("FLOWER_01", {0, 1});
    EXPECT_FALSE(hint.CanPlay()) << "it's there";
    EXPECT_TRUE(HasMark({0, 1}, "BlockUI_QuestTarget"));
    EXPECT_FALSE(HasMark({0, 0}, "BlockUI_QuestTarget"));
}

// They fly home, and this board's own box stays as it is.
TEST_F(SecondBoardTest, WhatIsWonWaitsOnTheTownsBoard) {
    Layouts::AddFolder("tests/layouts");
    events.emplace(*world);
    Go("SecondBoard");
    const Earned won = Earn({.blockIDs = {"TOOL_05"}}, EarnPlacement::QUEST, [] { return true; });
    auto& flights = *FlyingRewardManager::Instance();
    // The town's box is not on this screen, so the flight ends at the button that leads out.
    EXPECT_EQ(flights.PositionOf(FlyingRewardManager::Target::GoInGame),
              world->root.FindActive("GoOutGameButton")->WorldCentre());
    won.Fly(Vec2());
    Steps(5);
    EXPECT_FALSE(world->root.GetBelow<InGameRewardBlockBoxDisplay>());
    Steps(120);
    Go("InGame");
    EXPECT_THAT(Here()[2], ElementsAre("TOOL_05"));
}

// The least that a board can be: no bag, no box, nobody above it who asks for anything.
TEST_F(SecondBoardTest, ABareOneCanBePlayed) {
    Layouts::Add("scenes/Bare", R"(<object><object use="BoardLand"/><object use="hud/Board"/><object><InGameManagerBase
        gameName="Bare" textInfoFileKeys="Common, Block, Board" blockInfoFileKeys="BlockInfoExcel.Main"/></object></object>)");
    events.emplace(*world);
    Go("Bare");
    for (int x = 0; x < 3; ++x) Put(x < 2 ? "TOOL_01" : "GARDEN_BOX_04", {x, 0});
    Drag({0, 0}, {1, 0});
    EXPECT_EQ(At({1, 0}), "TOOL_02");
    Tap({2, 0});
    Steps(30);
    EXPECT_FALSE(Map().TryGetBlock({2, 0})->object->Get<SaleBlockComponent>()->IsForSale()) << "the only one";
    Steps(60 * 60); // hints come by
    SaveDataManager::Instance().SaveAll();
    // The test doesn't fix what the tapped box gives, so the number to find again is taken from
    // the board itself.
    const auto played = Map().Blocks().size();
    // These are the steps of ComeBack without its tests/layouts, since this test gets by with the
    // one layout added above.
    events.reset();
    Restart();
    events.emplace(*world);
    Go("Bare");
    EXPECT_EQ(Map().Blocks().size(), played);
}

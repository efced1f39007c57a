/*
 * Plays on the board with simulated fingers and reads from the grid what became of the blocks.
 * Start() loads a saved text, Touch() only queues input, and Steps() runs the frames in which it
 * takes effect. Tests about saving change the stored text or the board, save, and call
 * StartAgain(), which keeps only what was stored. Usually there are ten rows of seven cells;
 * further rows come from a second saved value or from bought packs and have to be scrolled into
 * view.
 */
#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "game/blocks/components/ItemBlockComponent.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/BlockCountHelper.h"
#include "game/board/EventTargetBlockListManager.h"
#include "game/board/InGameGridExpand.h"
#include "game/core/LocalPreferences.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(BoardTest, CellsLieWhereTheBoardIs) {
    Start(Saved({}));
    for (GridPoint cell : {GridPoint{0, 0}, {6, 9}, {3, 5}}) {
        EXPECT_EQ(Grid().WorldToGridPoint(Grid().GridPointToWorldPosition(cell)), cell);
    }
    // The object sits at the upper left corner. The middle of the first cell is 0.46 to the right
    // and 0.46 below, as world y grows upwards while rows count downwards.
    Vec2 corner = Grid().object->WorldPosition(), middle = Grid().GridPointToWorldPosition({0, 0});
    EXPECT_NEAR(middle.x - corner.x, 0.46f, 1e-4);
    EXPECT_NEAR(middle.y - corner.y, -0.46f, 1e-4);
    // Just outside the corner has to be cell -1. Rounding towards zero would give 0,0, and a touch
    // beside the board would hit its first cell.
    EXPECT_EQ(Grid().WorldToGridPoint(corner + Vec2{-0.01f, 0.01f}), (GridPoint{-1, -1}));
}

TEST_F(BoardTest, BlocksMergeMoveSwapAndGoHome) {
    Start(Saved({{"OXYGEN_01", {0, 0}}, {"OXYGEN_01", {1, 0}}, {"FLOWER_01", {2, 0}}, {"TOOL_01", {3, 0}}}));
    Drag({0, 0}, {1, 0});
    EXPECT_EQ(At({1, 0}), "OXYGEN_02");
    // The selection passes on to the block that the merge made.
    EXPECT_EQ(Grid().SelectBlock(), Map().TryGetBlock({1, 0}));
    Drag({2, 0}, {3, 0});
    EXPECT_EQ(At({3, 0}), "FLOWER_01");
    EXPECT_EQ(At({2, 0}), "TOOL_01");
    Drag({2, 0}, {5, 5});
    EXPECT_EQ(At({5, 5}), "TOOL_01");
    // Row -6 is far above the board, so the block returns to the cell it came from.
    Drag({5, 5}, {5, -6});
    EXPECT_EQ(At({5, 5}), "TOOL_01");
    // Four blocks less the one that went into the merge; swapping and moving change nothing in the
    // number.
    EXPECT_EQ(Map().Blocks().size(), 3u);
}

TEST_F(BoardTest, ABlockMergesWithTheOneItOverlaps) {
    Start(Saved({{"OXYGEN_01", {0, 3}}, {"OXYGEN_01", {3, 3}}, {"FLOWER_01", {3, 5}}}));
    // More than half beside it, on an empty cell.
    Drag({0, 3}, {4, 3}, {-30, 0});
    EXPECT_EQ(At({3, 3}), "OXYGEN_02");
    // The block it overlaps here is a flower, so it settles on the empty cell under the finger.
    Drag({3, 3}, {4, 5}, {-30, 0});
    EXPECT_EQ(At({4, 5}), "OXYGEN_02") << "there is nothing to merge with";
}

TEST_F(BoardTest, BlocksOutOfViewDontAttract) {
    // Rows 0 to 9 are in view, so the partner in row 10 is just below the edge. The finger lets go
    // 30 pixels lower than the middle of row 9, leaning towards it, and still there is no merge.
    SaveDataManager::Instance().SetString(std::string(key) + "_ExpandInfo", "4");
    Start(Saved({{"OXYGEN_01", {0, 3}}, {"OXYGEN_01", {3, 10}}}));
    Drag({0, 3}, {3, 9}, {0, -30});
    EXPECT_EQ(At({3, 9}), "OXYGEN_01");
}

TEST_F(BoardTest, AQuickMergeIsSelected) {
    Start(Saved({{"OXYGEN_01", {0, 0}}, {"OXYGEN_01", {1, 0}}}));
    // All three touches are queued before a frame runs, so the board gets the whole gesture at
    // once.
    Touch(Phase::Down, Screen({0, 0}));
    Touch(Phase::Move, Screen({1, 0}));
    Touch(Phase::Up, Screen({1, 0}));
    Steps(3);
    EXPECT_EQ(At({1, 0}), "OXYGEN_02");
    EXPECT_EQ(Grid().SelectBlock(), Map().TryGetBlock({1, 0}));
}

TEST_F(BoardTest, PressesSelect) {
    Start(Saved({{"OXYGEN_01", {0, 0}}, {"FLOWER_01", {2, 2}}}));
    int changes = 0;
    Grid().selectionChanged.Add([&] { ++changes; });
    Tap({0, 0});
    EXPECT_EQ(Grid().SelectBlock(), Map().TryGetBlock({0, 0}));
    Tap({0, 0});
    // The second tap hits what is already selected, which is no change.
    EXPECT_EQ(changes, 1);
    // The listener refers to a local variable, so it mustn't outlive the test.
    Grid().selectionChanged.Clear();
    Tap({4, 4});
    EXPECT_FALSE(Grid().SelectBlock());

    // Bans are counted: two were set, so after one release taps still do nothing, and only the
    // second release lets them through.
    Grid().SetGridPressBan(true);
    Grid().SetGridPressBan(true);
    Grid().SetGridPressBan(false);
    Tap({0, 0});
    EXPECT_FALSE(Grid().SelectBlock());
    Grid().SetGridPressBan(false);
    Tap({0, 0});
    EXPECT_TRUE(Grid().SelectBlock());
}

TEST_F(BoardTest, ASecondTapUsesABlock) {
    const Vec2 rolled{30, 12}, away{200, 0};
    // How long the second tap lasts and where it goes decide whether it counts. With the frame
    // after the touch, 22 frames are short enough and 31 are too long. A roll of 30 pixels is
    // forgiven, 200 are not.
    struct {
        const char* how;
        int frames;
        std::vector<Vec2> way;
        bool counts;
    } const taps[]{{"quick", 1, {}, true},
                   {"of a thumb that rests", 21, {}, true},
                   {"that rolls", 6, {rolled}, true},
                   {"held", 30, {}, false},
                   {"carried away and back", 6, {away, {}}, false}};
    for (auto& tap : taps) {
        // A tap that counts uses up the coin, so each case gets a game of its own. `events` goes
        // first because it belongs to the world that Restart() replaces.
        events.reset();
        Restart();
        Start(Saved({{"COIN_01", {2, 2}}}));
        Tap({2, 2});
        EXPECT_EQ(At({2, 2}), "COIN_01") << "the first one only selects it";
        Steps(5);
        Touch(Phase::Down, Screen({2, 2}));
        Steps(1);
        Vec2 at = Screen({2, 2});
        // The last entry of the table ends where it began: what spoils the tap is having been
        // away, not the place where the finger lifts.
        for (Vec2 way : tap.way) {
            Touch(Phase::Move, at = Screen({2, 2}) + way);
            Steps(2);
        }
        Steps(tap.frames);
        Touch(Phase::Up, at);
        Steps(2);
        EXPECT_EQ(At({2, 2}).empty(), tap.counts) << tap.how;
    }
}

TEST_F(BoardTest, ASecondTapOnWhatLayAboveABlockDoesntUseIt) {
    Start(Saved({{"COIN_01", {2, 2}}}));
    auto cover = [&](GridPoint cell) {
        SceneObject& cross = Layouts::Create("CloseButton", UIManager::Instance()->object);
        cross.SetWorldPosition(Grid().GridPointToWorldPosition(cell));
        // The capture refers to the scene object itself, so it holds after `cover` has returned.
        cross.Get<Button>()->click.Add([&cross] { cross.Destroy(); });
        Steps(30);
    };
    // The tap that follows closes the cross and never reaches the coin.
    cover({2, 2});
    Tap({2, 2});
    Drag({2, 2}, {4, 4});
    EXPECT_EQ(At({4, 4}), "COIN_01") << "but it can be pulled away at once";
    EXPECT_TRUE(Grid().SelectBlock());
    cover({4, 4});
    // The first of these taps closes the cross, the second hits the coin. That coin is already
    // selected, so without this protection the second tap would use it up by mistake.
    for (int taps : {1, 2}) {
        Tap({4, 4});
        Steps(10);
        EXPECT_EQ(At({4, 4}), "COIN_01") << taps;
    }
    Tap({4, 4});
    EXPECT_EQ(At({4, 4}), "") << "whoever goes on means it";
}

TEST_F(BoardTest, AThumbMayRestOnABlock) {
    Start(Saved({{"OXYGEN_01", {0, 0}}, {"FLOWER_01", {2, 2}}}));
    Touch(Phase::Down, Screen({0, 0}));
    // Half a second without a move makes this finger one that rests, so the next finger may take a
    // block of its own.
    Steps(30);
    Touch(Phase::Down, Screen({2, 2}), 1);
    Steps(1);
    Touch(Phase::Move, Screen({5, 5}), 1);
    Steps(2);
    Touch(Phase::Up, Screen({5, 5}), 1);
    Steps(30);
    EXPECT_EQ(At({5, 5}), "FLOWER_01");
    EXPECT_EQ(At({0, 0}), "OXYGEN_01");
}

TEST_F(BoardTest, ABlockStaysWithTheFingerThatTookIt) {
    Start(Saved({{"OXYGEN_01", {0, 0}}, {"FLOWER_01", {2, 2}}}));
    Touch(Phase::Down, Screen({0, 0}));
    Steps(1);
    // The first finger has been down for a single frame and goes on to move, so the block is still
    // its own; the second finger gets none, although it is on a block as well.
    Touch(Phase::Down, Screen({2, 2}), 1);
    Touch(Phase::Move, Screen({5, 5}));
    Steps(2);
    Touch(Phase::Up, Screen({5, 5}));
    Steps(2);
    EXPECT_FALSE(Grid().DragBlock()) << "the other finger doesn't hold it";
    EXPECT_EQ(At({5, 5}), "OXYGEN_01");
    EXPECT_EQ(At({2, 2}), "FLOWER_01");
}

TEST_F(BoardTest, OlderSavesAndOtherSpellingsAreRead) {
    // Without a version the rows count from the bottom.
    Start(R"([{"BlockID": "OXYGEN_01", "GridPoint": {"x": 1, "y": 0}}, null,
              {"BlockID": "FLOWER_02", "Components": {"componentSaveData": {}}, "gridPoint": {"x": 2, "y": 9}}])");
    // Of ten rows counted from the bottom, 0 becomes 9 and 9 becomes 0. The null between the two
    // blocks is passed over.
    EXPECT_EQ(At({1, 9}), "OXYGEN_01");
    EXPECT_EQ(At({2, 0}), "FLOWER_02");
    SaveDataManager::Instance().SaveAll();
    // The ending marks the rows as turned. Without it the next start would turn them again and the
    // block would land in row 0.
    EXPECT_THAT(*SaveDataManager::Instance().GetString(key), testing::EndsWith("|1"));
    StartAgain();
    EXPECT_EQ(At({1, 9}), "OXYGEN_01");
}

TEST_F(BoardTest, WhatCantBeReadIsNeverWrittenOver) {
    // A text that breaks off, one that is no list, a mere number, and a list without a single
    // block in it.
    for (std::string broken : {"[{\"BlockID\": ", "{}|1", "5", "[7, \"x\"]|1"}) {
        Start(broken);
        EXPECT_FALSE(Grid().IsLoaded()) << broken;
        EXPECT_THAT(log.errors, ElementsAre(HasSubstr("MainInGame"))) << broken;
        log.errors.clear();
        // Gives the board something to save, so that an unchanged text shows that saving is really
        // held back.
        BlockFactory::CreateBlock("OXYGEN_01", {0, 0}, BlockAddCause::None);
        SaveDataManager::Instance().SaveAll();
        EXPECT_EQ(SaveDataManager::Instance().GetString(key), broken);
        events.reset();
        Restart();
    }
}

TEST_F(BoardTest, OneBlockThatCantBeReadClosesNoBoard) {
    const std::string text =
        R"([{"BlockID": 5}, {"BlockID": "OXYGEN_01", "GridPoint": {"x": 1, "y": 0}}, {"GridPoint": "no"}, 7]|1x)";
    Start(text);
    // Row 0 stays row 0, so "1x" is taken as version 1 and nothing is turned around.
    EXPECT_EQ(At({1, 0}), "OXYGEN_01");
    EXPECT_EQ(Map().Blocks().size(), 1u);
    // Several entries are bad, but only the first of them is reported.
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("[0].BlockID: ")));
    log.errors.clear();
    // Saving will replace the text with the blocks that could be read, so the whole original is
    // kept under another key.
    EXPECT_EQ(LocalPreferences::Instance().GetString(std::string(key) + ".damaged"), text);
    SaveDataManager::Instance().SaveAll();
    StartAgain();
    EXPECT_EQ(At({1, 0}), "OXYGEN_01");
}

TEST_F(BoardTest, BlocksGetAnotherPlaceIfTheirsIsTakenAndStaySavedIfThisVersionDoesntKnowThem) {
    Start(Saved({{"OF_A_LATER_VERSION", {0, 0}}, {"OXYGEN_01", {1, 1}}, {"OXYGEN_02", {1, 1}}, {"TOOL_01", {0, 12}}}));
    // The second block on 1,1 moves to a free cell beside it, and the tool from row 12, which a
    // board of ten rows doesn't have, goes to row 9.
    EXPECT_EQ(At({1, 0}), "OXYGEN_02");
    EXPECT_EQ(At({0, 9}), "TOOL_01");
    SaveDataManager::Instance().SaveAll();
    // The unknown block isn't on the board but is written back, which makes four.
    EXPECT_EQ(SavedBoard::Read(*SaveDataManager::Instance().GetString(key)).blocks.size(), 4u);
}

TEST_F(BoardTest, AnotherBoardTakesItsPlace) {
    Start(Saved({{"OXYGEN_01", {0, 0}}, {"OXYGEN_01", {1, 0}}}));
    Tap({0, 0});
    Touch(Phase::Down, Screen({1, 0}));
    Steps(2);
    // The board changes while one block is selected and a finger holds another. Both have to be
    // let go, and lifting the finger later mustn't bring the old block back.
    Grid().SetGrid(Saved({{"OXYGEN_01", {3, 3}}}));
    Steps(2);
    Touch(Phase::Up, Screen({2, 0}));
    Steps(2);
    EXPECT_EQ(Map().GetBlocks("OXYGEN_01").size(), 1u);
    EXPECT_FALSE(Grid().SelectBlock());
    Grid().SetGrid("");
    Steps(2);
    EXPECT_TRUE(Map().Blocks().empty());
    EXPECT_TRUE(Grid().IsLoaded()) << "an empty board is saved like any other";
}

TEST_F(BoardTest, MergesAreSavedAMomentLater) {
    Start(Saved({{"OXYGEN_01", {0, 0}}, {"OXYGEN_01", {1, 0}}, {"COIN_01", {2, 2}}}));
    Drag({0, 0}, {1, 0});
    Map().TryGetBlock({2, 2})->OnDoubleTap(); // too soon to be saved at once
    // Nothing calls SaveAll() here, so these 80 frames have to be enough for the board to save by
    // itself; StartAgain() drops the rest.
    Steps(80);
    StartAgain();
    EXPECT_EQ(At({1, 0}), "OXYGEN_02");
    EXPECT_EQ(Map().Blocks().size(), 1u);
}

TEST_F(BoardTest, ItGrowsByRowsAndScrolls) {
    // Three rows on top of ten make 13, the last of them row 12.
    SaveDataManager::Instance().SetString(std::string(key) + "_ExpandInfo", "3");
    Start(Saved({{"OXYGEN_01", {0, 12}}, {"FLOWER_01", {0, 0}}, {"BASKET_03", {3, 4}}}));
    EXPECT_EQ(Map().Rows(), 13);
    EXPECT_TRUE(Grid().IsInsideGridPoint({0, 9}));
    EXPECT_FALSE(Grid().IsInsideGridPoint({0, 10}));
    BlockFactory::CreateBlock("TOOL_01", {1, 11}, BlockAddCause::CreateBlock);
    EXPECT_TRUE(world->root.FindActive("InGameGridOutSideSign_Bottom")) << "a sign points to what comes out of view";
    Steps(100);
    EXPECT_FALSE(world->root.FindActive("InGameGridOutSideSign_Bottom"));
    // It comes to rest on whole rows.
    auto swipe = [&](GridPoint cell, float way) {
        // The starting point is kept, because the cells move under the finger as soon as the board
        // scrolls. The finger has gone the whole way by the fourth step and then rests, so the
        // board isn't flung when it lifts.
        const Vec2 from = Screen(cell);
        Touch(Phase::Down, from);
        for (int step = 1; step < 15; ++step) {
            Touch(Phase::Move, from + Vec2{0, way * std::min(float(step) / 4, 1.f)});
            Steps(1);
        }
        Touch(Phase::Up, from + Vec2{0, way});
        Steps(90);
    };
    swipe({3, 5}, 220);
    EXPECT_FALSE(Grid().IsInsideGridPoint({0, 1}));
    EXPECT_TRUE(Grid().IsInsideGridPoint({0, 2}));
    // The view has moved on by two rows, from 0 to 9 to 2 to 11, and its middle from row 5 to row
    // 7.
    EXPECT_EQ(Grid().CenterPoint(), (GridPoint{3, 7}));
    Drag({0, 12}, {3, 11});
    EXPECT_EQ(At({0, 12}), "OXYGEN_01") << "out of view";
    Map().TryGetBlock({3, 4})->moveState.Add(-1);
    swipe({3, 4}, -220);
    EXPECT_TRUE(Grid().IsInsideGridPoint({0, 0})) << "also by a block that can't be moved";
    EXPECT_EQ(Map().Blocks().size(), 4u) << "without a tap on it";

    // Half a cell below the middle of the last row in view, which is the lower edge of the board.
    const Vec2 lowerEdge = Screen({0, 9}) - (Screen({0, 8}) - Screen({0, 9})) / 2;
    Touch(Phase::Down, Screen({0, 0}));
    Touch(Phase::Move, lowerEdge);
    // A quarter of a second at the edge isn't enough to scroll; only the longer wait that follows
    // sets the board moving.
    Steps(15);
    EXPECT_TRUE(Grid().IsInsideGridPoint({0, 0})) << "it may be on its way to the bag";
    Steps(90);
    EXPECT_TRUE(Grid().IsInsideGridPoint({0, 12})) << "held at the edge, a block moves the board on";
    // Screen() is asked again because the cells have moved: row 9 is now well inside the view, so
    // the scrolling ends and row 11 can be reached.
    Touch(Phase::Move, Screen({0, 9}));
    Steps(60);
    Touch(Phase::Up, Screen({0, 11}));
    Steps(30);
    EXPECT_EQ(At({0, 11}), "FLOWER_01");

    auto& board = dynamic_cast<InGameGridExpand&>(Grid());
    board.RowExpandWithGoods();
    SaveDataManager::Instance().SaveAll();
    StartAgain();
    // The row that was just added has to survive saving and a new start: 13 + 1.
    EXPECT_EQ(Map().Rows(), 14);
}

TEST_F(BoardTest, NoSaveMakesItEndless) {
    for (auto rows : {"2000000000", "-7"}) {
        SaveDataManager::Instance().SetString(std::string(key) + "_ExpandInfo", rows);
        StartAgain();
        // Whatever number was saved, the board keeps at least its ten rows and doesn't grow
        // without limit.
        EXPECT_GE(Map().Rows(), 10);
        EXPECT_LT(Map().Rows(), 200);
        EXPECT_GE(Grid().GridRow(), 10);
    }
}

TEST_F(BoardTest, AFullBoardScrollsToo) {
    // A block lies on each of the 13 * 7 = 91 cells, so there is no empty one to begin a swipe on.
    SaveDataManager::Instance().SetString(std::string(key) + "_ExpandInfo", "3");
    Blocks full;
    for (int y = 0; y < 13; ++y)
        for (int x = 0; x < 7; ++x) full.push_back({"FLOWER_04", {x, y}});
    Start(Saved(full));
    // By the bar at its right edge.
    const Vec2 from = Screen({6, 1}) + Vec2{65, 0};
    Touch(Phase::Down, from);
    // The bar is pulled down slowly, two pixels at a time, until the view shows the last ten rows,
    // 3 to 12.
    for (int way = 0; way < 300; way += 2) {
        Touch(Phase::Move, from - Vec2{0, float(way)});
        Steps(2);
    }
    Touch(Phase::Up, from - Vec2{0, 300});
    Steps(60);
    EXPECT_TRUE(Grid().IsInsideGridPoint({0, 12}));
    EXPECT_FALSE(Grid().IsInsideGridPoint({0, 2}));
}

TEST_F(BoardTest, BoughtRowsAreThereAtOnce) {
    int bought = 1, offers = 0;
    // These have to be set before the board starts, as it asks for its rows while loading: with
    // one pack there are eleven, so the block in row 10 keeps its place.
    GridRowPacks::bought.SetForThisRun([&] { return bought; });
    GridRowPacks::next.SetForThisRun([&] { return bought < 3 ? "grid_row_" + std::to_string(bought + 1) : ""; });
    GridRowPacks::open.SetForThisRun([&] { ++offers; });
    Start(Saved({{"OXYGEN_01", {0, 10}}}));
    auto& board = dynamic_cast<InGameGridExpand&>(Grid());
    EXPECT_EQ(At({0, 10}), "OXYGEN_01");
    SceneObject& offer = *world->root.FindActive("ExpandButton")->Find("Content");
    EXPECT_TRUE(offer.Active());
    board.RowExpandWithInApp();
    EXPECT_EQ(offers, 0) << "its place is out of view";
    SceneObject& discount = *offer.Find("Discount");
    const DateTime begin = TimeManager::Instance().GetNow().AddDays(1);
    GridRowPacks::discount.SetForThisRun([=] { return Discount{30, begin, begin.AddDays(1)}; });
    // The discount begins in one day and lasts one: it is off now, on after the first day and off
    // again after the second.
    for (bool isOn : {false, true, false}) {
        EXPECT_EQ(discount.Active(), isOn) << "as long as it holds";
        PassDays(1);
    }
    // The number alone tells the board nothing; changed() does. Two more packs make 13 rows, and
    // as no next pack is named the offer disappears.
    bought = 3;
    GridRowPacks::changed();
    Steps(2);
    EXPECT_EQ(Map().Rows(), 13);
    EXPECT_FALSE(offer.Active()) << "nothing else is for sale";
    log.errors.clear(); // there are no pictures of the packs here
}

TEST_F(BoardTest, NothingMovesOnceThePlayerLeaves) {
    // Done by hand instead of with Start(), which would wait until the scene is ready; here the
    // player leaves while it is still loading.
    events.emplace(*world);
    SceneManager::Instance()->SceneLoad("InGame");
    Steps(1);
    Ref<InGameManagerMain> scene = GameManager::GetManager<InGameManagerMain>();
    EXPECT_TRUE(scene->InputBan());
    scene->GoOutGame();
    // The reference turns empty when the scene is gone, which ends the loop; until then input has
    // to stay banned in every frame.
    for (int step = 0; scene && step < 90; step++) {
        EXPECT_TRUE(scene->InputBan());
        Steps(1);
    }
    EXPECT_FALSE(scene);
}

TEST_F(BoardTest, DeliveriesTakeAllOrNothing) {
    Start(Saved({{"OXYGEN_01", {0, 0}}, {"OXYGEN_01", {1, 0}}, {"OXYGEN_01", {2, 0}}, {"TOOL_01", {3, 0}}}));
    EXPECT_EQ(BlockCountHelper::CountUsableBlocks("TOOL_01"), 1);
    // There is enough oxygen but only one tool, so nothing at all may be taken.
    EXPECT_FALSE(BlockCountHelper::TryConsumeBlocks({{"OXYGEN_01", 2}, {"TOOL_01", 2}}));
    EXPECT_EQ(Map().Blocks().size(), 4u);
    EXPECT_TRUE(BlockCountHelper::TryConsumeBlocks({{"OXYGEN_01", 2}, {"TOOL_01", 1}, {"", 5}}));
    Steps(30);
    // Counted among the objects of the scene, to see that the three delivered blocks are really
    // gone and not merely off the map.
    EXPECT_EQ(Grid().object->AllBelow<Block>().size(), 1u);
    EXPECT_EQ(BlockCountHelper::CountUsableBlocks("TOOL_01"), 0);

    // Of items each one in a stack counts.
    for (int stack : {3, 4})
        BlockFactory::CreateBlock("UNIVERSAL_MATERIAL_01", {stack, 5}, BlockAddCause::None)
            ->object->Get<ItemBlockComponent>()
            ->SetNestedCount(stack);
    // The stacks hold 3 + 4 = 7, one too few.
    EXPECT_FALSE(BlockCountHelper::TryConsumeBlocks({{"UNIVERSAL_MATERIAL_01", 8}}));
    // The stack of 3 is used up and its block disappears; the other 2 come from the stack of 4,
    // which keeps 2.
    EXPECT_TRUE(BlockCountHelper::TryConsumeBlocks({{"UNIVERSAL_MATERIAL_01", 5}}));
    EXPECT_EQ(At({3, 5}), "");
    EXPECT_EQ(Map().TryGetBlock({4, 5})->object->Get<ItemBlockComponent>()->NestedCount(), 2);
}

TEST_F(BoardTest, BlocksKnowWhetherEventsAskForThem) {
    std::vector<std::string> wanted{"TOOL_01"};
    EventTargetBlockListManager::sources->push_back([&] { return wanted; });
    Start(Saved({}));
    EXPECT_TRUE(WantedBlocks::isEventTarget("Main", "TOOL_01"));
    EXPECT_FALSE(WantedBlocks::isEventTarget("Main", "TOOL_02"));
    wanted = {"TOOL_02"};
    // The source gives its new answer only when asked, so the list has to be refreshed after
    // `wanted` changes.
    EventTargetBlockListManager::Instance()->Refresh();
    EXPECT_FALSE(WantedBlocks::isEventTarget("Main", "TOOL_01"));
    EXPECT_TRUE(WantedBlocks::isEventTarget("Main", "TOOL_02"));
}

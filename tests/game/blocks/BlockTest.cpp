/*
 * Checks how blocks behave on a bare board: merging, dragging, saving, uncovering, selling,
 * stacking and being discovered. A typical test places blocks with the fixture's helpers, acts on
 * them by drags, inspector buttons or direct calls, lets frames run, and then reads the map, the
 * counters of the blocks, the goods or the logged errors. The frames matter, because components
 * begin and end with them and flights need time. World height runs against the row numbers, so the
 * place {3, -3} is the cell {3, 3}.
 */
#include "tests/game/blocks/BlockTest.h"

#include "engine/scene/Layout.h"
#include "game/blocks/CollectionManager.h"
#include "game/blocks/components/ItemBlockComponent.h"
#include "game/blocks/components/MergeBlockComponent.h"
#include "game/blocks/components/SaleBlockComponent.h"
#include "game/economy/GoodsManager.h"

#include <fstream>

// The two classes live in a header that several test sources include, so they are registered here,
// once.
REGISTER(BareBoard)
REGISTER(BareInspector)

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Takes part in everything that the tests ask about.
class Witness : public BlockComponentBase, public IOnMerge {
    COMPONENT(Witness, BlockComponentBase)

public:
    // Shared by all witnesses and outliving them, so it can still be read after a witness is
    // destroyed. It also keeps what earlier ones told, which is why it is cleared before use.
    inline static std::vector<std::string> told;
    bool OnMerge(Block&, bool) override {
        told.push_back("merge");
        return false;
    }
    void Initialize() override {
        told.push_back("begins");
        // Far more than the count of 1 that a free block has, so the block can't be moved while
        // the witness is at work. The test expects the count to be 1 again once the witness has
        // ended.
        Lower(block->moveState, 100);
    }
    void Deinitialize() override { told.push_back("ends"); }
};
REGISTER(Witness)

TEST_F(BlockTest, AStateTellsOnlyWhenItBeginsOrEndsToBeAvailable) {
    std::vector<int> told;
    BlockState state(Put("FLOWER_01", {0, 0}));
    state.enableEvent.Add([&](Block&) { told.push_back(1); });
    state.disableEvent.Add([&](Block&) { told.push_back(0); });
    // The count starts at 0 and the state is available above 0. It runs 1, 2, 1, -100, -1, 0, 100,
    // 101, so it crosses that border at the first, the fourth and the seventh step only. Reaching
    // 0 from below is not yet enough.
    for (int by : {1, 1, -1, -101, 99, 1, 100, 1}) state.Add(by);
    EXPECT_THAT(told, ElementsAre(1, 0, 1));
}

TEST_F(BlockTest, ALaterTableMayGiveABlockAnotherBehaviour) {
    std::filesystem::create_directories(folder / "Blocks");
    // No block is described anew. FLOWER_01 stays as the fixture loaded it and only gets the
    // component record written next.
    std::ofstream(folder / "Blocks/BlockInfo.json") << "[]";
    std::ofstream(folder / "Blocks/GoodsBlockInfo.json")
        << R"({"FLOWER_01": {"$type": "GoodsBlockInfo", "goodsType": "Coin", "count": 3}})";
    BlockInfoManager::Instance().LoadTables({(folder / "Blocks").string()});
    Put("FLOWER_01", {0, 0}).OnDoubleTap();
    EXPECT_EQ(Goods(UserGoodsKind::Coin), 3);
}

TEST_F(BlockTest, ComponentsActInTheirOrderAndLeaveNothingBehind) {
    Block& block = Put("FLOWER_01", {0, 0});
    Witness::told.clear();
    Witness& witness = block.object->Add<Witness>();
    block.object->Add<MergeBlockComponent>(); // it has one, so this one goes
    EXPECT_THAT(Witness::told, IsEmpty()) << "it begins with its first frame";
    Frames(0.1);
    EXPECT_FALSE(block.moveState.IsAvailable());
    // Still 1, so the surplus component has left no share of its own in the count.
    EXPECT_EQ(block.mergeState.Count(), 1);
    // Called directly instead of by a drag, so the block stays and can be asked again after the
    // witness has gone.
    block.OnMerge(Put("FLOWER_02", {1, 0}), true);
    witness.Destroy();
    Frames(0.1);
    block.OnMerge(Put("FLOWER_02", {2, 0}), true);
    EXPECT_THAT(Witness::told, ElementsAre("begins", "merge", "ends"));
    // The 100 taken by the witness has been given back, though nobody but the component itself was
    // told to end.
    EXPECT_EQ(block.moveState.Count(), 1);
}

TEST_F(BlockTest, TwoOfTheSameBecomeTheNextWhereTheLowerOneStood) {
    // Held by Ref because both blocks are destroyed in the merge. The Refs then turn empty, which
    // is checked below; a plain reference would dangle.
    Ref<Block> dragged = &Put("FLOWER_05", {0, 0}), lower = &Put("FLOWER_05", {3, 3});
    std::string merged;
    // The cell is read inside the handler, not afterwards, to prove that the new block is already
    // on the map when listeners are called.
    board->map.mergeEvent.Add([&](GridPoint cell) { merged = At(cell); });
    Drag(*dragged, {3, -3});
    EXPECT_EQ(merged, "FLOWER_06") << "it stood there when the others heard of it";
    EXPECT_EQ(At({0, 0}), "");
    EXPECT_FALSE(dragged || lower);
    EXPECT_EQ(board->selected, board->map.TryGetBlock({3, 3}));
    EXPECT_EQ(board->map.GetBlocks("EXP_01").size(), 1u) << "from level 6 on";
    // Whatever scaling the merge shows has to be over by the time Drag returns.
    EXPECT_EQ(board->map.TryGetBlock({3, 3})->object->scale, (Vec2{1, 1}));
}

TEST_F(BlockTest, ABlockEndsWhereItsCellIsWhateverHappens) {
    struct Case {
        const char* name;
        Vec2 to;
        GridPoint end;
    };
    // The board rounds a place to the nearest cell: {0.3, 0.2} is still {0, 0}, and {2.2, -4} is
    // {2, 4}. A different block at the goal gives up its cell to the dragged one. The place {0,
    // -9} means row 9, which the map has but the board counts as out of view, so the block goes
    // home.
    for (auto& [name, to, end] : std::vector<Case>{{"home", {0.3f, 0.2f}, {0, 0}},
                                                   {"an empty cell", {2.2f, -4}, {2, 4}},
                                                   {"another block", {1, 0}, {1, 0}},
                                                   {"one that can't move", {4, 0}, {0, 0}},
                                                   {"beside the board", {-3, 0}, {0, 0}},
                                                   {"out of view", {0, -9}, {0, 0}}}) {
        SCOPED_TRACE(name);
        Block &block = Put("FLOWER_01", {0, 0}), &other = Put("FLOWER_02", {1, 0}), &fixed = Put("FLOWER_03", {4, 0});
        // Brings the count from 1 to 0, the highest value at which a block can't be moved.
        fixed.moveState.Subtract(1);
        Drag(block, to);
        EXPECT_EQ(block.GetGridPoint(), end);
        // All three are checked, since a drop may also push the block that was there to another
        // cell. They are then destroyed at once, so that the next case finds the same cells empty.
        for (Block* each : {&block, &other, &fixed}) {
            EXPECT_EQ(each->object->WorldPosition(), board->GridPointToWorldPosition(*each->GetGridPoint()));
            each->object->DestroyNow();
        }
    }
    EXPECT_THAT(board->map.Blocks(), IsEmpty());
}

TEST_F(BlockTest, ADragEndsEvenIfTheBlockIsHeldOrTakenAwayMeanwhile) {
    Block &held = Put("FLOWER_01", {0, 0}), &taken = Put("FLOWER_02", {1, 0});
    // Both blocks are picked up properly, then disturbed halfway: the first loses its right to
    // move, the second its cell.
    for (Block* block : {&held, &taken}) {
        Point(block->object->WorldPosition());
        block->OnDragStart();
        Point({5, -5});
        Frames(0.1);
        if (block == &held)
            block->moveState.Subtract(100);
        else
            block->DisconnectGrid();
        block->OnDragEnd();
        block->OnDragEnd(); // a second one does nothing
        // Taken right after the end of the drag. If the block still followed the finger or were
        // still flying, the later move and the half second of frames would show it.
        Vec2 place = block->object->WorldPosition();
        Point({2, -2});
        Frames(0.5);
        EXPECT_EQ(block->object->WorldPosition(), place);
        EXPECT_TRUE(block->UIRoot().IsActive());
    }
    EXPECT_EQ(held.object->WorldPosition(), (Vec2{0, 0}));
}

TEST_F(BlockTest, WhatTheSystemTakesFromTheFingerGoesHome) {
    Block &block = Put("FLOWER_01", {0, 0}), &like = Put("FLOWER_01", {1, 0});
    Point(block.object->WorldPosition());
    block.OnDragStart();
    // The finger rests on an equal block, so an ordinary end of the drag would merge the two.
    Point(like.object->WorldPosition());
    Frames(0.1);
    // The cancel is delivered before OnDragEnd, so the block must already know by then that this
    // is no drop.
    Input::Add(Input::Touch{Input::Touch::Phase::Cancel, 0, Input::Pointer()});
    Input::Next();
    InputActions::Send();
    block.OnDragEnd();
    Frames(0.8);
    EXPECT_EQ(At({0, 0}) + At({1, 0}), "FLOWER_01FLOWER_01");
}

TEST_F(BlockTest, ATapOnABlockThatStillFliesLeavesItOnItsCell) {
    // A short and a long flight, each caught at four moments, since the block may be grabbed
    // anywhere between its start and its cell.
    for (float from : {1.f, 6.f})
        for (double after : {0.05, 0.1, 0.15, 0.2}) {
            Block& flying =
                *BlockFactory::CreateBlockWithDelivery({from, -3}, "FLOWER_01", {0, 3}, BlockAddCause::None);
            Frames(after);
            // Rounds to {0, 3}, the cell the block is flying to, so the tap asks for no move,
            // wherever the block is drawn just then.
            Point({0.2f, -2.7f});
            flying.OnDragStart();
            Frames(0.05);
            flying.OnDragEnd();
            Frames(0.5);
            EXPECT_EQ(flying.GetGridPoint(), (GridPoint{0, 3})) << from << " " << after;
            flying.object->DestroyNow();
        }
}

TEST_F(BlockTest, NothingIsLostIfTheNextBlockDoesNotExist) {
    // This record lives only as long as the test body, while the world belongs to the fixture and
    // stays longer. That is why the board is destroyed by hand at the end.
    BlockInfo info;
    info.blockID = "Rose";
    auto merge = std::make_shared<MergeBlockInfo>();
    merge->component = "MergeBlockComponent";
    merge->nextBlockID = "NOWHERE";
    info.componentInfos.push_back(merge);
    for (int x : {0, 1}) {
        // Built from the layout and connected by hand, because the id is in no table that the
        // factory could look it up in.
        auto& block = *Layouts::Create("blocks/Block").Get<Block>();
        block.SetBlockInfo(info);
        ASSERT_TRUE(block.ConnectGrid(*board, GridPoint{x, 0}, false, BlockAddCause::None));
    }
    Frames(0.1);
    Drag(*board->map.TryGetBlock({0, 0}), {1, 0});
    // The new block can't be made, so neither of the two old ones may be used up. Exactly one
    // error names the missing id.
    EXPECT_EQ(board->map.Blocks().size(), 2u);
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("NOWHERE")));
    log.errors.clear();
    world->root.Find("Board")->DestroyNow(); // before the row
}

TEST_F(BlockTest, WhatCannotBePlacedIsReportedUnlessAProducerWasLate) {
    Put("FLOWER_01", {1, 2});
    auto create = [](const char* id, GridPoint cell, BlockAddCause cause) {
        return BlockFactory::CreateBlock(id, cell, cause, {DecoType::Seal, DecoType::Gift});
    };
    EXPECT_FALSE(create("FLOWER_01", {1, 2}, BlockAddCause::Merge));
    EXPECT_FALSE(create("FLOWER_01", {1, 2}, BlockAddCause::CreateBlock));
    EXPECT_FALSE(create("  ", {1, 3}, BlockAddCause::Merge));
    // Three failures, one report. A taken cell is an error after a merge but not for a producer,
    // whose cell may have been filled meanwhile, and a blank id is passed over silently. The
    // message lists the decorations in the order given.
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr(
                                "Grid Point : x : 1 / y : 2\nDeco Info : Seal, Gift\nInGameGrid.AddCause : Merge")));
    log.errors.clear();
}

TEST_F(BlockTest, ASavedBlockComesBackAsItWas) {
    Block& block = Put("FLOWER_03", {3, 7});
    const std::string id = block.UniqueID();
    BlockOnGridSaveData saved{*block.OnSave(), *block.GetGridPoint()};
    const std::string text = ToText(saved);
    // Compared as whole text, so a renamed or reordered field is noticed here before it makes
    // stored boards unreadable.
    EXPECT_EQ(text, R"({"BlockID":"FLOWER_03","QuestAndMaterialState":true,"QuestAndMaterialPriority":0,)"
                    R"("Components":{"Data":{"UniqueIDBlockComponent":")" +
                        id + R"("}},"GridPoint":{"x":3,"y":7}})");
    block.object->DestroyNow();

    auto older = Json::parse(text);
    // The older form differs in two names: the component data lies under "componentSaveData"
    // instead of "Data", and "gridPoint" begins with a small letter. Both forms have to be
    // readable.
    older["Components"] = {{"componentSaveData", older["Components"]["Data"]}};
    older["gridPoint"] = {{"x", 4}, {"y", 7}};
    older.erase("GridPoint");
    for (auto& [record, cell] : {std::pair(text, GridPoint{3, 7}), {older.dump(), GridPoint{4, 7}}}) {
        auto again = FromText<BlockOnGridSaveData>(record);
        // Saved data may name components that the block has no use for, or that are no real
        // behaviour. Neither entry may keep the block from coming back.
        again.Components.Data["FocusBlockComponent"] = "no cover, so it stays out";
        again.Components.Data["Component"] = "";
        Block* restored = BlockFactory::CreateBlock(again);
        ASSERT_TRUE(restored);
        Frames(0.1);
        EXPECT_EQ(restored->GetGridPoint(), cell);
        EXPECT_EQ(restored->UniqueID(), id);
    }
    BlockSaveData unknown;
    unknown.BlockID = "GONE_01";
    EXPECT_FALSE(BlockFactory::InstantiateBlock(unknown));
}

TEST_F(BlockTest, AMergeBesideItUncoversABlockStepByStep) {
    Block &sealed = Put("FLOWER_03", {2, 2}, {DecoType::Seal}), &far = Put("FLOWER_03", {5, 5}, {DecoType::Seal});
    bool wasFree = false;
    sealed.questAndMaterialState.enableEvent.Add([&](Block&) { wasFree = true; });
    // Makes a merge happen on the given cell. The second block waits in row 9, out of view and
    // away from the blocks under test.
    auto merge = [&](const char* id, GridPoint cell) {
        Put(id, {0, 9});
        Put(id, cell);
        Drag(*board->map.TryGetBlock({0, 9}), board->GridPointToWorldPosition(cell));
    };
    Drag(sealed, {3, -2});
    EXPECT_EQ(sealed.GetGridPoint(), (GridPoint{2, 2}));
    merge("FLOWER_01", {1, 1}); // only at its corner
    EXPECT_FALSE(sealed.mergeState.IsAvailable());
    merge("FLOWER_01", {2, 1});
    // The first step lets others merge into the block but doesn't let it move. Its cover is still
    // saved, and whoever waits for questAndMaterialState hears nothing yet.
    EXPECT_TRUE(sealed.mergeState.IsAvailable());
    EXPECT_FALSE(sealed.moveState.IsAvailable());
    EXPECT_TRUE(sealed.OnSave()->Components.Data.contains("HindranceDecoBlockComponent"));
    EXPECT_FALSE(far.mergeState.IsAvailable());
    EXPECT_FALSE(wasFree);

    // An equal block dropped on the half uncovered one merges with it. The result is a new block,
    // free to move and without the cover.
    Drag(Put("FLOWER_03", {4, 4}), {2, -2});
    ASSERT_EQ(At({2, 2}), "FLOWER_04");
    Block& made = *board->map.TryGetBlock({2, 2});
    EXPECT_TRUE(made.moveState.IsAvailable() && !made.decoState.IsAvailable());
}

TEST_F(BlockTest, TheInspectorShowsABlockUntilThatOneIsLeft) {
    Block &shown = Put("FLOWER_01", {0, 0}), &other = Put("FLOWER_02", {1, 0});
    shown.OnSelect();
    other.OnDeselect(); // a quick finger has dropped it into the bag before it was selected
    EXPECT_TRUE(inspector->IsConnectBlock(shown));
    shown.OnDeselect();
    EXPECT_FALSE(inspector->IsConnectBlock(shown));
}

TEST_F(BlockTest, ASoldBlockIsPaidOnceAndMayBeKeptAfterAll) {
    auto coins = [] { return Goods(UserGoodsKind::Coin); };
    Block &block = Put("FLOWER_04", {0, 0}), &other = Put("FLOWER_01", {1, 0});
    SaleBlockComponent& sale = *block.object->Get<SaleBlockComponent>();
    block.OnSelect();
    inspector->Press("Sale Button");
    // The sale is already made by the button, so confirming or asking once more must not pay a
    // second 11 coins.
    sale.Sell();
    sale.AskSale();
    EXPECT_EQ(coins(), 11);
    // A sold block isn't saved although it still stands there, so a board loaded now would not
    // bring it back after it was paid for.
    EXPECT_FALSE(block.OnSave());
    Drag(block, {3, -3});
    EXPECT_EQ(block.GetGridPoint(), (GridPoint{0, 0}));
    inspector->Press("Sale Cancel Button");
    EXPECT_EQ(coins(), 0);
    EXPECT_TRUE(block.OnSave());
    EXPECT_EQ(block.moveState.Count(), 1);

    inspector->Press("Sale Button");
    other.OnSelect(); // which ends it
    EXPECT_EQ(At({0, 0}), "") << "something else may go there at once";
    // The block has left the map but its object lives a little longer. Selecting and selling it in
    // that time must neither revive it nor pay again.
    Ref<Block> sold = &block;
    sold->OnSelect();
    sale.Sell();
    Frames(0.5);
    EXPECT_FALSE(sold);
    EXPECT_EQ(coins(), 11);

    other.OnSelect();
    inspector->Press("Sale Button");
    // Cancelling means paying the price back. With 0 coins that fails, and the block stays sold
    // but visible, until it is deselected and goes for good.
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 0);
    inspector->Press("Sale Cancel Button"); // the coins are spent, but he may fetch some
    EXPECT_FALSE(other.OnSave());
    EXPECT_FALSE(board->map.Blocks().empty());
    other.OnDeselect();
    Frames(0.5);
    EXPECT_THAT(board->map.Blocks(), IsEmpty());

    Block& left = Put("FLOWER_04", {0, 0});
    Put("FLOWER_01", {1, 0}).OnSelect();
    left.object->Get<SaleBlockComponent>()->Sell(); // confirmed too late to be kept
    EXPECT_EQ(At({0, 0}), "");
    EXPECT_EQ(coins(), 11);
    Block& parked = Put("FLOWER_04", {0, 0});
    // Without a cell there is nothing to sell, so the coins stay at the 11 paid for the block
    // before.
    parked.DisconnectGrid();
    parked.object->Get<SaleBlockComponent>()->Sell();
    EXPECT_EQ(coins(), 11);
}

TEST_F(BlockTest, ItemsStackAsFarAsTheyFit) {
    struct Case {
        int dragged, lower;
        int draggedAfter, lowerAfter; // none left: the block is gone
    };
    // A stack holds 99 at most. 3 + 4 gives 7 and uses up the dragged block; 60 + 50 is 110, so 11
    // stay behind; a full stack takes nothing from the 2.
    for (auto& its : std::vector<Case>{{3, 4, 0, 7}, {60, 50, 11, 99}, {2, 99, 2, 99}}) {
        Ref<Block> dragged = &Put("UNIVERSAL_MATERIAL_01", {0, 0});
        Block& lower = Put("UNIVERSAL_MATERIAL_01", {1, 0});
        auto count = [](Block& block) { return block.object->Get<ItemBlockComponent>(); };
        count(*dragged)->SetNestedCount(its.dragged);
        count(lower)->SetNestedCount(its.lower);
        Drag(*dragged, {1, 0});
        EXPECT_EQ(dragged ? count(*dragged)->NestedCount() : 0, its.draggedAfter);
        EXPECT_EQ(count(lower)->NestedCount(), its.lowerAfter);
        EXPECT_EQ(lower.object->Get<SaleBlockComponent>()->GetSalePrice(), 5 * its.lowerAfter);
        EXPECT_EQ(lower.OnSave()->Components.Data.at("ItemBlockComponent"), std::to_string(its.lowerAfter));
        Clear();
    }
}

TEST_F(BlockTest, ABlockIsDiscoveredOnceItIsSeenAndRewardedOnce) {
    CollectionManager collection;
    collection.Load();
    collection.Initialization();
    Put("FLOWER_01", {0, 0}, {DecoType::Hindrance});
    // Made without Put, which would run frames. Destroyed before its first frame, the block was
    // never seen and so isn't discovered.
    BlockFactory::CreateBlock("FLOWER_02", {1, 0}, BlockAddCause::None)->object->DestroyNow();
    Put("FLOWER_03", {1, 0});
    EXPECT_FALSE(collection.IsDiscovered("FLOWER_01") || collection.IsDiscovered("FLOWER_02"));
    EXPECT_FALSE(collection.TakeFirstReward("FLOWER_01"));
    EXPECT_TRUE(collection.TakeFirstReward("FLOWER_03"));
    collection.Save();
    // A second manager that knows only what was saved, as after a restart: the reward must still
    // count as taken.
    CollectionManager later;
    later.Load();
    EXPECT_FALSE(later.TakeFirstReward("FLOWER_03"));
    EXPECT_EQ(Goods(UserGoodsKind::Jewel), 1);
    // The manager ends with this test body but the board does not, so its listeners are removed
    // first.
    board->map.blockAddEvent.Clear();
}

TEST_F(BlockTest, TheMapFindsTheNearestCells) {
    GridMap map(3, 3);
    // Distance is counted in steps along rows and columns, and the cell itself is left out. So {1,
    // 1} is not within 1 of the corner, while 2 steps from the middle reach the 8 other cells.
    EXPECT_THAT(map.GetGridPointsInRange({0, 0}, 1), ElementsAre(GridPoint{1, 0}, GridPoint{0, 1}));
    EXPECT_EQ(map.GetGridPointsInRange({1, 1}, 2).size(), 8u);
    EXPECT_THAT(map.GetGridPointsInRange({1, 1}, 0), IsEmpty());
    EXPECT_THAT(map.GetGridPointsInRange({9, 9}, 2), IsEmpty());
    // This one does count the cell itself, and stops after the number asked for.
    // GetEmptyGridPoints leaves it out: 9 - 1 = 8, and with a fourth row 12 - 1 = 11.
    EXPECT_THAT(map.FindEmptyGridPoints({2, 2}, 2), ElementsAre(GridPoint{2, 2}, GridPoint{2, 1}));
    EXPECT_EQ(map.GetEmptyGridPoints({2, 2}, 99).size(), 8u);
    map.AddRow();
    EXPECT_EQ(map.GetEmptyGridPoints({2, 2}, 99).size(), 11u);
}

} // namespace

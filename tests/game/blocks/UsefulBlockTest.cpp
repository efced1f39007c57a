/*
 * Checks blocks that give, cost or wait for something: coins, work paid with energy, repairs,
 * chests, time locks and a fountain that has to be fed. Taking 100 from a state counter stands in
 * for a cover, and adding 100 lifts it. Reload carries a block through its saved text and back, so
 * tests that use it hold the block by pointer and take the new one each time. Tests of waits move
 * the clock or pause the block as the bag does, and then ask how many seconds are left.
 */
#include "engine/scene/Layout.h"
#include "engine/ui/Label.h"
#include "game/blocks/components/ConditionLockBlockComponent.h"
#include "game/blocks/components/SaleBlockComponent.h"
#include "game/blocks/components/TimedBlockComponents.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/ui/UIManager.h"
#include "tests/game/blocks/BlockTest.h"

namespace {

class UsefulBlockTest : public BlockTest {
protected:
    static void SetGoods(UserGoodsKind kind, int count) { GoodsManager::Instance().SetGoods(kind, count); }
    Block& Reload(Block& block) {
        // Record and cell are read before the block is destroyed, and the block has to stand on
        // the grid. References to the old block are dead afterwards; use the returned one.
        BlockOnGridSaveData saved{*block.OnSave(), *block.GetGridPoint()};
        block.object->DestroyNow();
        Block* again = BlockFactory::CreateBlock(FromText<BlockOnGridSaveData>(ToText(saved)));
        Frames(0.1);
        return *again;
    }
};

TEST_F(UsefulBlockTest, GoodsAreTakenOnce) {
    SetGoods(UserGoodsKind::Coin, 0);
    Block& coin = Put("COIN_01", {0, 0});
    coin.goodsBlockGetState.Subtract(100);
    coin.OnDoubleTap();
    EXPECT_EQ(Goods(UserGoodsKind::Coin), 0) << "it is covered";
    coin.goodsBlockGetState.Add(100);
    coin.OnDoubleTap();
    // The second tap comes in the same frame and must not pay again: this coin is worth 5 once.
    coin.OnDoubleTap();
    EXPECT_EQ(Goods(UserGoodsKind::Coin), 5);
    EXPECT_EQ(At({0, 0}), "");
}

TEST_F(UsefulBlockTest, WorkOnABlockIsKeptUntilItBecomesAnother) {
    SetGoods(UserGoodsKind::Energy, 2);
    int paid = 0;
    EnergyManager::paid.Add(board, [&] { ++paid; });
    Block* bramble = &Put("BRAMBLE_01", {0, 0});
    bramble->OnDoubleTap();
    bramble = &Reload(*bramble);
    bramble->OnDoubleTap();
    bramble->OnDoubleTap(); // there is no energy left
    EXPECT_EQ(At({0, 0}), "BRAMBLE_01");
    // Two steps were paid before, one of them ahead of the reload. The third completes the work,
    // and the tap without energy counted neither as work nor as a payment.
    SetGoods(UserGoodsKind::Energy, 1);
    bramble->OnDoubleTap();
    EXPECT_EQ(At({0, 0}), "FLOWER_04");
    EXPECT_EQ(paid, 3) << "missions count it";
}

TEST_F(UsefulBlockTest, WhatHasBeenTakenOutOfABlockIsNeitherSoldNorMerged) {
    Block& gate = Put("FLOWER_09", {0, 0});
    const int full = gate.object->Get<SaleBlockComponent>()->GetSalePrice();
    inspector->ConnectBlock(gate);
    gate.OnSelect();
    // Six of seven uses are gone, so a seventh of the price is left, rounded down, and the
    // inspector that is already open must show it too.
    for (int i = 0; i < 6; ++i) gate.OnDoubleTap();
    EXPECT_EQ(gate.object->Get<SaleBlockComponent>()->GetSalePrice(), full / 7);
    EXPECT_THAT(inspector->buttons.back()->GetBelow<Label>()->text, testing::EndsWith(std::to_string(full / 7)));

    Block &pig = Put("PIGGYBANK_01", {3, 8}), &other = Put("PIGGYBANK_01", {5, 8});
    for (int i = 0; i < 4; ++i) pig.OnDoubleTap(), other.OnDoubleTap();
    ASSERT_TRUE(other.OnMerge(pig, true));
    Frames(0.1);
    ASSERT_EQ(At({5, 8}), "PIGGYBANK_02");
    // A single tap empties the merged block, so it has taken over what was left and did not start
    // full.
    board->map.TryGetBlock({5, 8})->OnDoubleTap();
    Frames(0.1);
    EXPECT_EQ(At({5, 8}), "") << "there was one coin in each";
}

TEST_F(UsefulBlockTest, ABrokenBlockIsRepairedForJewels) {
    SetGoods(UserGoodsKind::Jewel, 59);
    Block& oven = Put("BROKEN_OVEN_01", {0, 0});
    oven.OnSelect();
    Layouts::Create("UIManager");
    inspector->Buy("Repair Button");
    EXPECT_EQ(At({0, 0}), "BROKEN_OVEN_01");
    // The price is 60. 130 would pay for two repairs, so the 70 left show that the second press
    // took nothing.
    SetGoods(UserGoodsKind::Jewel, 130);
    inspector->Buy("Repair Button");
    inspector->Buy("Repair Button"); // it is still there in the same frame
    EXPECT_EQ(At({0, 0}), "OVEN_03");
    EXPECT_EQ(Goods(UserGoodsKind::Jewel), 70);
}

TEST_F(UsefulBlockTest, AChestOpensWithTimeAndOnlyThenGivesSomething) {
    Block* chest = &Put("MARKET_BOX_01", {3, 3});
    chest->OnDoubleTap();
    EXPECT_EQ(board->map.Blocks().size(), 1u);
    chest->OnSelect();
    inspector->Press("Open Button");
    EXPECT_TRUE(BoxBlockComponent::HasOpeningBox());
    // The clock jumps ten days back while the chest is opening. The wait has to stay at about 60
    // seconds instead of growing by those days.
    clockAhead = TimeSpan::FromDays(-10);
    Pass(0);
    EXPECT_NEAR(chest->object->Get<BoxBlockComponent>()->GetWaitSeconds().value_or(0), 60, 2);
    Pass(50);
    chest = &Reload(*chest);
    EXPECT_TRUE(BoxBlockComponent::HasOpeningBox());
    Pass(11);
    EXPECT_FALSE(BoxBlockComponent::HasOpeningBox());
    EXPECT_FALSE(chest->mergeState.IsAvailable());
    Pass(5000);
    chest = &Reload(*chest);
    // The chest is open by now, and a clock set back further must not close it when it is loaded.
    clockAhead = TimeSpan::FromDays(-20);
    chest = &Reload(*chest);
    chest->OnDoubleTap();
    EXPECT_EQ(board->map.Blocks().size(), 2u);
}

TEST_F(UsefulBlockTest, ATimeLockStandsStillUnderACover) {
    Block& owl = Put("OWL_01", {3, 3}); // for an hour
    auto& lock = *owl.object->Get<TimeLockBlockComponent>();
    owl.waitState.Subtract(100);
    Pass(5000);
    owl.waitState.Add(100);
    EXPECT_NEAR(lock.GetWaitSeconds().value_or(0), 3600, 1);
    EXPECT_FALSE(owl.createBlockState.IsAvailable());
    Pass(3601);
    EXPECT_TRUE(owl.createBlockState.IsAvailable());
    // Exactly 1 and 0 show that the lock was lifted once; IsAvailable alone would not tell.
    EXPECT_EQ(owl.createBlockState.Count(), 1);
    EXPECT_EQ(owl.waitState.Count(), 0);
}

TEST_F(UsefulBlockTest, TheNextWholeJewelIsThePriceOfAWait) {
    // 301 seconds are a little over 5 minutes, at 2 each just above 10, so 11. An hour at 0.4 is
    // 24, but 0.4f is slightly more than 0.4, and that tiny excess must not be rounded up to 25.
    EXPECT_EQ(BlockWait::Jewels(301, 2), 11);
    EXPECT_EQ(BlockWait::Jewels(3600, 0.4f), 24);
    EXPECT_EQ(BlockWait::Jewels(3601, 0.4f), 25);
}

TEST_F(UsefulBlockTest, TimeStandsStillInTheBagAlsoAfterARestart) {
    for (const char* id : {"OWL_01", "MARKET_BOX_02", "BASKET_03"}) {
        SCOPED_TRACE(id);
        BlockOnGridSaveData usedUp{{id, true, 0, {}}, {3, 3}};
        // So many uses taken leave the basket empty, so that it is resting from the start.
        usedUp.Components.Data["CreateBlockComponent"] = "60";
        Block* block = BlockFactory::CreateBlock(usedUp);
        Frames(0.1);
        block->OnSelect();
        if (block->boxState.IsAvailable()) inspector->Press("Open Button");
        auto left = [&] { return block->object->Get<IWaitTimer>()->GetWaitSeconds().value_or(0); };
        const double before = left();
        EXPECT_GT(before, 100);

        block->DisconnectGrid();
        block->OnPause();
        const BlockSaveData saved = *block->OnSave();
        block->object->DestroyNow();
        // The block is nothing but its record now. These seconds may not count, and neither may
        // the 5000 spent in the bag afterwards.
        Pass(50);
        block = BlockFactory::InstantiateBlock(saved);
        block->OnPause(); // the bag does so before the block's first frame
        Pass(5000);
        block->OnResume();
        EXPECT_NEAR(left(), before, 1);
        block->object->DestroyNow();
    }
}

TEST_F(UsefulBlockTest, NobodyWaitsForLongerThanTheWholeTimeWhateverIsSaved) {
    struct Wait {
        const char *id, *component;
        double whole;
    };
    for (Wait each : {Wait{"OWL_01", "TimeLockBlockComponent", 3600}, {"MARKET_BOX_01", "BoxBlockComponent", 60}}) {
        for (const char* pause : {"null", "\"0001-01-01T00:00:00Z\"", "\"2026-03-02T08:59:59Z\""}) {
            SCOPED_TRACE(fmt::format("{} {}", each.id, pause));
            BlockOnGridSaveData saved{{each.id, true, 0, {}}, {3, 3}};
            // The end lies almost ten years after the start. Whether the pause is missing, long
            // before the start or 59 seconds after it, the wait is held to the whole time of the
            // block.
            saved.Components.Data[each.component] = fmt::format(
                R"({{"startTime": "2026-03-02T08:59:00Z", "endTime": "2036-01-01T00:00:00Z", "pauseTime": {}}})",
                pause);
            Block* block = BlockFactory::CreateBlock(saved);
            Frames(0.1);
            block->OnPause();
            block->OnResume();
            EXPECT_NEAR(block->object->Get<IWaitTimer>()->GetWaitSeconds().value_or(0), each.whole, 1);
            block->object->DestroyNow();
        }
    }
}

// The fountain asks for two CLEANING_TOOL_03 and one TOOL_03, and then for a minute.
class LockedBlockTest : public UsefulBlockTest {
protected:
    // False if it stays where it was.
    bool Feed(const std::string& id) {
        Block& food = Put(id, {0, 0});
        // Either of the two may know that they fit. The check comes first because the food may be
        // gone after the merge, and both answers have to agree.
        const bool fits = food.OnInteractionCheck(*fountain, food) || fountain->OnInteractionCheck(*fountain, food);
        const bool taken = fountain->OnMerge(food, true);
        EXPECT_EQ(fits, taken);
        EXPECT_EQ(At({0, 0}), taken ? "" : id);
        Frames(0.5);
        if (!taken) food.object->DestroyNow();
        return taken;
    }
    void FeedAll() {
        for (auto id : {"CLEANING_TOOL_03", "TOOL_03", "CLEANING_TOOL_03"}) EXPECT_TRUE(Feed(id));
    }
    std::string Counts() {
        std::string texts;
        for (auto& button : inspector->buttons)
            if (button)
                for (Label* label : button->AllBelow<Label>()) texts += label->text + " ";
        return texts;
    }

    Block* fountain = &Put("FOUNTAIN_01", {3, 3});
    ConditionLockBlockComponent& Lock() { return *fountain->object->Get<ConditionLockBlockComponent>(); }
};

TEST_F(LockedBlockTest, WorksOnceItHasWhatItAsksForAndSomeTimeHasPassed) {
    EXPECT_FALSE(Feed("TOOL_02"));
    EXPECT_TRUE(Feed("CLEANING_TOOL_03"));
    fountain = &Reload(*fountain);
    EXPECT_EQ(fountain->questAndMaterialPriority, -10);
    EXPECT_TRUE(Feed("CLEANING_TOOL_03"));
    // Two of two are in, so a third is refused though the fountain still waits for its TOOL_03.
    EXPECT_FALSE(Feed("CLEANING_TOOL_03"));
    EXPECT_EQ(Counts(), "<color=#FFE479>2/2 0/1 ");
    EXPECT_FALSE(Lock().GetWaitSeconds());
    EXPECT_TRUE(Feed("TOOL_03"));
    EXPECT_TRUE(fountain->waitState.IsAvailable());

    Pass(30);
    fountain = &Reload(*fountain);
    EXPECT_NEAR(Lock().GetWaitSeconds().value_or(0), 30, 3);
    EXPECT_FALSE(fountain->createBlockState.IsAvailable());
    Pass(31);
    // The second round sees the fountain after a reload. The counts must be the same, so loading
    // an opened one may not lift or take anything again.
    for (int time = 0; time < 2; ++time) { // open once, open for good
        EXPECT_EQ(fountain->createBlockState.Count(), 1);
        EXPECT_EQ(fountain->waitState.Count(), 0);
        EXPECT_EQ(fountain->mergeState.Count(), -1);
        fountain->OnSelect();
        EXPECT_EQ(Counts(), "");
        fountain = &Reload(*fountain);
    }
}

TEST_F(LockedBlockTest, NeitherTakesWhatIsCoveredNorAnythingUnderACover) {
    Block& wrapped = Put("TOOL_03", {1, 0}, {DecoType::Hindrance});
    EXPECT_FALSE(fountain->OnMerge(wrapped, true));
    fountain->conditionLockState.Subtract(100);
    EXPECT_FALSE(Feed("TOOL_03"));
    fountain->conditionLockState.Add(100);
    FeedAll();
    fountain->conditionLockState.Subtract(100);
    // All that it asked for is in, but under a cover it reports no wait.
    EXPECT_FALSE(Lock().GetWaitSeconds());
}

TEST_F(LockedBlockTest, ItsTimeStandsStillInTheBagAndCanBePaidFor) {
    FeedAll();
    fountain->OnPause();
    Pass(1000);
    EXPECT_FALSE(Lock().GetWaitSeconds());
    // This is more than the whole minute, and would open the fountain if it counted during a
    // pause.
    Lock().RemoveWaitSeconds(100);
    fountain->OnResume();
    EXPECT_FALSE(fountain->createBlockState.IsAvailable());
    SetGoods(UserGoodsKind::Jewel, 2); // for each minute
    fountain->OnSelect();
    Layouts::Create("UIManager");
    inspector->Press("Hurry Button");
    EXPECT_EQ(Goods(UserGoodsKind::Jewel), 2) << "he may have wanted something else";
    inspector->Buy("Hurry Button");
    EXPECT_EQ(Goods(UserGoodsKind::Jewel), 0);
    EXPECT_TRUE(fountain->createBlockState.IsAvailable());
}

} // namespace

/*
 * Taps blocks that make other blocks and checks what that costs, when they run out, and how they
 * rest and fill up again. Use clears away the products after each tap, so that a producer can be
 * emptied without filling the board, and Uses reads from the table how many taps that takes.
 * Energy starts at 100 and is set again where a test needs another amount. Rests are checked by
 * moving the clock, also across a save and a pause.
 */
#include "engine/scene/Layout.h"
#include "game/blocks/components/CreateBlockRechargeComponents.h"
#include "game/blocks/components/DecoBlockComponents.h"
#include "game/core/UserInfoSaveData.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "tests/game/blocks/BlockTest.h"

namespace {

class ProducerTest : public BlockTest {
protected:
    ProducerTest() { SetEnergy(100); }

    static void SetEnergy(int count) { GoodsManager::Instance().SetGoods(UserGoodsKind::Energy, count); }
    static int Energy() { return Goods(UserGoodsKind::Energy); }
    size_t Count() { return board->map.Blocks().size(); }
    static int Uses(const Block& producer) {
        return producer.GetBlockInfo().FindComponentInfo<CreateBlockInfo>()->createCount;
    }
    // Taps as often, and takes away what comes of it.
    void Use(Block& producer, int times) {
        for (int i = 0; i < times; i++) {
            producer.OnDoubleTap();
            // A copy, since destroying a block changes the list that is being walked.
            for (auto& [cell, made] : std::vector(board->map.Blocks()))
                if (made != &producer) made->object->DestroyNow();
        }
    }
};

TEST_F(ProducerTest, ATapMakesABlockBesideItForEnergy) {
    Block& basket = Put("BASKET_03", {3, 3});
    basket.OnDoubleTap();
    EXPECT_EQ(Count(), 2u);
    // The block may land in any of the four cells, so their names are joined and one that is not
    // empty is enough.
    EXPECT_NE(At({3, 2}) + At({2, 3}) + At({4, 3}) + At({3, 4}), "");
    EXPECT_EQ(Energy(), 99);
    EXPECT_EQ(UserInfoSaveData::Instance().GetEnergyTotalUse(), 1);

    SetEnergy(0);
    basket.OnDoubleTap();
    EXPECT_EQ(Count(), 2u);
    EnergyManager::Instance()->AddInfinityTime(60);
    EnergyManager::Instance()->FlushInfinityTime();
    basket.OnDoubleTap();
    EXPECT_EQ(Count(), 3u);
    // A tap in endless time costs nothing, yet is counted as energy used: one paid tap and this
    // one make 2.
    EXPECT_EQ(UserInfoSaveData::Instance().GetEnergyTotalUse(), 2);

    basket.createBlockState.Subtract(100); // something covers it
    basket.OnDoubleTap();
    EXPECT_EQ(Count(), 3u);
}

TEST_F(ProducerTest, OneOfFiftyIsBornInCobwebs) {
    Block& box = Put("TOOL_BOX_06", {3, 3});
    int covered = 0;
    for (int i = 0; i < 50; ++i) {
        box.OnDoubleTap();
        for (auto& [cell, made] : std::vector(board->map.Blocks())) {
            if (made == &box) continue;
            const bool isCovered = made->object->Get<HindranceDecoBlockComponent>();
            // The cover goes with one product, TOOL_03, and must not appear on another.
            EXPECT_EQ(isCovered, made->ID() == "TOOL_03");
            covered += isCovered;
            made->object->DestroyNow();
        }
    }
    EXPECT_EQ(covered, 1);
}

TEST_F(ProducerTest, AFullBoardCostsNothing) {
    Block& basket = Put("BASKET_03", {3, 3});
    // When i is 24 the cell is {3, 3}, where the basket already stands, so the returned block is
    // not relied on.
    for (int i = 0; i < 70; i++) BlockFactory::CreateBlock("FLOWER_01", {i % 7, i / 7}, BlockAddCause::CreateBlock);
    basket.OnDoubleTap();
    EXPECT_EQ(Energy(), 100);
}

TEST_F(ProducerTest, AUsedUpOneRestsAndIsFullAgainAlsoAfterARestart) {
    Block& basket = Put("BASKET_03", {3, 3});
    Use(basket, Uses(basket) - 1);
    EXPECT_FALSE(basket.waitState.IsAvailable());
    // One use is left, so of these three taps the first is paid for and the other two must cost
    // nothing.
    Use(basket, 3);
    EXPECT_EQ(Energy(), 100 - Uses(basket));
    EXPECT_TRUE(basket.waitState.IsAvailable());
    BlockOnGridSaveData saved{*basket.OnSave(), {3, 3}};
    basket.object->DestroyNow();

    Block& again = *BlockFactory::CreateBlock(FromText<BlockOnGridSaveData>(ToText(saved)));
    Pass(100);
    auto& its = *again.object->Get<CreateBlockRechargeComponent>();
    // The whole rest is 180 seconds, of which 100 have passed.
    EXPECT_NEAR(its.GetWaitSeconds().value_or(0), 80, 1);
    again.OnPause(); // in the bag
    // Neither this nor the 1000 seconds may count during the pause. After it 80 are left again,
    // then 80 - 70 = 10, and 11 seconds end the rest.
    its.RemoveWaitSeconds(70);
    Pass(1000);
    EXPECT_FALSE(its.CanCreateBlock());
    again.OnResume();
    EXPECT_NEAR(its.GetWaitSeconds().value_or(0), 80, 1);
    its.RemoveWaitSeconds(70);
    Pass(11);
    EXPECT_TRUE(its.CanCreateBlock());
    EXPECT_FALSE(again.waitState.IsAvailable());
}

TEST_F(ProducerTest, TheFirstRestCanBeEndedForNothingLaterOnesForJewels) {
    GoodsManager::Instance().SetGoods(UserGoodsKind::Jewel, 5);
    Layouts::Create("UIManager");
    std::string spent;
    // Only spending is collected, so the free recharge must leave no trace in the text and the
    // three jewels give its single entry.
    AppEventLog::sent.Add(board, [&](auto& event, auto& item, auto& details) {
        if (event == "SPEND_GOODS") spent += item + ToText(details);
    });
    Block& basket = Put("BASKET_03", {3, 3});
    for (auto button : {"Free Recharge Button", "Hurry Button"}) {
        SetEnergy(100);
        Use(basket, Uses(basket));
        basket.OnSelect();
        inspector->Buy(button);
        Frames(0.1);
        EXPECT_TRUE(basket.object->Get<CreateBlockComponent>()->CanCreateBlock()) << button;
    }
    EXPECT_EQ(Goods(UserGoodsKind::Jewel), 2) << "3 minutes at 1 a minute";
    EXPECT_EQ(spent, R"(BLOCK_RECHARGE_INSTANT{"goods":"Jewel","val":3})");

    GoodsManager::Instance().SetGoods(UserGoodsKind::Jewel, 5);
    auto askToHurry = [&] {
        SetEnergy(100);
        Use(basket, Uses(basket));
        basket.OnSelect();
        inspector->Press("Hurry Button");
        // A Ref, as the popup may be closed and destroyed before the caller looks at it again.
        return Ref(UIManager::Instance()->GetTopPopup());
    };
    auto question = askToHurry();
    // 180 - 125 leaves 55 seconds, which is one started minute and costs 1 of the 5 jewels.
    Pass(125);
    question->object->Find("Panel/Body/Buttons/OK")->Get<Button>()->click();
    EXPECT_EQ(Goods(UserGoodsKind::Jewel), 4) << "the price has fallen while he read";
    Frames(1);
    question = askToHurry();
    Pass(200);
    EXPECT_TRUE(!question || question->IsClosing()) << "there is nothing left to hurry";
}

TEST_F(ProducerTest, SingleUsesComeBackWithTime) {
    Block& basket = Put("BASKET_03", {3, 3}); // one in 8 seconds
    auto used = [&] { return basket.OnSave()->Components.Read<int>("CreateBlockComponent"); };
    Use(basket, 5);
    Frames(0.1);
    EXPECT_EQ(used(), 5);
    // 17 seconds hold two whole spans of 8, so 5 used become 3, and the odd second gives nothing.
    now += TimeSpan::FromSeconds(17);
    Frames(8.5);
    EXPECT_EQ(used(), 3);
}

TEST_F(ProducerTest, ATableWithSmallerNumbersTakesNothingAway) {
    auto load = [this](const std::string& id, GridPoint cell, const char* component, int value) -> Block& {
        Block* block = BlockFactory::CreateBlock({{id, true, 0, {{{component, std::to_string(value)}}}}, cell});
        Frames(0.1);
        return *block;
    };
    // The saved number is that of uses already taken, and here it equals all that the table
    // allows. The second piggy bank, in the far corner, is put there just to read that number.
    Ref<Block> parcel = &load("PIGGYBANK_01", {0, 0}, "CreateBlockComponent", Uses(Put("PIGGYBANK_01", {6, 9})));
    EXPECT_TRUE(parcel->object->Get<CreateBlockComponent>()->CanCreateBlock()) << "or it would stay for ever";
    Use(*parcel, 1);
    Frames(0.1);
    EXPECT_FALSE(parcel);

    Block& jokers = load("WILDCARD_01", {1, 1}, "ItemBlockComponent", 30);
    EXPECT_EQ(jokers.OnSave()->Components.Read<int>("ItemBlockComponent"), 30);
}

TEST_F(ProducerTest, OneThatWorksByItselfFillsTheCellsAroundIt) {
    const BlockInfo* hive = nullptr;
    // Three cells touch the corner and one of them is filled a second time, which makes four
    // products in all. A hive with fewer uses could not pass.
    for (auto& info : BlockInfoManager::Instance().GetBlockInfos())
        if (auto its = info.FindComponentInfo<CreateBlockInfo>(); its && its->createType == CreateType::Auto)
            if (its->createCount >= 4) hive = &info;
    ASSERT_TRUE(hive);
    Put(hive->blockID, {0, 0});
    EXPECT_EQ(Count(), 4u) << "in its corner";
    board->map.TryGetBlock({1, 1})->object->DestroyNow();
    Frames(0.1);
    EXPECT_NE(At({1, 1}), "");
}

TEST_F(ProducerTest, SomeAreGoneOrBecomeAnotherAtTheirEnd) {
    Ref<Block> flower = &Put("FLOWER_09", {3, 3});
    Use(*flower, 7);
    Frames(0.1);
    EXPECT_FALSE(flower);

    Block& nest = Put("NEST_03", {3, 3});
    for (int i = 0; i < 3; i++) {
        Use(nest, Uses(nest));
        Pass(301);
        EXPECT_EQ(At({3, 3}), "NEST_03");
    }
    SetEnergy(100);
    Use(nest, Uses(nest) - 1);
    // Use would clear away whatever stands in place of the nest, so the last tap is made directly.
    nest.OnDoubleTap();
    Frames(0.1);
    EXPECT_EQ(At({3, 3}), "NEST_04");
}

TEST_F(ProducerTest, AnUnreadableSaveIsAFreshProducer) {
    BlockOnGridSaveData saved{{"BASKET_03", true, 0, {}}, {3, 3}};
    // Neither text is a state its component can use. The block has to start afresh and leave an
    // error in the log, which is emptied at the end because it was expected.
    saved.Components.Data = {{"CreateBlockComponent", "x\n{"}, {"CreateBlockRechargeComponent", "7"}};
    Block* basket = BlockFactory::CreateBlock(saved);
    Frames(0.1);
    EXPECT_TRUE(basket->object->Get<CreateBlockComponent>()->CanCreateBlock());
    EXPECT_FALSE(log.errors.empty());
    log.errors.clear();
}

} // namespace

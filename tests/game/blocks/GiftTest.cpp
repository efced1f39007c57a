/*
 * Checks gift wraps around blocks: how rarely merging brings one, how a film or jewels open it,
 * and what becomes of it when its time runs out. The fixture replaces the film service with one
 * that is ready and reports a film as watched at once, so the test that needs a film still running
 * puts its own answer in place. Gifts come either from real merges or from Wrap, and the tests
 * then move the clock and look at the wrap, the block's states and the jewels.
 */
#include "engine/scene/Layout.h"
#include "game/blocks/components/GiftBlockComponents.h"
#include "game/economy/GoodsManager.h"
#include "game/platform/RewardVideo.h"
#include "tests/game/blocks/BlockTest.h"

namespace {

class GiftTest : public BlockTest {
protected:
    GiftTest() {
        RewardVideo::isReady.SetForThisRun([] { return true; });
        RewardVideo::show.SetForThisRun([](auto&) {
            Answer<bool> watched;
            watched.Give(true);
            return watched;
        });
    }
    // Merges until there is a gift, or it is clear that none will come. True if there is one more.
    bool MergeForGift() {
        const int before = GiftDecoBlockComponent::GiftDecoCount();
        for (int i = 0; i < 300 && GiftDecoBlockComponent::GiftDecoCount() == before; ++i) {
            // Plain results of earlier merges are cleared so that they do not fill the board.
            // Wrapped ones stay, because their number is what is being tested.
            for (Block* block : board->map.GetBlocks("FLOWER_05"))
                if (!block->object->Get<GiftDecoBlockComponent>()) block->object->DestroyNow();
            Block &below = *BlockFactory::CreateBlock("FLOWER_04", {0, 0}, BlockAddCause::None),
                  &dropped = *BlockFactory::CreateBlock("FLOWER_04", {6, 9}, BlockAddCause::None);
            Frames(0.02);
            below.OnMerge(dropped, true);
            Frames(0.02);
        }
        return GiftDecoBlockComponent::GiftDecoCount() > before;
    }
    Block& Wrap(GridPoint cell, int jewels, bool film) {
        // CreateBlock is used and not Put, since a gift without a record opens by itself once
        // frames run. The record has to be there before the first one.
        Block& block = *BlockFactory::CreateBlock("FLOWER_05", cell, BlockAddCause::None, {DecoType::Gift});
        block.object->Get<GiftDecoBlockComponent>()->SetGiftDecoInfo({CountdownTimer(90), jewels, film});
        Frames(0.1);
        return block;
    }
    static int Jewels() { return Goods(UserGoodsKind::Jewel); }
    static bool IsWrapped(Block& block) { return block.object->Get<GiftDecoBlockComponent>(); }
};

TEST_F(GiftTest, GiftsAreFewAndFarBetween) {
    Features::isQuestCleared.SetForThisRun([](auto&) { return false; });
    EXPECT_FALSE(MergeForGift());
    Features::isQuestCleared.SetForThisRun([](auto& quest) { return quest == "Q_001_20"; });
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(MergeForGift());
        EXPECT_FALSE(MergeForGift()) << "so soon after the last one";
        now += TimeSpan::FromSeconds(10);
    }
    // Ten seconds were enough for another gift in the rounds before, so here it is the number of
    // gifts that holds it back.
    EXPECT_FALSE(MergeForGift()) << "there are three already";
}

TEST_F(GiftTest, FilmsOpenFiveADay) {
    auto& gifts = GiftDecoUserData::Instance();
    for (int i = 0; i < 5; ++i) {
        EXPECT_FALSE(gifts.IsAdLimitReached());
        Block& gift = Wrap({i, 0}, 0, true);
        gift.OnSelect();
        inspector->Press("Film Button");
        Frames(0.5);
        EXPECT_FALSE(IsWrapped(gift));
        // A count of 1 shows that the wrap gave back its hold once; twice would make it 2.
        EXPECT_EQ(gift.mergeState.Count(), 1);
    }
    EXPECT_TRUE(gifts.IsAdLimitReached());
    now += TimeSpan::FromSeconds(24 * 60 * 60);
    EXPECT_FALSE(gifts.IsAdLimitReached());
}

TEST_F(GiftTest, ItsTimeStandsStillDuringAFilmThatMayBeLeft) {
    Layouts::Create("UIManager");
    Answer<bool> film;
    RewardVideo::show.SetForThisRun([&](auto&) { return film; });
    Block& gift = Wrap({2, 2}, 4, true);
    gift.OnSelect();
    inspector->Press("Film Button");
    // The countdown is 90 seconds, so without the halt the gift would be a coin by now.
    Pass(200);
    GoodsManager::Instance().SetGoods(UserGoodsKind::Jewel, 10);
    inspector->Buy("Jewel Button");
    EXPECT_EQ(Jewels(), 10);
    film.Give(false);
    Frames(0.1);
    EXPECT_TRUE(IsWrapped(gift));
    inspector->Buy("Jewel Button");
    EXPECT_EQ(Jewels(), 6);
    EXPECT_FALSE(IsWrapped(gift));
    EXPECT_TRUE(gift.questAndMaterialState.IsAvailable());
}

TEST_F(GiftTest, AfterItsTimeItIsACoinAlsoWhenTheGameWasClosed) {
    Block& gift = Wrap({2, 2}, 4, true);
    EXPECT_FALSE(gift.mergeState.IsAvailable() || gift.useInventoryState.IsAvailable());
    Drag(gift, {4, -4});
    EXPECT_EQ(At({4, 4}), "FLOWER_05");
    // The record is taken while the gift is still wrapped, and gets another cell. So one gift
    // expires on the board and its copy expires while it is only saved.
    BlockOnGridSaveData saved{*gift.OnSave(), {0, 0}};
    Pass(91);
    EXPECT_EQ(At({4, 4}), "COIN_01");
    ASSERT_TRUE(BlockFactory::CreateBlock(saved));
    Frames(0.5);
    EXPECT_EQ(At({0, 0}), "COIN_01");
    EXPECT_EQ(GiftDecoBlockComponent::GiftDecoCount(), 0);
}

TEST_F(GiftTest, OneWithoutItsRecordOpensByItself) {
    Block& block = Put("FLOWER_05", {1, 1}, {DecoType::Gift});
    EXPECT_FALSE(IsWrapped(block));
    EXPECT_TRUE(block.mergeState.IsAvailable());
}

} // namespace

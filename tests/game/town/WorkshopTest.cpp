/*
 * Runs the town's workshops on a clock that the tests move: creaters that yield a block after a
 * time, and changers that turn two blocks from the board into a product. Finished blocks go into
 * the "Main" box, which several checks read. A test starts with chosen blocks, then takes, hurries
 * or buys places, and may kill the game to see what the saves kept. Others load saves written by
 * hand, or check the tables themselves.
 */
#include "game/blocks/BlockInfoManager.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/GameManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/town/workshops/BlockChangerManager.h"
#include "game/town/workshops/BlockCreaterManager.h"
#include "tests/game/board/BoardTest.h"

using testing::ElementsAre;

namespace {

// The player stands before his board at the end of the story, when all workshops are open.
class WorkshopTest : public BoardTest {
protected:
    void StartWith(const Blocks& blocks) {
        Start(Saved(blocks));
        QuestManager::Instance().JumpTo("");
        Creaters().Load();
        Changers().Load();
    }
    // Saves nothing itself: what isn't in the saves by now, through the test or the code it
    // checks, is gone afterwards.
    void Kill() {
        StartAgain();
        Creaters().Load();
        Changers().Load();
    }
    void Pass(double seconds) { now += TimeSpan::FromSeconds(seconds); }

    static BlockCreaterManager& Creaters() { return BlockCreaterManager::Instance(); }
    static BlockChangerManager& Changers() { return BlockChangerManager::Instance(); }
    static const BlockChangerInfo& Bakery() { return Changers().GetBlockChangerInfos().at(0); }
    static const BlockChangerRecipeInfo& Rolls() { return *Changers().GetRecipeInfos(Bakery()).at(0); }
    static int SalePrice(const std::string& blockID) {
        return BlockInfoManager::Instance().GetBlockInfo(blockID)->GetComponentInfo<SaleBlockInfo>()->price;
    }
    static std::vector<std::string> Box() { return RewardBlockBox::GetInstance("Main").GetBlockIDs(); }
};

TEST_F(WorkshopTest, ACreaterGivesEachBlockOnce) {
    StartWith({});
    RewardBlockBox::GetInstance("Main").Clear();
    auto well = [&]() -> auto& { return Creaters().GetBlockCreaterInfos().at(1); };
    EXPECT_TRUE(Creaters().ReceiveBlock(well())) << "the first one waits for the player";
    EXPECT_FALSE(Creaters().ReceiveBlock(well()));
    Creaters().Save();
    SaveDataManager::Instance().SaveAll();
    Kill();
    EXPECT_THAT(Box(), ElementsAre("WELL_WATER"));
    EXPECT_FALSE(Creaters().ReceiveBlock(well()));
    Pass(well().createTime + 1);
    EXPECT_TRUE(Creaters().ReceiveBlock(well()));
    EXPECT_FALSE(Creaters().ReceiveBlock(well()));
    EXPECT_TRUE(Creaters().ReduceTime(well(), 60));
    // 60 seconds were taken off, and createTime - 59 more pass: together one second over the whole
    // time, so the block is ready. It isn't fetched, which is why the box holds two.
    Pass(well().createTime - 59);
    EXPECT_FALSE(Creaters().ReduceTime(well(), 60)) << "there is nothing left to hurry";
    EXPECT_EQ(Box().size(), 2u);
}

TEST_F(WorkshopTest, WhatHeHasSeenIsNoNewsOnHisOtherPhone) {
    StartWith({});
    EXPECT_TRUE(Rolls().IsNew());
    Rolls().MarkSeen();
    SaveDataManager::Instance().SaveAll();
    const auto town = SaveDataManager::Instance().GetAll();
    // With the folder gone, the mark can come back only by way of the copy in town.
    std::filesystem::remove_all(folder);
    Kill();
    SaveDataManager::Instance().ReplaceAll(town, 1);
    EXPECT_FALSE(Rolls().IsNew());
}

TEST_F(WorkshopTest, AWorkbenchTakesOneAfterTheOther) {
    StartWith({{"BREAD_03", {0, 0}}, {"WATER_03", {1, 0}}, {"BREAD_03", {2, 0}}, {"WATER_03", {3, 0}}});
    RewardBlockBox::GetInstance("Main").Clear();
    EXPECT_TRUE(Changers().StartChange(Bakery(), Rolls()));
    EXPECT_FALSE(Changers().StartChange(Bakery(), Rolls())) << "there is one place";
    EXPECT_EQ(BlockCountHelper::CountUsableBlocks("BREAD_03"), 1);

    GoodsManager::Instance().AddGoods(UserGoodsKind::Jewel, 100);
    EXPECT_TRUE(Changers().BuySlot(Bakery()));
    EXPECT_TRUE(Changers().StartChange(Bakery(), Rolls()));
    EXPECT_EQ(BlockCountHelper::CountUsableBlocks("BREAD_03"), 0);
    EXPECT_FALSE(Changers().ReceiveBlock(Bakery(), 0));
    Pass(Rolls().changeTime - 100);
    // 100 seconds were left of the first batch. It is done now, and the second, which starts where
    // the first ends, moves up by those 100 and not by 600.
    EXPECT_TRUE(Changers().ReduceTime(Bakery(), 0, 600)) << "takes the next one along, by what was left";
    EXPECT_FALSE(Changers().ReceiveBlock(Bakery(), 1)) << "it has only begun";
    EXPECT_TRUE(Changers().ReceiveBlock(Bakery(), 0));
    Pass(Rolls().changeTime);
    EXPECT_TRUE(Changers().ReceiveBlock(Bakery(), 0));
    EXPECT_FALSE(Changers().ReceiveBlock(Bakery(), 0));
    EXPECT_THAT(Box(), ElementsAre("BAKERY_ROLLS", "BAKERY_ROLLS"));
}

TEST_F(WorkshopTest, WhatWaitsForItsTurnStillDoesAfterAKill) {
    StartWith({{"BREAD_03", {0, 0}}, {"WATER_03", {1, 0}}, {"BREAD_03", {2, 0}}, {"WATER_03", {3, 0}}});
    GoodsManager::Instance().AddGoods(UserGoodsKind::Jewel, 100);
    EXPECT_TRUE(Changers().BuySlot(Bakery()));
    EXPECT_TRUE(Changers().StartChange(Bakery(), Rolls()));
    EXPECT_TRUE(Changers().StartChange(Bakery(), Rolls()));
    Changers().Save();
    SaveDataManager::Instance().SaveAll();
    Kill();
    // The first is done and the second, which waited for it, has run for one second. The
    // changeTime that passes below is then enough for it.
    Pass(Rolls().changeTime + 1);
    EXPECT_FALSE(Changers().ReceiveBlock(Bakery(), 1));
    EXPECT_TRUE(Changers().ReceiveBlock(Bakery(), 0));
    Pass(Rolls().changeTime);
    EXPECT_TRUE(Changers().ReceiveBlock(Bakery(), 0));
}

TEST_F(WorkshopTest, WhateverHappensEachBatchIsDeliveredOnce) {
    Blocks blocks;
    // Six pairs of bread and water make six batches, and that 6 is what the sums below are
    // measured by.
    for (int i = 0; i < 6; ++i) blocks.insert(blocks.end(), {{"BREAD_03", {i, 0}}, {"WATER_03", {i, 1}}});
    StartWith(blocks);
    RewardBlockBox::GetInstance("Main").Clear();
    // A fixed seed, so that a failing step can be run again as it was.
    Random chance(7);
    for (int step = 0; step < 300; ++step) {
        // May name a place beyond the three there are in the end. Calls that are refused belong to
        // the test, so their results are ignored.
        const size_t place = size_t(chance.Range(0, 4));
        switch (chance.Range(0, 6)) {
            case 0:
                Changers().StartChange(Bakery(), Rolls());
                break;
            case 1:
                Changers().ReceiveBlock(Bakery(), place);
                break;
            case 2:
                Changers().ReduceTime(Bakery(), place, 100);
                break;
            case 3:
                Changers().BuySlot(Bakery());
                break;
            case 4:
                Pass(chance.Range(0, 300));
                break;
            case 5:
                // Up to 25 hours ahead or behind, as a wrong clock must neither lose nor double a
                // batch.
                clockAhead = TimeSpan::FromSeconds(chance.Range(-90000, 90000));
                break;
        }
        // Steps 20, 70, 120 and so on up to 270, without a save before, so whatever was done must
        // have been saved along with the doing.
        if (step % 50 == 20) Kill();
        const int waiting = BlockCountHelper::CountUsableBlocks("BREAD_03");
        ASSERT_EQ(waiting, BlockCountHelper::CountUsableBlocks("WATER_03"));
        // A batch is in exactly one place: still as blocks on the board, in a slot, or in the box.
        // With 3 pairs left and 1 in a slot, 2 must be in the box.
        ASSERT_EQ(size_t(waiting) + Changers().GetSlotData(Bakery()).infos.size() + Box().size(), 6u) << step;
    }
    EXPECT_EQ(Changers().GetSlotCount(Bakery()), 3);
    EXPECT_EQ(Box().size(), 6u);
}

TEST_F(WorkshopTest, WhateverASaveSaysNobodyWaitsForLongerThanTheWholeTime) {
    StartWith({});
    const std::string endless = ToText(CountdownTimer(1e9));
    auto& saves = SaveDataManager::Instance();
    saves.SetString("Main_BlockCreater", fmt::format(R"({{"Well": {}}})", endless));
    saves.SetString("Main_BlockChanger", fmt::format(R"({{"Bakery": {{"additionalSlotCount": -7, "infos": [
                        {{"changeBlockID": "CAKE_06", "changeTime": 600, "timer": {}}}]}}}})",
                                                     endless));
    Creaters().Load();
    Changers().Load();
    EXPECT_EQ(Changers().GetSlotCount(Bakery()), 1);
    // The timers say a billion seconds, but 1201 have to be enough for both workshops.
    Pass(1201);
    EXPECT_TRUE(Creaters().IsReady(Creaters().GetBlockCreaterInfos().at(1)));
    EXPECT_TRUE(Changers().ReceiveBlock(Bakery(), 0));
}

TEST_F(WorkshopTest, OneUnreadableThingTakesNothingElseOfItsWorkshop) {
    // The doubled braces are plain ones to fmt, and {0} puts the same finished timer into both
    // entries. The second entry has a list where the first has its id.
    StartWith({});
    SaveDataManager::Instance().SetString("Main_BlockChanger", fmt::format(R"({{"Bakery": {{"additionalSlotCount": 2,
        "infos": [{{"changeBlockID": "CAKE_06", "timer": {0}}}, {{"changeBlockID": [], "timer": {0}}}]}}}})",
                                                                           ToText(CountdownTimer(0))));
    Changers().Load();
    EXPECT_EQ(log.errors.size(), 1u);
    log.errors.clear();
    EXPECT_EQ(Changers().GetSlotCount(Bakery()), 3) << "they were paid for";
    std::vector<std::string> taken;
    Changers().onReceive.Add(nullptr, [&](auto& id) { taken.push_back(id); });
    EXPECT_TRUE(Changers().ReceiveBlock(Bakery(), 0));
    // The unreadable entry was dropped on loading, so after the first nothing is left to take.
    EXPECT_FALSE(Changers().ReceiveBlock(Bakery(), 0));
    EXPECT_THAT(taken, ElementsAre("CAKE_06"));
}

TEST_F(WorkshopTest, PlacesFromAnEarlierVersionStay) {
    StartWith({});
    SaveDataManager::Instance().SetString("Main_BlockChanger", R"({"Bakery": {"id": "Bakery", "c": 2, "i": []}})");
    // The second round loads after the first has saved: the two bought places and the one given
    // must stay 3, neither lost nor added again.
    for (int starts = 0; starts < 2; ++starts) {
        Changers().Load();
        EXPECT_EQ(Changers().GetSlotCount(Bakery()), 3);
        SaveDataManager::Instance().SaveAll();
    }
}

TEST_F(WorkshopTest, NothingIsTakenWithoutItsProduct) {
    StartWith({{"BREAD_03", {0, 0}}});
    // There is bread but no water, and both ways of starting must refuse without taking the bread.
    EXPECT_FALSE(Changers().StartChange(Bakery(), Rolls()));
    EXPECT_FALSE(Changers().StartChangeWithUniversal(Bakery(), Rolls()));
    EXPECT_EQ(BlockCountHelper::CountUsableBlocks("BREAD_03"), 1);
    EXPECT_TRUE(Changers().GetSlotData(Bakery()).infos.empty());
}

TEST_F(WorkshopTest, TheTablesNameWhatThereIs) {
    StartWith({});
    auto exists = [](const std::string& id) { return BlockInfoManager::Instance().GetBlockInfo(id) != nullptr; };
    auto isQuest = [](const std::string& id) { return QuestManager::Instance().GetQuestInfo(id) != nullptr; };
    for (auto& creater : Creaters().GetBlockCreaterInfos())
        EXPECT_TRUE(exists(creater.createBlockID) && isQuest(creater.startNoticeQuestID) &&
                    isQuest(creater.startQuestID))
            << creater.blockCreaterID;
    size_t recipes = 0;
    for (auto& changer : Changers().GetBlockChangerInfos()) {
        EXPECT_TRUE(isQuest(changer.startNoticeQuestID) && isQuest(changer.startQuestID)) << changer.blockChangerID;
        for (auto recipe : Changers().GetRecipeInfos(changer)) {
            ++recipes;
            EXPECT_TRUE(exists(recipe->materialBlockID1) && exists(recipe->materialBlockID2) &&
                        exists(recipe->changeBlockID) && isQuest(recipe->startQuestID))
                << recipe->changeBlockID;
            const int goesIn = SalePrice(recipe->materialBlockID1) + SalePrice(recipe->materialBlockID2);
            // A product has to sell for more than its materials together and less than twice as
            // much: with materials of 10 and 15, for 26 to 49.
            EXPECT_GT(SalePrice(recipe->changeBlockID), goesIn) << recipe->changeBlockID << " isn't worth the wait";
            EXPECT_LT(SalePrice(recipe->changeBlockID), goesIn * 2) << recipe->changeBlockID << " prints money";
        }
    }
    // Without this, empty tables would pass, as the loops above would check nothing.
    EXPECT_GE(recipes, 30u);
}

} // namespace

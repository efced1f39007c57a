#include "game/board/InventorySlotShop.h"
#include "game/economy/GoodsManager.h"
#include "tests/game/board/BoardTest.h"

class InventoryTest : public BoardTest {
protected:
    static std::vector<std::string> InBag() {
        std::vector<std::string> ids;
        for (Block* block : Bag().Blocks()) ids.push_back(block->ID());
        return ids;
    }
    void DragToBag(GridPoint from) {
        const Vec2 to = Camera::MainView() * Bag().object->WorldPosition();
        Touch(Phase::Down, Screen(from));
        Steps(1);
        Touch(Phase::Move, to);
        Steps(2);
        Touch(Phase::Up, to);
        Steps(30);
    }

    static constexpr const char* bagKey = "Main_InventorySaveData";
};

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(InventoryTest, BlocksWaitInTheBagAndComeBack) {
    Start(Saved({{"OXYGEN_01", {0, 0}}, {"FLOWER_02", {2, 2}}}));
    DragToBag({0, 0});
    DragToBag({2, 2});
    EXPECT_THAT(InBag(), ElementsAre("OXYGEN_01", "FLOWER_02"));
    EXPECT_THAT(Map().Blocks(), IsEmpty());
    EXPECT_FALSE(Grid().SelectBlock());
    Steps(60);
    SaveDataManager::Instance().SaveAll();
    StartAgain();
    EXPECT_THAT(InBag(), ElementsAre("OXYGEN_01", "FLOWER_02"));
    EXPECT_THAT(Map().Blocks(), IsEmpty());

    EXPECT_TRUE(Bag().SendToBoard(*Bag().Blocks()[0]));
    Steps(60);
    EXPECT_EQ(At(Grid().CenterPoint()), "OXYGEN_01");
    Drag(Grid().CenterPoint(), {0, 0});
    EXPECT_EQ(At({0, 0}), "OXYGEN_01") << "it is a block like any other";
    StartAgain();
    EXPECT_THAT(InBag(), ElementsAre("FLOWER_02"));
    EXPECT_EQ(Map().Blocks().size(), 1u);
}

// Others hear of each move while it happens.
TEST_F(InventoryTest, EverySaveHasEachBlockOnce) {
    Start(Saved({{"OXYGEN_01", {0, 0}}}));
    int saves = 0;
    auto check = [&] {
        ++saves;
        SaveDataManager::Instance().SaveAll();
        const std::string saved =
            *SaveDataManager::Instance().GetString(key) + *SaveDataManager::Instance().GetString(bagKey);
        const size_t found = saved.find("\"OXYGEN_01\"");
        EXPECT_NE(found, saved.npos);
        EXPECT_EQ(found, saved.rfind("\"OXYGEN_01\""));
    };
    Map().blockAddEvent.Add([&](Block&, BlockAddCause) { check(); });
    Map().blockRemoveEvent.Add([&](GridPoint) { check(); });
    Bag().changed.Add(check);
    DragToBag({0, 0});
    Bag().SendToBoard(*Bag().Blocks()[0]);
    EXPECT_EQ(saves, 4);
    Map().blockRemoveEvent.Clear(); // the scene ends
}

TEST_F(InventoryTest, WhatHasNoRoomStays) {
    Blocks blocks;
    for (int x = 0; x < 6; ++x) blocks.push_back({"FLOWER_01", {x, 0}});
    Start(Saved(blocks));
    for (int x = 0; x < 6; ++x) DragToBag({x, 0});
    EXPECT_EQ(InBag().size(), 5u);
    EXPECT_EQ(At({5, 0}), "FLOWER_01");

    while (!Map().FindEmptyGridPoints({0, 0}, 1).empty())
        BlockFactory::CreateBlock("TOOL_01", Map().FindEmptyGridPoints({0, 0}, 1)[0], BlockAddCause::None);
    EXPECT_FALSE(Bag().SendToBoard(*Bag().Blocks()[0]));
    EXPECT_EQ(InBag().size(), 5u);
}

TEST_F(InventoryTest, WhatCantBeReadStaysSaved) {
    SaveDataManager::Instance().SetString(bagKey, "[{]");
    Start(Saved({{"OXYGEN_01", {0, 0}}}));
    log.errors.clear();
    DragToBag({0, 0});
    EXPECT_EQ(At({0, 0}), "OXYGEN_01") << "it would be lost in a bag that isn't saved";
    SaveDataManager::Instance().SaveAll();
    EXPECT_EQ(SaveDataManager::Instance().GetString(bagKey), "[{]");

    StartAgain();
    log.errors.clear();
    SaveDataManager::Instance().DeleteAll();
    SaveDataManager::Instance().SetString(bagKey,
                                          R"([null, {"BlockID": "OF_A_LATER_VERSION"}, {"BlockID": "TOOL_01"}])");
    Bag().Load();
    log.errors.clear();
    EXPECT_THAT(InBag(), ElementsAre("TOOL_01"));
    Bag().Save();
    EXPECT_THAT(*SaveDataManager::Instance().GetString(bagKey), testing::HasSubstr("OF_A_LATER_VERSION"));
}

TEST_F(InventoryTest, SlotsAreBoughtAndAccepted) {
    SaveDataManager::Instance().SetString("Main_InventorySlotBuy", "[1]");
    SaveDataManager::Instance().SetString("Main_InventorySlotPayBuy", R"([{"id": 7, "accepted": true}])");
    Start(Saved({}));
    auto& shop = Bag().SlotShop();
    EXPECT_EQ(Bag().TotalSlotCount(), 7) << "with those of earlier versions";
    EXPECT_EQ(shop.GetNextCoinSlotPrice()->price, 100);
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 150);
    EXPECT_TRUE(shop.BuyCoinSlot());
    EXPECT_FALSE(shop.BuyCoinSlot());
    EXPECT_EQ(GoodsManager::Instance().GetGoods(UserGoodsKind::Coin), 50);
    shop.AddFreeSlot(InventoryFreeSlotType::ANNIVERSARY, "1", 1);
    EXPECT_EQ(Bag().TotalSlotCount(), 8);
    EXPECT_TRUE(shop.AcceptNextSlot());
    EXPECT_FALSE(shop.AcceptNextSlot());
    SaveDataManager::Instance().SaveAll();
    StartAgain();
    EXPECT_EQ(Bag().TotalSlotCount(), 9);
}

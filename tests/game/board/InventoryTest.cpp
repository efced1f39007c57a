/*
 * Moves blocks between the board and the bag by touch and by direct calls, and checks order,
 * merging, room, saving and the buying of slots. Drag turns two places on the screen into a whole
 * gesture, Icon and Slot supply the places at the bag, and InBag reads the result. Tests of saving
 * write everything with SaveAll, start the board again and compare, while others put a text into
 * the save before the bag reads it.
 */
#include "game/board/InventorySlotShop.h"
#include "game/board/UIPopupInventory.h"
#include "game/economy/GoodsManager.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

class InventoryTest : public BoardTest {
protected:
    // The IDs come in the bag's own order, so tests can check places as well as contents.
    static std::vector<std::string> InBag() {
        std::vector<std::string> ids;
        for (Block* block : Bag().Blocks()) ids.push_back(block->ID());
        return ids;
    }
    static Vec2 Icon() { return Camera::MainView() * Bag().button->WorldPosition(); }
    // Works only while the slots are showing. With a block selected its card takes their place,
    // and the tests tap an empty cell first.
    static Vec2 Slot(int index) {
        return Camera::MainView() * Bag().object->Find("Content")->Child(index)->WorldCentre();
    }
    // Frames run after each touch so that the game meets press, move and release one by one. The
    // 30 at the end let the block arrive before anything is checked.
    void Drag(Vec2 from, Vec2 to) {
        Touch(Phase::Down, from);
        Steps(2);
        Touch(Phase::Move, Mix(from, to, 0.5f)); // out of the slots before it goes anywhere else
        Steps(2);
        Touch(Phase::Move, to);
        Steps(2);
        Touch(Phase::Up, to);
        Steps(30);
    }
    void Drag(GridPoint from, GridPoint to) { Drag(Screen(from), Screen(to)); }
    void DragToBag(GridPoint from) { Drag(Screen(from), Icon()); }

    // The bag is saved under a key of its own, apart from the board's.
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

    // On an empty board the block comes out at the centre, from where it is dragged like others.
    EXPECT_TRUE(Bag().SendToBoard(*Bag().Blocks()[0]));
    Steps(60);
    EXPECT_EQ(At(Grid().CenterPoint()), "OXYGEN_01");
    Drag(Grid().CenterPoint(), {0, 0});
    EXPECT_EQ(At({0, 0}), "OXYGEN_01") << "it is a block like any other";
    StartAgain();
    EXPECT_THAT(InBag(), ElementsAre("FLOWER_02"));
    EXPECT_EQ(Map().Blocks().size(), 1u);
}

TEST_F(InventoryTest, ItsSlotsTakeAndGiveBlocks) {
    // One OXYGEN_01 goes into the bag and its twin stays at {2, 2}, to be merged with later.
    Start(Saved({{"OXYGEN_01", {0, 0}}, {"OXYGEN_01", {2, 2}}, {"FLOWER_01", {4, 4}}, {"TOOL_01", {5, 5}}}));
    DragToBag({4, 4});
    DragToBag({0, 0});
    // The offset of 20 decides the side: left of the middle of the first slot puts the tool before
    // the flower.
    Drag(Screen({5, 5}), Slot(0) - Vec2{20, 0});
    EXPECT_THAT(InBag(), ElementsAre("TOOL_01", "FLOWER_01", "OXYGEN_01")) << "to the left of the first one";
    Drag(Slot(0), Slot(2) + Vec2{20, 40});
    EXPECT_THAT(InBag(), ElementsAre("FLOWER_01", "OXYGEN_01", "TOOL_01")) << "they can be put in order";

    // Two OXYGEN_01 become an OXYGEN_02, which is then selected. That is why the next drag finds
    // no slot to start from.
    Drag(Slot(1), Screen({2, 2}));
    EXPECT_EQ(At({2, 2}), "OXYGEN_02");
    EXPECT_EQ(Grid().SelectBlock(), Map().TryGetBlock({2, 2}));
    Drag(Slot(0), Screen({2, 2}));
    EXPECT_THAT(InBag(), ElementsAre("FLOWER_01", "TOOL_01")) << "the card shows the new block, no slots";
    // A tap on an empty cell ends the selection and brings the slots back.
    Tap({6, 9});
    Steps(20);
    Drag(Slot(0), Screen({2, 2}));
    EXPECT_EQ(At({2, 2}), "FLOWER_01");
    EXPECT_EQ(Map().Blocks().size(), 2u) << "the other one has made room";

    Tap({6, 9});
    Steps(20);
    // Pressed and released without a move, the slot sends its block to the board by itself.
    Touch(Phase::Down, Slot(0));
    Steps(1);
    Touch(Phase::Up, Slot(0));
    Steps(60);
    EXPECT_THAT(InBag(), IsEmpty());
    EXPECT_EQ(At(Grid().CenterPoint()), "TOOL_01");
}

TEST_F(InventoryTest, QuickTapsEmptyTheOpenBag) {
    Start(Saved({{"OXYGEN_01", {0, 0}}, {"FLOWER_01", {2, 2}}}));
    DragToBag({0, 0});
    DragToBag({2, 2});
    auto& popup = *UIManager::Instance()->OpenPopup<UIPopupInventory>();
    Steps(60);
    // The same spot serves for both taps, because the second block moves up into the first place.
    const Vec2 first = Camera::MainView() * popup.object->Find("Panel/Body/List/Content")->Child(0)->WorldCentre();
    for (size_t left : {1u, 0u}) {
        for (auto phase : {Phase::Down, Phase::Up}) {
            Touch(phase, first);
            Steps(6);
        }
        EXPECT_EQ(InBag().size(), left);
    }
}

TEST_F(InventoryTest, OntoAFullBoardBlocksCanOnlyMerge) {
    Start(Saved({{"FLOWER_01", {0, 0}}, {"OXYGEN_01", {1, 0}}, {"OXYGEN_01", {2, 2}}}));
    DragToBag({0, 0});
    DragToBag({1, 0});
    FillBoard();
    // The flower doesn't merge with oxygen, and with no empty cell the oxygen can't make room
    // either, so it stays in the bag. The oxygen in slot 1 merges and needs no cell.
    Drag(Slot(0), Screen({2, 2}));
    EXPECT_THAT(InBag(), ElementsAre("FLOWER_01", "OXYGEN_01"));
    Drag(Slot(1), Screen({2, 2}));
    EXPECT_THAT(InBag(), ElementsAre("FLOWER_01"));
    EXPECT_EQ(At({2, 2}), "OXYGEN_02");
}

// Others hear of each move while it happens.
TEST_F(InventoryTest, EverySaveHasEachBlockOnce) {
    Start(Saved({{"OXYGEN_01", {0, 0}}}));
    int saves = 0;
    auto check = [&] {
        ++saves;
        SaveDataManager::Instance().SaveAll();
        // Board and bag are searched as one text. The first and the last find are the same place
        // only if the block is there once, and the quotes keep longer IDs from matching.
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
    // There are two moves, into the bag and back, and each is heard once from the map and once
    // from the bag.
    EXPECT_EQ(saves, 4);
    Map().blockRemoveEvent.Clear(); // the scene ends
}

TEST_F(InventoryTest, WhatHasNoRoomStays) {
    Blocks blocks;
    for (int x = 0; x < 6; ++x) blocks.push_back({"FLOWER_01", {x, 0}});
    Start(Saved(blocks));
    for (int x = 0; x < 6; ++x) DragToBag({x, 0});
    // A fresh bag has five slots, so the sixth flower stays where it was.
    EXPECT_EQ(InBag().size(), 5u);
    EXPECT_EQ(At({5, 0}), "FLOWER_01");

    FillBoard();
    EXPECT_FALSE(Bag().SendToBoard(*Bag().Blocks()[0]));
    EXPECT_EQ(InBag().size(), 5u);
}

TEST_F(InventoryTest, ABagThatCantBeReadIsAFreshOne) {
    // Has to be set before Start, because the bag is read there. It isn't valid JSON, so one error
    // that names the key is expected.
    SaveDataManager::Instance().SetString(bagKey, "[{]");
    Start(Saved({{"OXYGEN_01", {0, 0}}}));
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr(bagKey)));
    log.errors.clear();
    DragToBag({0, 0});
    SaveDataManager::Instance().SaveAll();
    StartAgain();
    EXPECT_THAT(InBag(), ElementsAre("OXYGEN_01"));

    // Null and an unknown ID are both left out of the bag, but the unknown one must still be there
    // after the next Save.
    SaveDataManager::Instance().SetString(bagKey,
                                          R"([null, {"BlockID": "OF_A_LATER_VERSION"}, {"BlockID": "TOOL_01"}])");
    Bag().Load();
    log.errors.clear();
    EXPECT_THAT(InBag(), ElementsAre("TOOL_01"));
    Bag().Save();
    EXPECT_THAT(*SaveDataManager::Instance().GetString(bagKey), testing::HasSubstr("OF_A_LATER_VERSION"));
}

TEST_F(InventoryTest, SlotsAreBoughtAndAccepted) {
    // The two lists add a slot each to the five of a fresh bag, which makes 7.
    SaveDataManager::Instance().SetString("Main_InventorySlotBuy", "[1]");
    SaveDataManager::Instance().SetString("Main_InventorySlotPayBuy", R"([{"id": 7, "accepted": true}])");
    Start(Saved({}));
    auto& shop = Bag().SlotShop();
    EXPECT_EQ(Bag().TotalSlotCount(), 7) << "with those of earlier versions";
    EXPECT_EQ(shop.GetNextCoinSlotPrice()->price, 100);
    // 150 coins pay for one slot at 100. The 50 that are left don't pay for another.
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 150);
    EXPECT_TRUE(shop.BuyCoinSlot());
    EXPECT_FALSE(shop.BuyCoinSlot());
    EXPECT_EQ(Goods(UserGoodsKind::Coin), 50);
    // Only 7 counts as in the shop, so the paid slot with 8 is not added.
    InventorySlotShop::isInShop.SetForThisRun([](int shopID) { return shopID == 7; });
    shop.AddPaySlot(1, 8);
    EXPECT_EQ(shop.GetUnacceptedSlotCount(), 0);
    log.errors.clear();
    // A free slot counts only once it is accepted: 7 and the bought one make 8, and accepting
    // makes 9.
    shop.AddFreeSlot(InventoryFreeSlotType::ANNIVERSARY, "1", 1);
    EXPECT_EQ(Bag().TotalSlotCount(), 8);
    const SceneObject& news = *Bag().button->Find("News");
    EXPECT_TRUE(news.Active()) << "it says that something waits in it";
    EXPECT_TRUE(shop.AcceptNextSlot());
    EXPECT_FALSE(news.Active());
    EXPECT_FALSE(shop.AcceptNextSlot());
    SaveDataManager::Instance().SaveAll();
    StartAgain();
    EXPECT_EQ(Bag().TotalSlotCount(), 9);
}

TEST_F(InventoryTest, SlotsCostLessForAWhile) {
    Start(Saved({}));
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 100);
    const DateTime begin = TimeManager::Instance().GetNow();
    // The times are copied when this is set, so the end stays 60 seconds after the start however
    // far the clock moves.
    InventorySlotShop::discount.SetForThisRun([=] { return Discount{30, begin, begin + TimeSpan::FromSeconds(60)}; });
    auto& popup = *UIManager::Instance()->OpenPopup<UIPopupInventory>();
    // The offer is the last child of the list and is looked up anew on each call, because buying
    // changes the list.
    auto offer = [&] {
        SceneObject& slots = *popup.object->Find("Panel/Body/List/Content");
        return slots.Child(slots.ChildCount() - 1);
    };
    auto price = [&] { return offer()->Find("Texts/Price")->Get<Label>()->text; };
    Steps(70);
    EXPECT_THAT(price(), testing::EndsWith(" 35"));
    offer()->Get<Button>()->click();
    EXPECT_EQ(Goods(UserGoodsKind::Coin), 65);
    EXPECT_EQ(Bag().TotalSlotCount(), 6);
    // Reaches the end of the discount exactly. One slot has been bought by then, and the next
    // costs its full 100.
    now += TimeSpan::FromSeconds(60);
    Steps(70);
    EXPECT_THAT(price(), testing::EndsWith(" 100")) << "also in a popup that is open";
}

/*
 * Plays on a running board through taps, touches and direct calls, and checks what the inspector
 * panel, the sale of blocks, the info popups and the reward box make of it. Each test starts a
 * board from a save, runs frames with Steps so that the UI can catch up, and then reads labels,
 * buttons and blocks. The helpers of the fixture reach into the inspector by path, so they need a
 * board that has been started. Waits are tested by moving the clock `now` forward, followed by
 * some frames in which the texts can follow.
 */
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/blocks/BlockGuides.h"
#include "game/blocks/CollectionManager.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/blocks/components/SaleBlockComponent.h"
#include "game/board/InGameInspector.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/board/SavedBoard.h"
#include "game/board/UIPopupBlockInfo.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/economy/RewardIcons.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

class InspectorTest : public BoardTest {
protected:
    static InGameInspector& Inspector() { return *InGameInspector::Instance(); }
    // The path starts at the inspector's own object and must exist, because the result of Find is
    // dereferenced at once.
    static SceneObject& Part(const char* path) { return *Inspector().object->Find(path); }
    static std::string Text(const char* path) { return Part(path).Get<Label>()->text; }
    static SceneObject& AddButton(int priority, const std::string& name) {
        SceneObject& button = World::Current().root.AddChild(name);
        Inspector().AddButton(priority, button);
        return button;
    }
    // Names come in child order with a space after each, so a lone sale button reads "Sale Button
    // " and an empty row reads "".
    static std::string Buttons() {
        std::string names;
        for (SceneObject* button : Part("Enable/ButtonRoot").Children()) names += button->name + " ";
        return names;
    }
};

TEST_F(InspectorTest, DescribesTheSelectedBlock) {
    Start(Saved({{"FLOWER_04", {1, 1}}}));
    EXPECT_FALSE(Part("Enable").Active());
    Tap({1, 1});
    Steps(5);
    EXPECT_TRUE(Part("Enable").Active());
    EXPECT_THAT(Text("Enable/Texts/Title"), testing::StartsWith("Rose"));
    EXPECT_EQ(Buttons(), "Sale Button ");
    // The block goes while it is still selected, so the panel has to close and drop its button
    // without another tap.
    Map().TryGetBlock({1, 1})->object->Destroy();
    Steps(2);
    EXPECT_FALSE(Part("Enable").Active());
    EXPECT_EQ(Buttons(), "");
}

TEST_F(InspectorTest, ShowsWhatMattersMost) {
    Start(Saved({}));
    auto& inspector = Inspector();
    inspector.SetTitle(1000, "Boarded up");
    // The lower priority comes second here, so this fails if the last caller simply wins.
    inspector.SetTitle(10, "Rose");
    EXPECT_EQ(Text("Enable/Texts/Title"), "Boarded up");

    // 45 replaces 40, 30 is too low to show, and the second 45 joins its equal, which leaves
    // "Unlock Hurry ".
    for (auto& [priority, name] : {std::pair(40, "Open"), {45, "Unlock"}, {30, "Refill"}, {45, "Hurry"}})
        AddButton(priority, name);
    EXPECT_EQ(Buttons(), "Unlock Hurry ");

    inspector.SetText(10, "Red");
    // The time has priority 30 and the text 10, so the text hides. 90 seconds read as 01:30.
    inspector.SetExpiryTime(30, CountdownTimer(90), "Ready in");
    EXPECT_FALSE(Part("Enable/Texts/Info").Active());
    EXPECT_EQ(Text("Enable/Texts/Time"), "Ready in <color=ink>01:30</color>");
    // 90 - 60 leaves 30 seconds. The frames are needed too, since the label changes only while the
    // game runs.
    now += TimeSpan::FromSeconds(60);
    Steps(65);
    EXPECT_EQ(Text("Enable/Texts/Time"), "Ready in <color=ink>00:30</color>");

    // This forgets the old priorities. Otherwise the title with 1000 would still beat the one with
    // 10.
    inspector.DisconnectBlock();
    inspector.SetTitle(10, "Rose");
    EXPECT_EQ(Text("Enable/Texts/Title"), "Rose");
}

TEST_F(InspectorTest, ADoubleTapOnAButtonPressesItOnce) {
    Start(Saved({{"FLOWER_04", {1, 1}}}));
    Tap({1, 1});
    Steps(5);
    // The place is worked out once, before the first tap, because that tap swaps the sale button
    // for the cancel button. The second tap then lands where the cancel button now is, and must
    // not take the sale back.
    const Vec2 button = Camera::MainView() * Part("Enable/ButtonRoot/Sale Button").WorldCentre();
    for (int taps = 0; taps < 2; ++taps) {
        Touch(Phase::Down, button);
        Steps(3);
        Touch(Phase::Up, button);
        Steps(3);
    }
    EXPECT_EQ(Buttons(), "Sale Cancel Button ") << "it is still sold";
}

TEST_F(InspectorTest, ThePlayerKeepsHisLastProducer) {
    auto isForSale = [](GridPoint cell) {
        return Map().TryGetBlock(cell)->object->Get<SaleBlockComponent>()->IsForSale();
    };
    SavedBoard board;
    board.blocks = {{{"OVEN_05", true, 0, {}}, {0, 0}},
                    {{"OVEN_04", true, 0, {}}, {1, 0}},
                    {{"OVEN_06", false, 0, {{{"HindranceDecoBlockComponent", "HindranceDeco"}}}}, {2, 0}}};
    Start(board.Write());
    EXPECT_FALSE(isForSale({0, 0})) << "the other one makes less, and the third lies under cobwebs";
    EXPECT_TRUE(isForSale({1, 0}));
    // A better oven that waits in the reward box counts as another one, so the OVEN_05 on the
    // board may go. The box is cleared afterwards, so that from then on only the second OVEN_05
    // can make the difference.
    auto& rewards = RewardBlockBox::GetInstance("Main");
    rewards.AddBlock("OVEN_06");
    EXPECT_TRUE(isForSale({0, 0}));
    rewards.Clear();
    BlockFactory::CreateBlock("OVEN_05", {3, 0}, BlockAddCause::None);
    Steps(2);
    Block& second = *Map().TryGetBlock({3, 0});
    EXPECT_TRUE(isForSale({0, 0}));
    // The second oven counts in the bag just as it does on the board.
    EXPECT_TRUE(Bag().Add(second, 0));
    EXPECT_TRUE(isForSale({0, 0}));
    EXPECT_TRUE(Bag().SendToBoard(second));

    Grid().Select(&second);
    Steps(2);
    second.object->Get<SaleBlockComponent>()->Sell();
    EXPECT_FALSE(isForSale({0, 0})) << "the other one is as good as gone";
}

TEST_F(InspectorTest, OnlyOneBlockIsExplainedAtATime) {
    Start(Saved({}));
    // No frame runs between these calls, so each popup is asked for while the one before it is
    // still there. One Close at the end must leave none open.
    for (const char* id : {"BASKET_01", "BASKET_02", "DISH_01"})
        UIRewardIcon::tellAboutBlock(id); // faster than popups close
    UIRewardIcon::tellAboutBlock("BASKET_03");
    Steps(60);
    auto& popup = *UIManager::Instance()->FindPopup<UIPopupBlockInfo>();
    EXPECT_EQ(popup.object->Find("Panel/Title/Text")->Get<Label>()->text, "Basket");
    popup.Close();
    Steps(60);
    EXPECT_FALSE(UIManager::Instance()->IsOpenPopup());
}

TEST_F(InspectorTest, WhatMakesABlockShowsItselfOnTheBoard) {
    Start(Saved({{"GARDEN_BOX_04", {1, 1}}, {"GARDEN_BOX_04", {3, 3}}, {"TOOL_01", {0, 0}}}));
    Tap({1, 1});
    Steps(5);
    Map().TryGetBlock({1, 1})->object->Get<SaleBlockComponent>()->Sell(); // it's still there, but not his
    CollectionManager& seen = *GameManager::GetManager()->GetObject<CollectionManager>();
    EXPECT_TRUE(seen.IsDiscovered("GARDEN_BOX_04"));
    UIRewardIcon::tellAboutBlock("CLEANING_TOOL_02");
    Steps(60);
    auto& popup = *UIManager::Instance()->FindPopup<UIPopupBlockInfo>();
    SceneObject& producers = *popup.object->Find("Panel/Body/Window/Content/Producers/List");
    // Only producers marked as being on the board are tapped, and the mark is looked at again
    // before each tap. The popup must then close and select the box at {3, 3}, because the one at
    // {1, 1} is sold.
    for (auto item : producers.AllBelow<UIBlockInfo>())
        for (int tap = 0; tap < 2 && item->object->Find("OnBoard")->Active(); ++tap) // the first one takes its jewel
            item->object->Get<Button>()->click();
    Steps(60);
    EXPECT_FALSE(UIManager::Instance()->IsOpenPopup());
    EXPECT_EQ(Grid().SelectBlock(), Map().TryGetBlock({3, 3}));
}

// Its rest has just ended, and it would tell the inspector so.
TEST_F(InspectorTest, AProducerThatIsSoldAtTheEndOfItsRestCanBeKept) {
    Start(Saved({{"GARDEN_BOX_04", {1, 1}}, {"GARDEN_BOX_04", {3, 3}}}));
    Tap({1, 1});
    Steps(5);
    Block& block = *Map().TryGetBlock({1, 1});
    auto& producer = *block.object->Get<CreateBlockComponent>();
    // Uses up all that the producer has. Each product is destroyed at once, so that {5, 5} is
    // empty again for the next one.
    while (producer.CanCreateBlock()) {
        producer.CreateBlock({5, 5});
        Map().TryGetBlock({5, 5})->object->DestroyNow();
    }
    Steps(5);
    // No frame runs between the jump of the clock and the sale, so the producer is sold before it
    // could notice in a frame that its rest is over.
    now += TimeSpan::FromHours(5);
    block.object->Get<SaleBlockComponent>()->Sell();
    Steps(120);
    ASSERT_EQ(Buttons(), "Sale Cancel Button ");
    Part("Enable/ButtonRoot/Sale Cancel Button").GetBelow<Button>()->click();
    Steps(120);
    EXPECT_EQ(At({1, 1}), "GARDEN_BOX_04");
    EXPECT_TRUE(producer.CanCreateBlock());
}

TEST_F(InspectorTest, WhoLacksTheCoinsToKeepSomethingMayFetchThem) {
    Start(Saved({{"FLOWER_04", {1, 1}}, {"TOOL_01", {3, 3}}}));
    Tap({1, 1});
    Steps(5);
    Block& block = *Map().TryGetBlock({1, 1});
    block.object->Get<SaleBlockComponent>()->Sell();
    auto& goods = GoodsManager::Instance();
    // Spends exactly what he has, which leaves 0 coins to pay for keeping the block.
    goods.UseGoods(UserGoodsKind::Coin, goods.GetGoods(UserGoodsKind::Coin));
    auto keep = [this] { Part("Enable/ButtonRoot/Sale Cancel Button").GetBelow<Button>()->click(); };
    keep();
    Steps(60);
    // Closes whatever the failed attempt has opened, so that the next one starts from the bare
    // board.
    UIManager::Instance()->ClosePopupAll();
    Steps(60);
    goods.AddGoods(UserGoodsKind::Coin, 1000);
    keep();
    // Another block is selected before a frame has run, and the flower must still be kept.
    Tap({3, 3});
    Steps(60);
    EXPECT_EQ(At({1, 1}), "FLOWER_04");
}

TEST_F(InspectorTest, RewardsWaitForRoomOnTheBoard) {
    // 7 columns by 10 rows make 70 flowers, so no cell is empty.
    Blocks full;
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 7; ++x) full.push_back({"FLOWER_04", {x, y}});
    Start(Saved(full));
    auto& display = *GameManager::GetManager()->GetObject<InGameRewardBlockBoxDisplay>();
    auto& box = RewardBlockBox::GetInstance("Main");
    EXPECT_FALSE(display.object->Active());

    // An unknown ID stays in the box but isn't counted as a reward: the box holds 2 later on while
    // the display counts 1.
    box.AddBlock("OF_A_LATER_VERSION");
    display.SetDisplayPause(true);
    box.AddBlock("FLOWER_05");
    EXPECT_EQ(display.RewardCount(), 0);
    EXPECT_TRUE(display.object->Active()) << "it receives what flies";
    display.SetDisplayPause(false);
    EXPECT_EQ(display.RewardCount(), 1);

    // With the board full the click takes nothing out of the box. After one cell is freed, the
    // same click puts the flower there.
    display.OnClick();
    EXPECT_EQ(box.GetBlockIDs().size(), 2u);
    Map().TryGetBlock({2, 3})->object->DestroyNow();
    display.OnClick();
    EXPECT_EQ(At({2, 3}), "FLOWER_05");
    Steps(40);
    EXPECT_TRUE(display.object->Active()) << "whoever taps once more meets nothing else there";
    Steps(60);
    EXPECT_EQ(display.RewardCount(), 0);
    EXPECT_FALSE(display.object->Active());
    EXPECT_THAT(box.GetBlockIDs(), testing::ElementsAre("OF_A_LATER_VERSION"));
}

TEST_F(InspectorTest, AnItemShortensAWait) {
    Start(Saved({}));
    auto& popup = *UIManager::Instance()->OpenPopup<UIPopupTargetingGuide_WaitTimeRemover>();
    auto part = [&](const std::string& name) { return popup.object->Find("Panel/Body/" + name); };
    auto time = [&](const std::string& name) { return part(name + "/Time")->Get<Label>()->text; };

    // The wait is 90 seconds and the item takes away 60, so 30 are left to wait and nothing is
    // left of the item.
    popup.SetPopup("", "", "BASKET_03", "FLOWER_01", 90, 60, [] {});
    EXPECT_EQ(time("Before/Target"), "01:30");
    EXPECT_EQ(time("After/Target"), "00:30");
    EXPECT_FALSE(part("After/Item")->Active());

    // Now the item is longer than the wait: 60 - 30 leaves 30 seconds on the item, and that part
    // is shown.
    popup.SetPopup("", "", "BASKET_03", "FLOWER_01", 30, 60, [] {});
    EXPECT_TRUE(part("After/Item")->Active());
    EXPECT_EQ(time("After/Item"), "00:30");
    // 31 seconds are just past the wait of 30, so there is nothing left to shorten and the button
    // goes off.
    now += TimeSpan::FromSeconds(31);
    Steps(65);
    EXPECT_FALSE(part("Buttons/OK")->Get<UIButtonController>()->ButtonEnabled());
}

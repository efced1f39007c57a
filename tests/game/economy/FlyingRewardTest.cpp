/*
 * Checks the flight of rewards across the town screen: where they go, when the counters follow and
 * when the callbacks come. Fly() starts a flight directly and counts its callbacks, while
 * Earn(...).Fly() goes the way of a reward that was really won. Frames() moves the flight on, so
 * the expectations depend on the seconds between them.
 */
#include "game/core/AppEventName.h"
#include "game/economy/Earn.h"
#include "game/economy/InGameGoodsIcon.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/economy/UIFlyingReward.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIPostWallet.h"
#include "tests/game/ui/ScreenTest.h"

using enum UserGoodsKind;

struct FlyingRewardTest : ScreenTest {
    FlyingRewardTest() : ScreenTest("hud/Town") {}

    // onComplete comes once for each flying reward, onEnd once for the whole flight. The handle
    // lets a test break the flight off.
    RoutineHandle Fly(const Rewards& rewards) {
        FlyingRewardManager::Options options;
        options.onEnd = {&Ui(), [this] { ended++; }};
        auto flying = RewardDisplayUtility::ToFlyingRewards(rewards, {}, {120, 120});
        for (auto& reward : flying) reward.onComplete = {&Ui(), [this] { completed++; }};
        return FlyingRewardManager::Instance()->Flying(flying, options);
    }
    template <class T>
    size_t Seen() {
        return Ui().FlyingParent()->AllBelow<T>().size();
    }
    Label& coins = *Get("UISafeArea/Goods/Coin/Text").Get<Label>();
    int completed = 0, ended = 0;
};

TEST_F(FlyingRewardTest, GoodsFlyToTheirCounterWhichThenCounts) {
    std::string before = coins.text;
    // Held in an optional so that the test decides when it ends: while it is held and hasn't
    // flown, the counter keeps the old number.
    std::optional<Earned> won = Earn({.goods = {{Coin, 7}}}, EarnPlacement::QUEST, [] { return true; });
    Frames(30); // he reads on
    EXPECT_EQ(coins.text, before);
    won->Fly(Vec2());
    won.reset();
    Frames(0.6);
    // Seven coins fly as five icons. The counter still waits for them and stands above the popups
    // meanwhile.
    EXPECT_EQ(Seen<InGameGoodsIcon>(), 5u);
    EXPECT_EQ(coins.text, before);
    EXPECT_TRUE(UIGoodsDisplay::Find(Coin)->IsAbovePopup());
    Frames(4);
    EXPECT_EQ(Seen<InGameGoodsIcon>(), 0u);
    EXPECT_NE(coins.text, before);
    EXPECT_FALSE(UIGoodsDisplay::Find(Coin)->IsAbovePopup());

    before = coins.text;
    // The result is dropped at once here, without a flight.
    Earn({.goods = {{Coin, 7}}}, EarnPlacement::QUEST, [] { return true; });
    Frames(1);
    EXPECT_NE(coins.text, before) << "nothing flies, so nothing is to be waited for";
}

TEST_F(FlyingRewardTest, BlocksFlyIntoTheButtonThatLeadsToTheBoard) {
    Rewards rewards;
    rewards.blockIDs = {"FLOWER_01", "FLOWER_02"};
    rewards.goods = {{Coin, 7}};
    Fly(rewards);
    Frames(0.5);
    // The coins fly as icons of another type, so just the two blocks are counted.
    EXPECT_EQ(Seen<UIFlyingReward>(), 2u);
    SceneObject* picture = Ui().FlyingParent()->Find("GoInGameButton_BG_Image");
    EXPECT_TRUE(picture->Active());
    EXPECT_NEAR(picture->WorldPosition().x, Get("UISafeArea/Bottom/GoInGameButton").WorldCentre().x, 0.01f);
    Frames(4);
    // Two blocks and one entry of coins, however many coins are in it.
    EXPECT_EQ(completed, 3) << "the coins as well";
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(picture->Active());

    rewards = {.blockIDs = {"FLOWER_01"}};
    Fly(rewards);
    Frames(1);
    Fly(rewards);
    // The first flight is 1.7 seconds old and has landed, the second is at 0.7. Both share the
    // picture of the button, so the first must not hide it.
    Frames(0.7);
    EXPECT_EQ(completed, 4);
    EXPECT_TRUE(picture->Active()) << "the second one is still on its way";
    Frames(1);
    EXPECT_FALSE(picture->Active());

    RoutineHandle flight = Fly(rewards);
    EXPECT_TRUE(picture->Active());
    // Stopping must clean up by itself: no frame runs before the picture is checked.
    flight.Stop();
    EXPECT_FALSE(picture->Active()) << "it has been broken off";
}

TEST_F(FlyingRewardTest, AHouseFliesIntoThePostBoxThatComesWithItsLetter) {
    EXPECT_FALSE(Ui().GetSafeArea()->FindActive("PostBoxIcon"));
    Earn({.houseIds = {"CAT_BOX"}}, EarnPlacement::QUEST, [] { return true; }).Fly(Vec2());
    Frames(0.1);
    SceneObject* box = Ui().GetSafeArea()->FindActive("PostBoxIcon");
    ASSERT_TRUE(box);
    // The flying letter aims at the centre of an icon that appeared just now, so the distance
    // between them must be next to nothing.
    const Vec2 way = Ui().FlyingParent()->Find("Post_Image")->WorldPosition() - box->Find("Icon")->WorldCentre();
    EXPECT_NEAR(way.Length(), 0, 0.01f);
}

TEST_F(FlyingRewardTest, WhatIsInAnEnvelopeFliesWhenItIsOpen) {
    auto& wallet = *Layouts::Create("PostWallet", Ui().PopupRoot()).Get<UIPostWallet>();
    wallet.SetItem({RewardItemKind::STAMP_BOX, "ROSE", 1, StampDrawResult{"ROSE", true}});
    FlyingRewardInfo reward;
    reward.type = FlyingRewardType::STAMP;
    reward.postWallet = &wallet;
    reward.onComplete = {&Ui(), [this] { completed++; }};
    FlyingRewardManager::Instance()->Flying({reward});
    // The envelope is still opening, so nothing flies yet, but what it will show is already
    // settled.
    Frames(1.5);
    EXPECT_EQ(Seen<UIFlyingReward>(), 0u);
    EXPECT_EQ(wallet.FinalItemID(), "goods_point") << "the player had that stamp";
    Frames(4);
    log.errors.clear(); // there is no picture of it yet
    EXPECT_EQ(completed, 1);
}

TEST_F(FlyingRewardTest, WhatHasNoPlaceInTheSceneHoldsNobodyUp) {
    Rewards rewards;
    // These points have no counter to fly to, but their callback comes all the same. The empty
    // flight has no reward to complete and still ends, hence 1 and 2.
    rewards.goods = {{GamblePoint, 3}};
    Fly(rewards);
    Fly({});
    Frames(1);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(ended, 2);
}

/*
 * Checks how rewards look as icons and how they fly to their counter. Rewards are first turned
 * into items, then into views below a row object, whose labels and sizes are compared. For the
 * flights a layout is created and started, and frames are run to just before and just after the
 * expected landing.
 */
#include "engine/scene/Layout.h"
#include "game/core/LocalizationManager.h"
#include "game/economy/RewardIcons.h"
#include "game/economy/UIFlyingReward.h"
#include "tests/game/economy/EconomyTest.h"

namespace {

using testing::ElementsAre;

// Things without a number have no Label in the rows below, so this list can be shorter than the
// row of icons.
std::vector<std::string> TextsIn(SceneObject& object) {
    std::vector<std::string> texts;
    for (auto label : object.AllBelow<Label>()) texts.push_back(label->text);
    return texts;
}

TEST_F(EconomyTest, RewardsShowAsIcons) {
    SceneObject& row = world->root.AddChild("Row");
    Rewards rewards{.blockIDs = {"FLOWER_01", "OWL_01", "FLOWER_01"},
                    .goods = {{UserGoodsKind::Coin, 20}},
                    .stampBoxes = {"1", "2"}};
    auto views = CreateRewardItemViews(GetRewardItems(rewards, true), row, "RewardIcon", {60, 60});
    // The two flowers share one icon marked x2. The single owl and the two different stamp boxes
    // carry no number, and the coins show 20 without an x.
    EXPECT_THAT(TextsIn(row), ElementsAre("x2", "20"));
    EXPECT_EQ(views[0].icon->RectSize(), (Vec2{60, 60}));
}

TEST_F(EconomyTest, WhateverIsInAPresentLiesOnAPlate) {
    using enum RewardItemKind;
    LocalizationManager::Instance().LoadTextTables({"Common"});
    SceneObject& row = world->root.AddChild("Row");
    auto views = CreateRewardItemViews({{BLOCK, "OWL_01", 2},
                                        {GOODS, "Coin", 1200},
                                        {INFINITE_ENERGY, "", 600},
                                        {STAMP_BOX, Rewards::PostID, 3},
                                        {HOUSE, "CAT_TREE"},
                                        {ANIMAL, "CAT_TREE"}},
                                       row, "post/Prize");
    // 1200 gets its comma and 600 seconds become 10m. The house and the animal are given without a
    // count and add no text, though they do get a plate.
    EXPECT_THAT(TextsIn(row), ElementsAre("x2", "1,200", "10m", "x3"));
    for (auto& [item, plate] : views) {
        // No size was passed this time, so 76 by 76 comes from the plate's own layout.
        EXPECT_EQ(plate->RectSize(), (Vec2{76, 76}));
        EXPECT_TRUE(plate->Get<UIRewardIcon>()->icon->Shown()) << NameOf(item.kind);
    }
}

TEST_F(EconomyTest, RewardsFlyToWhereTheyAreCounted) {
    // Three ways to fly, with the seconds that each takes. A flight of 1.25 must not have landed
    // at 1.20, and must have landed exactly once at 1.35, with its object gone.
    for (auto [start, seconds] :
         std::initializer_list<std::pair<std::function<void(UIFlyingReward&, RewardFlight)>, double>>{
             {[](auto&icon, auto flight) { icon.Flying(flight); }, 1.25},
             {[](auto&icon, auto flight) { icon.Flying(flight, true, true); }, 2.05},
             {[](auto&icon, auto flight) { icon.FlyingPass(flight, 0.2f); }, 0.7}}) {
        int landed = 0;
        // It has to be a Ref, as it is asked again after the flight has destroyed the object.
        Ref<SceneObject> object = &Layouts::Create("FlyingReward", &world->root);
        start(*object->Get<UIFlyingReward>(),
              {"Coin", {1, 1}, {3, 5}, {100, 100}, {60, 60}, {object, [&] { landed++; }}});
        // The icon must be at its start before the first frame has run, or it would flash up
        // elsewhere.
        EXPECT_EQ(object->WorldPosition(), (Vec2{1, 1}));
        Frames(seconds - 0.05);
        EXPECT_EQ(landed, 0);
        EXPECT_TRUE(object);
        Frames(0.15);
        EXPECT_EQ(landed, 1);
        EXPECT_FALSE(object);
    }
}

} // namespace

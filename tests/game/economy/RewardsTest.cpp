/*
 * Covers rewards from their text form to what they leave in the save. Rewards are read and written
 * as JSON, a reward box is watched through a listener while it is filled, saved and loaded, and
 * the level table is checked against the block table. The last test raises levels with given
 * experience, restarts in between and climbs to the top.
 */
#include "game/blocks/BlockInfoManager.h"
#include "game/core/JsonTableAsset.h"
#include "tests/game/economy/EconomyTest.h"

namespace {

using testing::ElementsAre;
using testing::Pair;
using enum UserGoodsKind;

TEST_F(EconomyTest, ARewardIsReadFromAnObjectOrAText) {
    std::string text = R"({"blockIDs":["A","A","B"],"goods":[{"goodsType":3,"count":5}],"infiniteEnergy":[60]})";
    Rewards rewards = FromText<Rewards>(text);
    EXPECT_THAT(rewards.GetBlockCounts(), ElementsAre(Pair("A", 2), Pair("B", 1)));
    EXPECT_THAT(rewards.GetGoodsCounts(), ElementsAre(Pair("Coin", 5)));
    EXPECT_EQ(ToText(rewards), text);
    // ToText puts the JSON in quotes, so here the reward is read from a text within JSON. The
    // unquoted and the quoted form must give the same result.
    EXPECT_EQ(ToText(FromText<Rewards>(ToText(text))), text);
    EXPECT_EQ(ToText(FromText<Rewards>(R"("")")), "{}");
    // goodsType may be a number or a name. The 3 above was Coin, and it is written back as a
    // number.
    EXPECT_EQ(FromText<Rewards>(R"({"goods":[{"goodsType":"Jewel"}]})").goods[0].goodsType, Jewel);
    EXPECT_ANY_THROW(FromText<Rewards>(R"("{")"));
}

TEST_F(EconomyTest, TheRewardBoxTellsOfChanges) {
    RewardBlockBox& box = RewardBlockBox::GetInstance("CharacterStory");
    int changes = 0;
    box.AddChangedListener(nullptr, [&] { changes++; });
    EXPECT_EQ(box.TakeBlock(), "");
    box.Clear();
    box.Load();
    EXPECT_EQ(changes, 0);
    for (auto id : {"A", "B", "A"}) box.AddBlock(id);
    EXPECT_TRUE(box.RemoveBlock("A"));
    EXPECT_FALSE(box.RemoveBlock("C"));
    // Three blocks came and one went, yet the count is 3 and not 4. The A that went was the first
    // one, so B now leads.
    EXPECT_EQ(changes, 3);
    EXPECT_THAT(box.GetBlockIDs(), ElementsAre("B", "A"));
    box.Save();
    box.Load();
    EXPECT_EQ(changes, 3);
    box.Clear();
    box.Load();
    // Clear empties the box in memory but not in the save, so Load brings B and A back. That makes
    // two more changes, 3 + 2 = 5.
    EXPECT_EQ(changes, 5);
}

TEST_F(EconomyTest, LevelsRewardWithBlocksThatThereAre) {
    auto& blocks = BlockInfoManager::Instance();
    blocks.LoadTables({"BlockInfoExcel.Main"});
    // An unknown block is reported with its level here, and not first noticed by whoever reaches
    // that level.
    for (auto& row : Table<UserLevelInfo>("UserLevelExcel"))
        for (auto& id : row.jsonRewards.blockIDs) EXPECT_TRUE(blocks.GetBlockInfo(id)) << row.nextLevel << " " << id;
}

TEST_F(EconomyTest, LevelsFollowExperienceWhenAsked) {
    auto& levels = UserLevelManager::Instance();
    // LevelUp takes the total experience. One point less than the span is too little, and three
    // more reach level 2 with 3 left over.
    int first = levels.GetLevelExpSpan();
    EXPECT_FALSE(levels.LevelUp(first - 1));
    EXPECT_TRUE(levels.LevelUp(first + 3));
    EXPECT_EQ(levels.Level(), 2);
    EXPECT_EQ(levels.GetLevelExp(first + 3), 3);
    KillAndStart(); // a level that has been reached stays
    EXPECT_EQ(UserLevelManager::Instance().Level(), 2);
    // This test puts no experience into the goods, LevelUp was merely told a number. After the
    // restart they hold what the saved level needs at least.
    EXPECT_EQ(Count(Exp), first);

    auto& restarted = UserLevelManager::Instance();
    // Experience can't run out at INT32_MAX, so it is the end of the table that makes LevelUp
    // return false.
    while (restarted.LevelUp(INT32_MAX)) {
    }
    EXPECT_TRUE(restarted.IsMaxLevel());
    EXPECT_EQ(restarted.GetLevelExpSpan(), -1);
    EXPECT_EQ(ToText(restarted.GetLevelRewards()), "{}");
}

} // namespace

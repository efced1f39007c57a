/*
 * Replaces the saved values with one broken text after another, restarts the game on them, earns a
 * little and restarts again to see that it was kept. The rounds share one game, so each has to
 * leave the board as the next one needs it.
 */
#include "game/core/LocalPreferences.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "tests/game/board/BoardTest.h"

// Whatever stands in the place of what was saved, the game starts, and what is earned from then on is kept.
TEST_F(BoardTest, NoRubbishInTheSavesStopsTheGame) {
    const std::string deep(100'000, '[');
    // In UTC the last start lies 14 hours before year 1, and its 9,999,999 days outlast the 3.65
    // million or so of the years 1 to 9999.
    const std::string texts[]{"",
                              "null",
                              "-7",
                              "1e999",
                              "\"Coin\"",
                              "[{]",
                              "\xff\xfe{",
                              deep,
                              deep + std::string(deep.size(), ']'),
                              R"([1, "A", null, [], {"BlockID": {}, "questID": 5}])",
                              R"({"Coin": "many", "Exp": -3, "": 1, "version": [], "questHistory": {"x": 1}})",
                              R"({"startTime": "9999-12-31T23:59:59+14:00", "chargeSecond": -1, "duration": "1:2",
                                  "durations": [5]})",
                              R"({"startTime": "0001-01-01T00:00:00+14:00", "duration": "9999999.00:00:00"})"};
    Start(Saved({{"TOOL_01", {0, 0}}}));
    SaveDataManager::Instance().SaveAll();
    const auto keys = LocalPreferences::Instance().Read<std::set<std::string>>("SaveKeyList");
    // With an empty list the loop below would put the texts nowhere.
    EXPECT_GT(keys.size(), 10u);
    for (auto& text : texts) {
        SCOPED_TRACE(text.substr(0, 30));
        // The save under key stays whole, because the block at {0, 0} is needed for the bag below.
        for (auto& name : keys)
            if (name != key) SaveDataManager::Instance().SetString(name, text);
        SaveDataManager::Instance().Flush();
        StartAgain();
        // Errors logged while the rubbish is read are allowed; only what comes after counts.
        log.errors.clear();

        auto& goods = GoodsManager::Instance();
        const int coins = goods.GetGoods(UserGoodsKind::Coin);
        EXPECT_TRUE(goods.AddGoods(UserGoodsKind::Coin, 7));
        RewardBlockBox::GetInstance("Main").AddBlock("TOOL_02");
        EXPECT_TRUE(Bag().Add(*Map().TryGetBlock({0, 0}), 0));
        SaveDataManager::Instance().SaveAll();
        StartAgain();
        EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 7);
        EXPECT_THAT(RewardBlockBox::GetInstance("Main").GetBlockIDs(), testing::Contains("TOOL_02"));
        EXPECT_EQ(Bag().Blocks().size(), 1u);
        EXPECT_THAT(log.errors, testing::IsEmpty());
        // The block has gone into the bag, so the next round needs a new one here, saved because
        // that round restarts before it uses it.
        Grid().SetGrid(Saved({{"TOOL_01", {0, 0}}}));
        Steps(2);
        SaveDataManager::Instance().SaveAll();
    }
}

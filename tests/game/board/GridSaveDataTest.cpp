/*
 * Works on the saved text of the board without a board scene, as the town does. Store() puts a
 * text under the board's key, Load() reads it, blocks are counted and consumed, and Save() writes
 * the result for Stored() to show.
 */
#include "game/board/GridSaveData.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/core/SaveDataManager.h"
#include "tests/game/core/GameTest.h"

class GridSaveDataTest : public GameTest {
protected:
    GridSaveDataTest() { BlockInfoManager::Instance().LoadTables({"BlockInfoExcel.Main"}); }

    void Store(const std::string& text) { SaveDataManager::Instance().SetString(key, text); }
    std::string Stored() { return *SaveDataManager::Instance().GetString(key); }

    static constexpr const char* key = "Main_Grid_MainInGame";
    GridSaveData board{"Main"};
};

TEST_F(GridSaveDataTest, TheTownTakesBlocksFromTheSavedBoard) {
    Store(
        R"([{"BlockID": "TOOL_01", "QuestAndMaterialState": true, "QuestAndMaterialPriority": 0, "GridPoint": {"x": 1}},
              {"BlockID": "TOOL_01", "QuestAndMaterialState": true, "QuestAndMaterialPriority": 5, "GridPoint": {"x": 2}},
              {"BlockID": "TOOL_01", "QuestAndMaterialState": false, "GridPoint": {"x": 3}},
              {"BlockID": "SCISSORS_01", "QuestAndMaterialState": true, "GridPoint": {"x": 5}},
              {"BlockID": "SCISSORS_01", "QuestAndMaterialState": true, "GridPoint": {"x": 4},
               "Components": {"Data": {"ItemBlockComponent": "2"}}}, null]|0)");
    board.Load();
    EXPECT_EQ(board.GetItemCount("TOOL_01"), 2) << "what is covered doesn't count";
    // Blocks are counted here, not what is stacked in them: the "2" at x 4 adds nothing.
    EXPECT_EQ(board.GetItemCount("SCISSORS_01"), 2);
    EXPECT_TRUE(board.HasBlocks("TOOL_01", ""));
    // Both names have to be on the board, and there is no TOOL_02.
    EXPECT_FALSE(board.HasBlocks("TOOL_01", "TOOL_02"));

    int told = 0;
    board.AddBlockListener(nullptr, "TOOL_01", [&] { ++told; });
    // The higher priority goes first, so x 2 with 5 is taken before x 1 with 0, although it was
    // saved later.
    EXPECT_EQ(board.GetBlocks("TOOL_01")[0]->GridPoint.x, 2);
    EXPECT_TRUE(board.ConsumeOne("TOOL_01"));
    EXPECT_EQ(board.GetBlocks("TOOL_01")[0]->GridPoint.x, 1);
    // One is still left, so the listener stays silent; it has been told once when none remains and
    // a further try has failed.
    EXPECT_EQ(told, 0);
    EXPECT_TRUE(board.ConsumeOne("TOOL_01"));
    EXPECT_FALSE(board.ConsumeOne("TOOL_01"));
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(board.ConsumeOne("SCISSORS_01"));

    board.Save();
    EXPECT_THAT(Stored(), testing::EndsWith("|0")) << "the board itself still has to turn its rows around";
    // Loading again shows that the consumed blocks are gone from the text as well, not just from
    // memory.
    board.Load();
    EXPECT_EQ(board.GetItemCount("SCISSORS_01"), 1);
    EXPECT_TRUE(board.ConsumeOne("SCISSORS_01"));
    EXPECT_FALSE(board.ConsumeOne("SCISSORS_01")) << "nobody knows how many lie in the other one";
}

TEST_F(GridSaveDataTest, WhatCantBeReadStays) {
    Store("[{]|1");
    board.Load();
    EXPECT_EQ(log.errors.size(), 1u);
    log.errors.clear();
    // After a failed load there is nothing to write that could replace the old text, so it has to
    // stay the same to the letter.
    board.Save();
    EXPECT_EQ(Stored(), "[{]|1");
}

/*
 * Checks that boards come back unchanged when they are written as text, and that new blocks get
 * signs in a story's drawing.
 */
#include "engine/base/Content.h"
#include "game/makers/BoardFiles.h"

#include <gtest/gtest.h>

static BlockOnGridSaveData Block(const std::string& id, GridPoint cell, const std::string& cover = "") {
    BlockOnGridSaveData block;
    block.BlockID = id;
    block.GridPoint = cell;
    if (!cover.empty()) block.Components.Data[cover + "DecoBlockComponent"] = cover + "Deco";
    return block;
}

TEST(BoardFiles, WhatIsSavedUnchangedStaysAsItIs) {
    // With an empty list the loop below would pass without checking anything.
    ASSERT_GT(BoardFiles::Names().size(), 40u);
    for (auto& name : BoardFiles::Names()) {
        const SavedBoard board = BoardFiles::Read(name);
        const std::string text = BoardFiles::TextOf(name, board);
        // The start board is compared by its content, the others letter by letter with their
        // files.
        if (name == BoardFiles::start)
            EXPECT_EQ(SavedBoard::Read(text).Write(), board.Write());
        else
            EXPECT_EQ(text, Content::ReadText(Content::Path("boards", "stories", name + ".json")));
    }
}

TEST(BoardFiles, AStoryGetsNewSignsForNewBlocks) {
    SavedBoard board = BoardFiles::Read("OLIVE_1");
    board.blocks = {Block("OWL_01", {0, 0}), Block("OWL_01", {1, 0}, "Seal"), Block("OWL_01", {2, 0}, "Hindrance"),
                    Block("OWL_02", {3, 0}), Block("OWL_01", {4, 0})};
    const Json drawn = Json::parse(BoardFiles::TextOf("OLIVE_1", board));
    const std::string row = drawn["rows"][0];
    // Five blocks need three entries. Equal plain blocks share a sign, and the sealed block's
    // letter is the capital of the hindered one's.
    EXPECT_EQ(row[0], row[4]);
    EXPECT_NE(row[0], row[3]);
    EXPECT_EQ(row[1], std::toupper(row[2]));
    EXPECT_EQ(drawn["blocks"].size(), 3u);
    EXPECT_EQ(drawn["blocks"][std::string{row[2]}], "OWL_01");
}

/*
 * Turns the drawn rows of a story's board into a SavedBoard, with one block for each sign but the
 * dot.
 */
#include "game/stories/StoryBoard.h"

#include "engine/base/Content.h"

MEMBERS(StoryBoard, rows, blocks)

SavedBoard StoryBoard::Read(const std::string& questID) {
    const auto file = Content::Path("boards/stories", questID + ".json");
    const auto drawn = Content::Read<StoryBoard>(file);
    SavedBoard board;
    for (size_t y = 0; y < drawn.rows.size(); ++y)
        for (size_t x = 0; x < drawn.rows[y].size(); ++x) {
            const char sign = drawn.rows[y][x];
            if (sign == '.') continue;
            // The letter picks the block and its case the cover: if blocks names X for "a", then
            // "a" is X pinned down and "A" is X sealed. Keys must be small letters, as the sign is
            // lowered before the search.
            const bool isSealed = std::isupper(sign);
            auto known = drawn.blocks.find({char(std::tolower(sign))});
            if (known == drawn.blocks.end()) throw ContentError(file, "blocks", fmt::format("nothing for {}", sign));
            BlockOnGridSaveData block;
            block.BlockID = known->second;
            // The fourth sign of the third row lies at {3, 2}.
            block.GridPoint = {int(x), int(y)};
            if (isSealed) block.Components.Data["SealDecoBlockComponent"] = "SealDeco";
            if (!isSealed && std::isalpha(sign)) block.Components.Data["HindranceDecoBlockComponent"] = "HindranceDeco";
            board.blocks.push_back(std::move(block));
        }
    return board;
}

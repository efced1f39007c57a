/*
 * Turns a board into the text it is saved as and back. Text takes the save, or else the start grid
 * from the content files; Read parses either, and Write joins blocks and version again.
 */
#include "game/board/SavedBoard.h"

#include "engine/base/Content.h"
#include "game/core/SaveDataManager.h"

std::string SavedBoard::Text(const std::string& gameName, const std::string& gridName) {
    auto saved = SaveDataManager::Instance().GetString(Key(gameName, gridName));
    return saved ? *saved : StartText(gridName);
}

std::string SavedBoard::StartText(const std::string& gridName) {
    auto file = Content::Path("boards", "StartGrid_" + gridName + ".txt");
    return std::filesystem::exists(file) ? Content::ReadText(file) : "";
}

SavedBoard SavedBoard::Read(const std::string& text) {
    SavedBoard board;
    if (text.empty()) return board;
    const size_t bar = text.find('|');
    const Json list = ParseJson(text.substr(0, bar));
    if (!list.is_array()) FailReading("a list of blocks", list);
    std::vector<std::optional<BlockOnGridSaveData>> blocks; // those that weren't to be saved are null
    board.problem = ReadWhatFits([&] {
        ReadValue(list, blocks);
        // Without a bar the text is of version 0: "[]|1" gives 1, "[]" gives 0.
        board.version = bar == text.npos ? 0 : FromText<int>(text.substr(bar + 1));
    });
    // An empty list is a valid empty board, but a list of which nothing could be read is an error.
    if (blocks.empty() && !list.empty()) throw RecordError("none of its blocks can be read: " + board.problem);
    for (auto& block : blocks)
        if (block) board.blocks.push_back(std::move(*block));
    return board;
}

std::string SavedBoard::Write() const { return ToText(blocks) + "|" + std::to_string(version); }

/*
 * Lists, reads and writes boards in two formats: the start board as a list of blocks with a
 * version, the stories' boards as rows of signs with a legend. The name decides which: start takes
 * the first way, all others the second. Write gets its text from TextOf, and for a story that
 * redraws the file already there, so the file has to exist.
 */
#include "game/makers/BoardFiles.h"

#include "engine/base/Content.h"
#include "game/stories/StoryBoard.h"

#include <fstream>

static std::filesystem::path FileOf(const std::string& name) {
    return name == BoardFiles::start ? Content::Path("boards", "StartGrid_" + name + ".txt")
                                     : Content::Path("boards", "stories", name + ".json");
}

std::vector<std::string> BoardFiles::Names() {
    std::vector<std::string> names;
    for (auto& file : std::filesystem::directory_iterator(Content::Path("boards", "stories")))
        names.push_back(file.path().stem());
    std::ranges::sort(names);
    // Put in after the sorting, so the start board comes first whatever the others are called.
    names.insert(names.begin(), start);
    return names;
}

SavedBoard BoardFiles::Read(const std::string& name) {
    return name == start ? SavedBoard::Read(SavedBoard::StartText(name)) : StoryBoard::Read(name);
}

// Drops the line breaks but makes a space of those after a comma, so members come out as {"a": 1,
// "b": 2}. Breaks inside strings are escaped in JSON and stay as they are.
static std::string InOneLine(const Json& json) {
    std::string line;
    for (char letter : json.dump(0)) // which has a line for each member
        if (letter != '\n')
            line += letter;
        else if (line.back() == ',')
            line += ' ';
    return line;
}

static const BlockOnGridSaveData* At(const SavedBoard& board, GridPoint cell) {
    auto found = std::ranges::find(board.blocks, cell, &BlockOnGridSaveData::GridPoint);
    return found == board.blocks.end() ? nullptr : &*found;
}

// A sign that stands for the block in a drawn board; a new one if need be.
static char SignFor(const BlockOnGridSaveData& block, StoryBoard& drawn) {
    const bool isSealed = block.Components.Data.contains("SealDecoBlockComponent");
    const bool isCovered = isSealed || block.Components.Data.contains("HindranceDecoBlockComponent");
    // Takes the first sign that is new or already means this block, and enters a new one in the
    // legend. If a belongs to another block, a sealed one gets b in the legend and B in the row. A
    // capital thus tells a seal from a hindrance.
    for (char sign : std::string_view(isCovered ? "abcdefghijklmnopqrstuvwxyz" : "1234567890+*#%&=!?$@"))
        if (drawn.blocks.try_emplace({sign}, block.BlockID).first->second == block.BlockID)
            return isSealed ? char(std::toupper(sign)) : sign;
    throw std::runtime_error("a story's board can't have so many kinds of blocks");
}

// Whatever hasn't changed keeps its sign.
static std::string Draw(const std::string& name, const SavedBoard& board) {
    // Read twice: as rows and legend to draw on, and as blocks to compare with. The rows keep the
    // size they have in the file.
    auto drawn = Content::Read<StoryBoard>(FileOf(name));
    const SavedBoard before = StoryBoard::Read(name);
    std::string rows, signs;
    for (size_t y = 0; y < drawn.rows.size(); ++y) {
        for (size_t x = 0; x < drawn.rows[y].size(); ++x) {
            const GridPoint cell{int(x), int(y)};
            const auto block = At(board, cell), old = At(before, cell);
            // Compares the whole saved text, so a change in a component counts as well as another
            // block.
            const bool isSame = block && old && ToText(*block) == ToText(*old);
            if (!isSame) drawn.rows[y][x] = block ? SignFor(*block, drawn) : '.';
            // The legend has its letters in lower case, so a B in a row has to count as a use of
            // b.
            signs += char(std::tolower(drawn.rows[y][x]));
        }
        rows += fmt::format("{}    \"{}\"", y ? ",\n" : "", drawn.rows[y]);
    }
    // Signs that no longer occur in the rows leave the legend and are free for a later drawing.
    std::erase_if(drawn.blocks, [&](auto& entry) { return signs.find(entry.first) == signs.npos; });
    return fmt::format("{{\n  \"rows\": [\n{}\n  ],\n  \"blocks\": {}\n}}\n", rows, InOneLine(Json(drawn.blocks)));
}

std::string BoardFiles::TextOf(const std::string& name, const SavedBoard& board) {
    if (name != start) return Draw(name, board);
    std::string blocks;
    for (auto& block : board.blocks) blocks += (blocks.empty() ? "\n  " : ",\n  ") + InOneLine(Json(block));
    return fmt::format("[{}\n]|{}", blocks, board.version);
}

void BoardFiles::Write(const std::string& name, const SavedBoard& board) {
    // The new text goes to a file beside the old one, so a failed write leaves the old board
    // whole.
    const auto file = FileOf(name), fresh = file.parent_path() / (name + ".new");
    if (!(std::ofstream(fresh, std::ios::binary) << TextOf(name, board)).flush())
        throw std::runtime_error("the board's file can't be written");
    std::filesystem::rename(fresh, file); // somebody may be reading the old one
}

#pragma once

#include "engine/scene/Event.h"
#include "game/blocks/GridPoint.h"

#include <optional>
#include <string>
#include <vector>

class Block;

// Why a block comes onto a board.
ENUM(BlockAddCause, None, RewardBox, Merge, CreateBlock, Inventory)

// Which block stands where on a board: one to a cell, each on one cell. A change that can't be made changes nothing and
// returns false.
class GridMap {
public:
    GridMap(int columns, int rows) : columns(columns), rows(rows) {}

    int Columns() const { return columns; }
    int Rows() const { return rows; }
    void AddRow();
    bool IsOutside(GridPoint cell) const { return cell.x < 0 || cell.y < 0 || cell.x >= columns || cell.y >= rows; }

    struct Entry {
        GridPoint cell;
        Block* block;
    };
    // In the order in which they came.
    const std::vector<Entry>& Blocks() const { return entries; }
    Block* TryGetBlock(GridPoint cell) const;
    bool HasBlock(GridPoint cell) const { return TryGetBlock(cell); }
    std::optional<GridPoint> TryGetGridPoint(const Block& block) const;
    bool ContainsBlock(const Block& block) const { return TryGetGridPoint(block).has_value(); }

    // All blocks of a kind, and those of them that quests and recipes may take.
    std::vector<Block*> GetBlocks(const std::string& blockID) const;
    std::vector<Block*> GetCountedBlocks(const std::string& blockID) const;

    bool Add(GridPoint cell, Block& block, BlockAddCause cause);
    bool Remove(Block& block);
    bool Move(Block& block, GridPoint cell);
    bool Swap(Block& first, Block& second);
    // Forgets all blocks and tells nobody but `blocksChanged`: another board takes the place of this one.
    void Clear();

    // The second one may also come from elsewhere, such as the bag.
    bool CanMerge(const Block& first, const Block& second) const;
    // Takes both away and returns the first one's cell. Whoever has put there what came of them raises `mergeEvent`.
    std::optional<GridPoint> RemoveForMerge(Block& first, Block& second);

    // The nearest empty cells, at most so many. The second also considers the cell itself.
    std::vector<GridPoint> GetEmptyGridPoints(GridPoint cell, int count) const;
    std::vector<GridPoint> FindEmptyGridPoints(GridPoint cell, int count) const;
    // The cells at the nearest distances: 1 are the four beside it, 2 are also the four at its corners.
    std::vector<GridPoint> GetGridPointsInRange(GridPoint cell, int range) const;
    std::vector<GridPoint> GetEmptyGridPointsInRange(GridPoint cell, int range) const;

    Event<Block&, BlockAddCause> blockAddEvent;
    Event<GridPoint> blockRemoveEvent, mergeEvent;
    Event<GridPoint> vacatedEvent;           // a block has gone from there, or the cell is new
    Event<const std::string&> blocksChanged; // how many of a kind there are, or count for quests

private:
    std::vector<GridPoint> ByDistance(GridPoint from) const;

    int columns, rows;
    // A board has so few blocks that looking through them all is quick.
    std::vector<Entry> entries;
};

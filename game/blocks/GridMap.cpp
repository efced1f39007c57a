/*
 * Keeps the board as a list of blocks with their cells, and answers questions by searching it.
 * Changes check their conditions first, then alter the list, and only then raise events, so
 * listeners find the new state. Searches for cells near a place all go through `ByDistance`, which
 * sets their order.
 */
#include "game/blocks/GridMap.h"

#include "game/blocks/Block.h"

#include <set>

// Squared, which is enough for comparing: a diagonal neighbour is at 2, a cell two steps to the
// side at 4.
static int Distance(GridPoint a, GridPoint b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); }

void GridMap::AddRow() {
    // Counted first, so that a listener can already put a block into the new cells.
    ++rows;
    for (int x = 0; x < columns; x++) vacatedEvent({x, rows - 1});
}

Block* GridMap::TryGetBlock(GridPoint cell) const {
    auto found = std::ranges::find(entries, cell, &Entry::cell);
    return found != entries.end() ? found->block : nullptr;
}

std::optional<GridPoint> GridMap::TryGetGridPoint(const Block& block) const {
    auto found = std::ranges::find(entries, &block, &Entry::block);
    return found != entries.end() ? std::optional(found->cell) : std::nullopt;
}

std::vector<Block*> GridMap::GetBlocks(const std::string& blockID) const {
    std::vector<Block*> blocks;
    for (auto& entry : entries)
        if (entry.block->ID() == blockID) blocks.push_back(entry.block);
    return blocks;
}

std::vector<Block*> GridMap::GetCountedBlocks(const std::string& blockID) const {
    auto blocks = GetBlocks(blockID);
    std::erase_if(blocks, [](Block* block) { return !block->questAndMaterialState.IsAvailable(); });
    return blocks;
}

bool GridMap::Add(GridPoint cell, Block& block, BlockAddCause cause) {
    // These checks keep one block to a cell and each block on one cell; the searches rely on it by
    // stopping at the first match.
    if (IsOutside(cell) || HasBlock(cell) || ContainsBlock(block)) return false;
    entries.push_back({cell, &block});
    blockAddEvent(block, cause);
    blocksChanged(block.ID());
    return true;
}

bool GridMap::Remove(Block& block) {
    // Looked up before the entry goes, since the events still need the cell. The block itself must
    // outlive them, as its ID is read for the last one.
    auto cell = TryGetGridPoint(block);
    if (!cell) return false;
    std::erase_if(entries, [&](auto& entry) { return entry.block == &block; });
    blockRemoveEvent(*cell);
    vacatedEvent(*cell);
    blocksChanged(block.ID());
    return true;
}

bool GridMap::Move(Block& block, GridPoint to) {
    auto entry = std::ranges::find(entries, &block, &Entry::block);
    // A block's own cell counts as taken, so a move to where it stands returns false and tells
    // nobody.
    if (entry == entries.end() || IsOutside(to) || HasBlock(to)) return false;
    GridPoint from = std::exchange(entry->cell, to);
    block.OnChangeGridPoint(from, to);
    vacatedEvent(from);
    return true;
}

bool GridMap::Swap(Block& first, Block& second) {
    auto a = std::ranges::find(entries, &first, &Entry::block), b = std::ranges::find(entries, &second, &Entry::block);
    // Equal iterators mean the same block twice, or that neither is here.
    if (a == b || a == entries.end() || b == entries.end()) return false;
    std::swap(a->cell, b->cell);
    // Copied before the blocks are told, as their reactions may change the list. The cells are
    // already swapped: if the first stood on (0,0) and the second on (2,1), `firstCell` is (2,1).
    // No cell falls empty, so `vacatedEvent` isn't raised.
    GridPoint firstCell = a->cell, secondCell = b->cell;
    first.OnChangeGridPoint(secondCell, firstCell);
    second.OnChangeGridPoint(firstCell, secondCell);
    return true;
}

void GridMap::Clear() {
    // Collected before the list is emptied, and as a set, so that each kind is announced once
    // however many blocks it had.
    std::set<std::string> kinds;
    for (auto& entry : entries) kinds.insert(entry.block->ID());
    entries.clear();
    for (auto& kind : kinds) blocksChanged(kind);
}

bool GridMap::CanMerge(const Block& first, const Block& second) const {
    return &first != &second && first.ID() == second.ID() && first.mergeState.IsAvailable() &&
           second.mergeState.IsAvailable() && ContainsBlock(first);
}

std::optional<GridPoint> GridMap::RemoveForMerge(Block& first, Block& second) {
    if (!CanMerge(first, second)) return {};
    auto cell = TryGetGridPoint(first);
    Remove(first);
    // Does nothing if the second one isn't on this board.
    Remove(second);
    return cell;
}

// All other cells, the nearest first; none for a cell that lies outside.
std::vector<GridPoint> GridMap::ByDistance(GridPoint from) const {
    std::vector<GridPoint> cells;
    if (IsOutside(from)) return cells;
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x)
            if (GridPoint cell{x, y}; cell != from) cells.push_back(cell);
    // Stable, so cells equally far stay in row order: around (1,1) come (1,0), (0,1), (2,1),
    // (1,2).
    std::ranges::stable_sort(cells, {}, [&](GridPoint cell) { return Distance(from, cell); });
    return cells;
}

std::vector<GridPoint> GridMap::GetEmptyGridPoints(GridPoint from, int count) const {
    std::vector<GridPoint> empty;
    for (GridPoint cell : ByDistance(from)) {
        if (int(empty.size()) >= count) break;
        if (!HasBlock(cell)) empty.push_back(cell);
    }
    return empty;
}

std::vector<GridPoint> GridMap::FindEmptyGridPoints(GridPoint from, int count) const {
    // A free cell is itself the nearest and takes one of the places, so a count of 3 leaves 2 for
    // the others.
    if (HasBlock(from) || IsOutside(from)) return GetEmptyGridPoints(from, count);
    auto cells = GetEmptyGridPoints(from, count - 1);
    cells.insert(cells.begin(), from);
    return cells;
}

std::vector<GridPoint> GridMap::GetGridPointsInRange(GridPoint from, int range) const {
    std::vector<GridPoint> near;
    int distance = 0;
    for (GridPoint cell : ByDistance(from)) {
        // The range counts distinct distances, not cells. From the middle of a 5 by 5 board with
        // range 2, distance 1 lowers it to 1 and distance 2 to 0; distance 4 then ends the loop,
        // with 8 cells found.
        if (Distance(from, cell) > distance && range-- <= 0) break;
        distance = Distance(from, cell);
        near.push_back(cell);
    }
    return near;
}

std::vector<GridPoint> GridMap::GetEmptyGridPointsInRange(GridPoint from, int range) const {
    auto cells = GetGridPointsInRange(from, range);
    // Taken cells still use up the range: if all within it are full, the result is empty and
    // doesn't reach farther out.
    std::erase_if(cells, [&](GridPoint cell) { return HasBlock(cell); });
    return cells;
}

/*
 * Works out which rooms of a floor lie in line, whether they are complete, and what a round pays.
 * Lines are lists of room numbers, which index both combItemList and the result of Directions, so
 * both have to keep the same order.
 */
#include "game/events/hotel/WeekendRoundData.h"

#include <algorithm>
#include <array>
#include <map>

MEMBERS(WeekendRound, sid, bid, price_type, price, bonus_type, bonus_count, bonus_block, allclear_type, allclear_count,
        allclear_block, share_type, share_count, unlock, limit)
MEMBERS(HoneyCombCell, requireBlock, isComplete)
MEMBERS(WeekendRoundData, roundInfo, rows, combItemList, isShare)

Rewards WeekendRound::RewardOf(UserGoodsKind kind, int count, const std::vector<std::string>& blocks) {
    Rewards rewards;
    for (auto& id : blocks) rewards.Add(id);
    if (kind != UserGoodsKind::None) rewards.goods = {{kind, count}};
    return rewards;
}

// Rooms of a line share one of these: their row, and what stays the same on the way down to the right or to the left,
// half a room at a time.
static std::vector<std::array<int, 3>> Directions(const std::vector<int>& rows) {
    // x counts half rooms from the middle, so it stays whole. A row of 3 has x -2, 0 and 2, the
    // row of 4 below it -3, -1, 1 and 3. From -2 in row 0 to -1 in row 1, x - row stays -2: a step
    // to the lower right.
    std::vector<std::array<int, 3>> rooms;
    for (int row = 0; row < int(rows.size()); ++row)
        for (int x = 1 - rows[row]; x < rows[row]; x += 2) rooms.push_back({row, x - row, x + row});
    return rooms;
}

std::vector<WeekendRoundData::Line> WeekendRoundData::LinesThrough(int cell) const {
    const auto rooms = Directions(rows);
    std::vector<Line> lines(3);
    for (int way = 0; way < 3; ++way)
        for (int other = 0; other < int(rooms.size()); ++other)
            if (rooms[other][way] == rooms[cell][way]) lines[way].push_back(other);
    return lines;
}

WeekendRoundData::Line WeekendRoundData::Snowflake() const {
    // With rows of 3, 4, 5, 4 and 3 this is 19 / 2 = 9, the centre of the row of 5. It is in all
    // three lines, so it is kept out of the rings and added once, in front.
    const int middle = int(combItemList.size()) / 2;
    std::map<int, Line> rings; // by how far they are from there
    for (auto& line : LinesThrough(middle)) {
        const auto centre = std::ranges::find(line, middle);
        for (auto room = line.begin(); room != line.end(); ++room)
            if (room != centre) rings[int(std::abs(room - centre))].push_back(*room);
    }
    Line cells{middle};
    for (auto& [distance, ring] : rings) cells.insert(cells.end(), ring.begin(), ring.end());
    return cells;
}

bool WeekendRoundData::IsComplete(const Line& line) const {
    return std::ranges::all_of(line, [&](int cell) { return combItemList[cell].isComplete; });
}

bool WeekendRoundData::IsAllClear() const { return std::ranges::all_of(combItemList, &HoneyCombCell::isComplete); }

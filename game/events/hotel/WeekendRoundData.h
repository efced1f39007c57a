#pragma once

#include "game/economy/Pay.h"
#include "game/economy/Rewards.h"

// What a floor of the hotel costs and brings.
struct WeekendRound {
    RECORD(WeekendRound)
    int sid = 0;                                    // of a series, from which the weekend's floors are drawn
    std::string bid;                                // of its boards; ends with the number of the floor
    UserGoodsKind price_type = UserGoodsKind::None; // to get up there
    int price = 0;
    UserGoodsKind bonus_type = UserGoodsKind::None; // for the three long rows
    int bonus_count = 0;
    std::vector<std::string> bonus_block;
    UserGoodsKind allclear_type = UserGoodsKind::None; // for all rooms
    int allclear_count = 0;
    std::vector<std::string> allclear_block;
    UserGoodsKind share_type = UserGoodsKind::None; // for showing it to others
    int share_count = 0;
    std::string unlock, limit; // quests between which it is there

    int Number() const { return bid.back() - '0'; }
    Price GetPrice() const { return {price_type, price}; }
    Rewards Bonus() const { return RewardOf(bonus_type, bonus_count, bonus_block); }
    Rewards AllClear() const { return RewardOf(allclear_type, allclear_count, allclear_block); }
    Rewards Share() const { return RewardOf(share_type, share_count, {}); }

private:
    static Rewards RewardOf(UserGoodsKind kind, int count, const std::vector<std::string>& blocks);
};

// A room, and what its guest misses.
struct HoneyCombCell {
    RECORD(HoneyCombCell)
    std::string requireBlock;
    bool isComplete = false; // he has it, and sleeps
};

// A floor as it is this weekend. Its rooms are numbered row by row, from the upper left.
struct WeekendRoundData {
    RECORD(WeekendRoundData)
    WeekendRound roundInfo;
    std::vector<int> rows; // how many rooms are in each
    std::vector<HoneyCombCell> combItemList;
    bool isShare = false; // others have seen it

    using Line = std::vector<int>;
    // The rows through a room: across, to the lower right, and to the lower left.
    std::vector<Line> LinesThrough(int cell) const;
    // The three long ones, from the middle outwards.
    Line Snowflake() const;
    bool IsComplete(const Line& line) const;
    bool IsAllClear() const;
};

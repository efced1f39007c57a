#pragma once

#include "engine/base/DateTime.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/Singleton.h"
#include "game/economy/Rewards.h"

#include <optional>

// The rows of the cat's month.

// One of the steps: what lies there for everybody, and what for the cushion.
struct PassReward {
    RECORD(PassReward)
    int index = 0, step = 0, goal = 0;
    std::string reward;
    int count = 0;
    std::string special; // without one it is the month's house
    int special_count = 0;
};

struct PassConfig {
    RECORD(PassConfig)
    int index = 0;
    std::string unlock; // the quest from which on she does it
    DateTime unlock_date_start, unlock_date_end;
    int count = 0;          // of mice that come at once with the cushion
    int repeat_require = 0; // mice for each reward after the last step
    std::string repeat_reward;
    std::vector<PassReward> steps;
};

// What she moves into, and who wants it back.
struct PassHouse {
    RECORD(PassHouse)
    int month = 1;
    std::string hid, owner;
};

// How she looks afterwards.
struct PassAnimal {
    RECORD(PassAnimal)
    int month = 1;
    std::string aid;
};

// What all of a year has more than in the one before, so that nobody pays for what he has.
struct PassYear {
    RECORD(PassYear)
    int year = 0;
    std::string variation;
};

// What a mission belongs to. The list shows them in the order of their table.
ENUM(PassMissionCategory, NONE, NORMAL, ACCUMULATE, SELECT, FIX, PASS)
// What it counts.
ENUM(PassMissionKind, ENERGY_USE, LOGIN, BLOCK, MERGE, MISSION_CLEAR, EXPLORE_COMPLETE, CHANGE_CREATE_COMPLETE,
     GET_SPOT_REWARD)

struct PassCategory {
    RECORD(PassCategory)
    PassMissionCategory cid = PassMissionCategory::NONE;
    int limit_count = 0; // 0 is all there are
};

struct PassMissionInfo {
    RECORD(PassMissionInfo)
    PassMissionCategory cid = PassMissionCategory::NONE;
    std::string mid;
    int index = -1; // of the config, -1 for all
    PassMissionKind mission = PassMissionKind::MERGE;
    std::string block;
    int count = 1, reward_count = 0;
    std::string unlock;
    double limit = 0, delay = 0; // seconds that it is there, and that its place then stays empty
};

class PassTables : public Singleton<PassTables> {
public:
    // A month begins with its first day and keeps what it has begun with.
    const PassConfig* ConfigOf(DateTime month) const;
    // None if she doesn't move in that month.
    std::optional<PassHouse> HouseOf(DateTime month) const;
    std::optional<PassAnimal> AnimalOf(DateTime month) const;

    // What all that she has in that year has more than before.
    std::string VariationOf(int year) const;

    Rewards ToRewards(const PassReward& row, bool isSpecial, DateTime month) const;

    const std::vector<PassCategory> categories = Table<PassCategory>(key, "PassCategory");
    const std::vector<PassMissionInfo> missions = Table<PassMissionInfo>(key, "PassMissionInfo");

private:
    static constexpr const char* key = "EventExcel.Pass";
    void Init() override;

    std::vector<PassConfig> configs;
    const std::vector<PassYear> years = Table<PassYear>(key, "PassYear");
    const std::vector<PassHouse> houses = Table<PassHouse>(key, "PassHouse");
    const std::vector<PassAnimal> animals = Table<PassAnimal>(key, "PassAnimal");
};

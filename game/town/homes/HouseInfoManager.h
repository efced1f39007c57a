#pragma once

#include "game/core/Saved.h"
#include "game/core/Singleton.h"

#include <optional>

// The plots on which the player decides what stands there.
ENUM(HouseKind, CAT, SEASON, SEASON_1, SEASON_2, ANNIVERSARY, POLARBEAR)

struct HouseInfo {
    RECORD(HouseInfo, category, index, hid, unlock_quest, timeline, isbase, appeardirection)
    HouseKind category = HouseKind::CAT;
    int index = 0; // among those of its plot
    std::string hid;
    std::string unlock_quest;     // with which it becomes the player's; others are won
    std::string timeline;         // a film for when it's put there
    bool isbase = false;          // the plot's first one
    bool appeardirection = false; // the film also shows how it came with the story
};

// Their kinds are numbers: a newer version may have plots that this one doesn't know, and finds its houses again.
struct OwnedHouseInfo {
    RECORD(OwnedHouseInfo, houseKind, houseId, isShowAppearDirection)
    int houseKind = 0;
    std::string houseId;
    bool isShowAppearDirection = false; // the town has shown it
};
struct CurrentHouseInfo {
    RECORD(CurrentHouseInfo, houseKind, currentHouseID)
    int houseKind = 0;
    std::string currentHouseID;
};
struct UserHouseData {
    RECORD(UserHouseData, houses, currentHouseInfos)
    std::vector<OwnedHouseInfo> houses;
    std::vector<CurrentHouseInfo> currentHouseInfos;
};

// Which houses the player has, and which of them stand in the town. Whoever changes that saves it.
class HouseInfoManager : public Singleton<HouseInfoManager>, public ISaveLoad {
public:
    const HouseInfo* GetHouseInfo(const std::string& hid) const;
    bool IsOwnedHouse(const std::string& hid) const;
    void AddOwnedHouse(const std::string& hid);
    // In the order of their table.
    std::vector<std::string> GetOwnedHouses(HouseKind kind) const;
    std::string GetCurrentHouseID(HouseKind kind) const;
    // The first one on a plot is the story's own; what he has won before that can be seen waits.
    void SetCurrentHouse(HouseKind kind, const std::string& hid);
    // The day of the story that brings the plot for it, if it has to wait for that.
    std::optional<int> GetWaitingDay(const std::string& hid) const;

    // Whether the player has seen it come. Won or given by the story, it does so on his next visit.
    bool IsAppearDirectionShown(const std::string& hid) const;
    void SetAppearDirectionShown(const std::string& hid);

    // What the story has given him since is his, and what shall stand there.
    void Unlock();
    // What it had put there when somebody asked for that quest.
    std::string GetHouseOf(HouseKind kind, const std::string& questID) const;

private:
    void Init() override;
    const HouseInfo* GetBaseHouse(HouseKind kind) const;
    void Place(HouseKind kind, const std::string& hid);

    Saved<UserHouseData> userData{*this, "HouseInfo"};
    std::vector<HouseInfo> rows;
};

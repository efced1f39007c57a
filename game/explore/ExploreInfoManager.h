#pragma once

#include "game/core/JsonTableAsset.h"
#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/core/TimeManager.h"
#include "game/economy/Earn.h"
#include "game/economy/Pay.h"

ENUM(ExploreStatus, READY, EXPLORING, COMPLETE, NOT_OWN, EMPTY_SEAT, REST)
ENUM(ExploreFindStatus, NONE, FIRST_FIND, SHOW_COMPLETE)

// A place beyond the fence, or the search for a new one.
struct CAreaInfo {
    RECORD(CAreaInfo)
    static constexpr const char *MainCamp = "AREA_MAINCAMP", *FindNew = "AREA_FIND_NEW";

    struct Find {
        RECORD(Find)
        std::string blockID; // "DEFAULT" is an envelope with a stamp
        int ratio = 0;       // how often, beside the others
    };

    std::string id;
    int index = 0;
    double time = 0;        // there and back, in seconds
    float now_cost = 0;     // jewels for each minute that he is back sooner
    float detect_ratio = 0; // chance in percent that a search finds it
    std::vector<std::string> jsonExplore_char;
    std::vector<int> jsonReward_count; // the least and the most that one brings home
    std::vector<Find> jsonReward_blockid;

    bool IsFindNew() const { return id == FindNew; }
    std::string Name() const;
    Rewards GetAllRewards() const; // one of each that can be found
};

// Somebody who may go there.
struct CCharacterInfo {
    RECORD(CCharacterInfo)
    struct EmptySeat {
        RECORD(EmptySeat)
        std::vector<std::vector<std::string>> emptyData; // from receiving the first quest to clearing the last one
    };

    std::string characterID;
    std::string unlock_quest; // or "NONE"
    EmptySeat empty_seat;     // when he has something to do in town

    bool IsUnlockCharacter() const;
    bool IsEmptySeat() const;
    std::string Name() const;
};

// Moments are those of the timers' clock.
struct ExploreArea {
    RECORD(ExploreArea)
    std::string id, exploreCharacter; // who is out there, or nobody
    int64_t completeExploreTime = 0;
    ExploreStatus status = ExploreStatus::READY;
    ExploreFindStatus findStatus = ExploreFindStatus::NONE; // FIRST_FIND until the player has seen it on the map
    bool isOpen = false;
};
struct ExploreSaveData {
    RECORD(ExploreSaveData)
    OrderedMap<std::string, ExploreArea> AreaData;
    bool isOpenExploreMenu = false;
    int exploreCompleteCount = 0, newAreaExploreFailCount = 0;
};
struct ExplorerRecord {
    RECORD(ExplorerRecord)
    std::string id;
    int64_t restTime = 0; // when he has slept enough
    bool isFree = false;  // his present trip can be ended for nothing
};
struct ExplorerSaveData {
    RECORD(ExplorerSaveData)
    OrderedMap<std::string, ExplorerRecord> characterData;
};

// Who is out beyond the fence, and what has been found there. The player sends neighbours to places; they take their
// time, come home with full pockets, and sleep for as long. All that changes something returns false if it can't be
// done, and saves.
class ExploreInfoManager : public Singleton<ExploreInfoManager>, public ISaveLoad {
public:
    static constexpr int MaxExpeditionCount = 5;
    static constexpr int surelyFindsAt = 10; // searches in a row

    const std::vector<CAreaInfo>& GetAreaInfos() const { return areas; } // the search is among them
    const std::vector<CCharacterInfo>& GetCharacterList() const { return characters; }
    const CAreaInfo* GetAreaByID(const std::string& areaID) const { return FindRow(areas, &CAreaInfo::id, areaID); }
    const CCharacterInfo* GetCharacterByID(const std::string& characterID) const {
        return FindRow(characters, &CCharacterInfo::characterID, characterID);
    }

    bool IsOpen(const CAreaInfo& area) const { return Find(area).isOpen; }
    ExploreStatus GetStatus(const CAreaInfo& area) const;
    const CCharacterInfo* GetExplorer(const CAreaInfo& area) const {
        return GetCharacterByID(Find(area).exploreCharacter);
    }
    double GetSecondsLeft(const CAreaInfo& area) const;

    ExploreStatus GetStatus(const CCharacterInfo& character) const;
    const CAreaInfo* IsExploreingCharacter(const CCharacterInfo& character) const; // where, or none
    double GetRestSeconds(const CCharacterInfo& character) const;

    int TotalCurrentExploringCount() const; // with those who are back but haven't unpacked
    bool CanExploreStart() const { return TotalCurrentExploringCount() < MaxExpeditionCount; }
    bool CanGo(const CCharacterInfo& character, const CAreaInfo& area) const;
    bool StartExplore(const CAreaInfo& area, const CCharacterInfo& character);

    Price GetNowCompleteCost(const CAreaInfo& area) const;
    // For the price that the player was shown.
    bool NowComplete(const CAreaInfo& area, Price price);
    bool GetExistCompleteExplore() const;

    struct Homecoming {
        Earned won; // none if nobody was back
        const CCharacterInfo* character = nullptr;
        const CAreaInfo *area = nullptr, *found = nullptr; // the latter by a search, if it found something
    };
    Homecoming CompleteExplore(const CAreaInfo& area);

    bool CanFindNewArea() const;
    int GetFailedSearches() const { return data->newAreaExploreFailCount; }
    // Those that were found since the player last looked at the map.
    std::vector<const CAreaInfo*> GetUnseenAreas() const;
    void SetSeen(const CAreaInfo& area);

    bool IsOpenExploreMenu() const { return data->isOpenExploreMenu; }
    void SetExploreMenuOpen();

private:
    void Init() override;
    void Loaded() override;
    ExploreArea& Find(const CAreaInfo& area) { return data->AreaData[area.id]; }
    const ExploreArea& Find(const CAreaInfo& area) const;
    Rewards DrawRewards(const CAreaInfo& area) const;
    const CAreaInfo* FindNewArea();

    std::vector<CAreaInfo> areas;
    std::vector<CCharacterInfo> characters;
    Saved<ExploreSaveData> data{*this, "Main_ExploreArea"};
    Saved<ExplorerSaveData> explorers{*this, "Main_ExploreCharacter"};
};

#pragma once

#include <string>
#include <vector>

// The modules of each kind of scene, in the order in which they load and begin.
struct ModuleLists {
    inline static const std::vector<std::string> everyScene{
        "KeyValueSaveData", "BlockInfoManager",      "CollectionManager",  "QuestManager",     "UserInfoSaveData",
        "RankingManager",   "InventorySlotShop",     "RewardBlockBox",     "GoodsManager",     "UserLevelManager",
        "PassEventManager", "EnergyManager",         "ShopInfoManager",    "TutorialManager",  "EventIconActiveStore",
        "PostBoxManager",   "CharacterStoryManager", "AppServicesManager", "HouseInfoManager", "AnimalInfoManager",
    };

    // After those of every scene. The title doesn't know yet what to remind the player of.
    inline static const std::vector<std::string> board{
        "LocalNotificationManager", "InGameGrid",      "InGameInspector", "InGameRewardBlockBoxDisplay", "AdsManager",
        "GiftDecoUserData",         "InGameInventory",
    };

    // After those of every board:
    inline static const std::vector<std::string> mainBoard{
        "BlockChangerManager",           "BlockCreaterManager",     "InGameQuestWindow",     "DailyMissionManager",
        "AttendanceEventManager",        "WeekendEventManager",     "TrainingEventManager",  "GambleEventManager",
        "AttendanceMissionEventManager", "AnniversaryEventManager", "PolarbearEventManager", "ExploreInfoManager",
    };

    inline static const std::vector<std::string> storyBoard{"DailyMissionManager"};

    // Of the events only one opens by itself in each visit, so the daily ones come last.
    inline static const std::vector<std::string> town{
        "LocalNotificationManager", "GridSaveData",          "BlockChangerManager",
        "BlockCreaterManager",      "SpotRewardInfoManager", "AdsManager",
        "ExploreInfoManager",       "SurvivalRewardManager", "DailyRewardManager",
        "WeekendEventManager",      "TrainingEventManager",  "GambleEventManager",
        "AnniversaryEventManager",  "PolarbearEventManager", "AttendanceMissionEventManager",
        "AttendanceEventManager",   "DailyMissionManager",
    };

    static std::vector<std::string> All() {
        std::vector<std::string> all;
        for (auto list : {&everyScene, &board, &mainBoard, &storyBoard, &town})
            all.insert(all.end(), list->begin(), list->end());
        return all;
    }
};

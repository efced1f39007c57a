#pragma once

#include <string>
#include <vector>

// The modules of each kind of scene, in the order in which they load and begin.
struct ModuleLists {
    inline static const std::vector<std::string> everyScene{
        "KeyValueSaveData",      "BlockInfoManager",   "CollectionManager",        "QuestManager",
        "UserInfoSaveData",      "RankingManager",     "InventorySlotShop",        "RewardBlockBox",
        "GoodsManager",          "UserLevelManager",   "PassEventManager",         "EnergyManager",
        "ShopInfoManager",       "TutorialManager",    "EventIconActiveStore",     "PostBoxManager",
        "CharacterStoryManager", "AppServicesManager", "LocalNotificationManager",
    };

    // After those of every scene:
    inline static const std::vector<std::string> board{
        "BlockFactory", "InGameGrid",       "InGameInspector", "InGameRewardBlockBoxDisplay",
        "AdsManager",   "GiftDecoUserData",
    };

    // After those of every board:
    inline static const std::vector<std::string> mainBoard{
        "BlockChangerManager", "BlockCreaterManager",           "InGameInventory",         "InGameQuestWindow",
        "DailyMissionManager", "AttendanceEventManager",        "WeekendEventManager",     "TrainingEventManager",
        "GambleEventManager",  "AttendanceMissionEventManager", "AnniversaryEventManager", "PolarbearEventManager",
    };

    inline static const std::vector<std::string> storyBoard{"DailyMissionManager"};

    inline static const std::vector<std::string> town{
        "GridSaveData",
        "BlockChangerManager",
        "BlockCreaterManager",
        "SpotRewardInfoManager",
        "AdsManager",
        "ExploreInfoManager",
        "DailyMissionManager",
        "DailyRewardManager",
        "WeekendEventManager",
        "AttendanceEventManager",
        "SurvivalRewardManager",
        "TrainingEventManager",
        "GambleEventManager",
        "HouseInfoManager",
        "AnimalInfoManager",
        "AttendanceMissionEventManager",
        "AnniversaryEventManager",
        "PolarbearEventManager",
    };
};

#pragma once

#include "engine/scene/Routine.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

// What a visit to the town goes through, one step after the other. One that takes long without showing anything lets
// the others go on. A feature joins with a step in its own source file, and shows what nobody has asked for by way of
// `Unasked`:
//
//   VISIT_STEP(News) {
//       if (IsSomethingNew()) co_await Unasked::Show([] { return UIManager::Instance()->OpenPopup<UIPopupNews>(); });
//   }
struct VisitSteps {
    // Behind the cover, until the town can be seen.
    inline static const std::vector<std::string> arrival{
        "Camera",        "AppConfig", "AppUpdate",   "RestoredItems", "Houses",
        "PeriodRewards", "Mail",      "GoodsOrders", "Uncover",
    };

    // What waits for the player, there and after each quest that he has finished.
    inline static const std::vector<std::string> news{
        "DayClear",       "ReceiveQuests", "Review",      "SurvivalRewards",     "Ranking",         "Music",
        "TownMarks",      "Workshops",     "OtherGames",  "TownAnimals",         "HandIn",          "CollectionLesson",
        "StoryLesson",    "ExploreLesson", "ShopLesson",  "AccountLesson",       "ProducerLessons", "RequestedPopup",
        "EnvironmentDay", "BaseHouses",    "HouseLesson", "GambleLesson",        "LiveEvents",      "ExpiredPack",
        "Icons",          "PlayerIsFree",  "StoryAlbum",  "CharacterStoryPopup", "QuestPopup",
    };

    inline static std::map<std::string, std::function<Routine()>> known;
};

#define VISIT_STEP(Name)                                                                     \
    static Routine Visit##Name();                                                            \
    static const bool Visit##Name##IsKnown = (VisitSteps::known[#Name] = Visit##Name, true); \
    static Routine Visit##Name()

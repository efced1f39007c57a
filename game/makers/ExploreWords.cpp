#include "game/core/SaveDataManager.h"
#include "game/explore/ExploreInfoManager.h"
#include "game/makers/Words.h"

// So many places beyond the fence have been found, and the next search finds one more: "found 6".
static const Cheat found("found", [](Words& words) {
    auto& explore = ExploreInfoManager::Instance();
    explore.Save();
    ExploreSaveData data;
    SaveDataManager::Instance().ReadRecord("Main_ExploreArea", data);
    int left = Next<int>(words);
    data.newAreaExploreFailCount = ExploreInfoManager::surelyFindsAt - 1;
    data.isOpenExploreMenu = true;
    for (auto& area : explore.GetAreaInfos())
        data.AreaData[area.id] = {.id = area.id, .isOpen = area.IsFindNew() || left-- > 0};
    SaveDataManager::Instance().WriteRecord("Main_ExploreArea", data);
    explore.Load();
});

// Sends somebody there: "explore CHAR_REED AREA_STORE".
static const Cheat explore("explore", [](Words& words) {
    auto& explore = ExploreInfoManager::Instance();
    auto who = explore.GetCharacterByID(Next<std::string>(words));
    auto area = explore.GetAreaByID(Next<std::string>(words));
    if (!who || !area || !explore.StartExplore(*area, *who)) throw PlayError("he can't go there");
});

// How many have been found.
static const Query places("places", [](Words&) {
    auto& explore = ExploreInfoManager::Instance();
    return std::to_string(std::ranges::count_if(explore.GetAreaInfos(),
                                                [&](auto& area) { return explore.IsOpen(area) && !area.IsFindNew(); }));
});

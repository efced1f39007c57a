#include "engine/scene/Steps.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/town/CameraController.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/TownLand.h"
#include "game/town/films/TimelinePlayer.h"
#include "game/town/homes/AnimalInfoManager.h"
#include "game/town/homes/HouseInfoManager.h"
#include "game/town/quests/QuestManager.h"
#include "tests/pilot/Words.h"

// As if the player had come so far in the story: "quest Q_002_01", "quest D_002" for that day's film, or "quest none"
// if it's over. The next scene shows it.
static const Command quest("quest", [](Pilot&, Words& words) {
    QuestManager::Instance().JumpTo(Next<std::string>(words));
    QuestManager::Instance().Save();
    auto& houses = HouseInfoManager::Instance(); // he has seen them come
    houses.Load();                               // the title doesn't know them
    houses.Unlock();
    for (HouseKind kind : EnumValues<HouseKind>())
        for (auto& id : houses.GetOwnedHouses(kind)) houses.SetAppearDirectionShown(id);
    houses.Save();
    SystemUserSetting::Instance().SetReviewComplete(true); // and he has said whether he likes it
    SystemUserSetting::Instance().Save();
});

// As if he had brought all that the current quest asks for. It can be handed in.
static const Command fulfil("fulfil", [](Pilot&, Words&) {
    auto& quests = QuestManager::Instance();
    std::set<std::string> done;
    for (auto& mission : quests.GetCurrentQuest()->missionInfos) done.insert(mission.missionID);
    quests.Save();
    SaveDataManager::Instance().WriteRecord("Main_MissionHistorySaveData", done);
    quests.Load();
});

// What a quest or day changes, before one's eyes: "grow Q_001_10_clear".
static const Command grow("grow", [](Pilot&, Words& words) {
    auto land = TownLand::Instance();
    land->StartRoutine(land->Grow(Next<std::string>(words)));
});

// A film, or the growing of that name, as the player sees it: "watch D_001_clear".
static const Command watch("watch", [](Pilot&, Words& words) {
    auto player = TimelinePlayer::Instance();
    player->StartRoutine(player->Play(Next<std::string>(words)));
});

// Brings a thing of the town into view: "visit Bakery".
static const Command visit("visit", [](Pilot&, Words& words) {
    auto thing = OutGameObjectRegistry::Instance().Find(Next<std::string>(words));
    if (!thing) throw PlayError("there is no such thing in the town");
    CameraController::Instance()->Move(thing->UIRoot().WorldPosition());
});

// As if he had won it: "own CAT_SOOT", "own SEASON_PUMPKIN".
static const Command own("own", [](Pilot&, Words& words) {
    const auto id = Next<std::string>(words);
    HouseInfoManager::Instance().AddOwnedHouse(id);
    AnimalInfoManager::Instance().AddOwnedAnimal(id);
});

// What has become of a thing of the town: "expect grown Bakery 2".
static const Query grown("grown", [](Words& words) {
    auto thing = OutGameObjectRegistry::Instance().Find(Next<std::string>(words));
    auto steps = thing ? thing->object->Get<Steps>() : nullptr;
    return steps ? std::to_string(steps->step) : "none";
});

// The one that the player is working on.
static const Query current("quest", [](Words&) {
    auto quest = QuestManager::Instance().GetCurrentQuest();
    return quest ? quest->questID : "none";
});

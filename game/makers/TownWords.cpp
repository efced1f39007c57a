#include "engine/scene/Steps.h"
#include "game/core/AppEventName.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/economy/Earn.h"
#include "game/makers/Words.h"
#include "game/stories/album/OutGameReplayManager.h"
#include "game/town/CameraController.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/TownLand.h"
#include "game/town/films/FilmStage.h"
#include "game/town/films/TimelinePlayer.h"
#include "game/town/homes/AnimalInfoManager.h"
#include "game/town/homes/HouseInfoManager.h"
#include "game/town/quests/QuestManager.h"

static std::string TextOf(const std::string& key) { return TextHelper::GetText(key); }

// Of a name that leads nowhere, with the closest ones among these choices.
static void Refuse(const std::string& name, const std::string& choices) {
    std::vector<std::string> names;
    for (auto& choice : Choices::Get(choices)()) names.push_back(choice.value);
    throw PlayError(fmt::format("there is no {} {}; near are {}", choices, name, Closest(name, names)));
}

static const Choices quests("quest", [] {
    std::vector<Choice> choices;
    for (auto& quest : QuestManager::Instance().GetQuestInfos())
        choices.push_back({quest.questID, TextOf(quest.NameKey()) + ": " + TextOf(quest.TitleKey())});
    return choices;
});

// "next" and "back" are those beside the current one, "nextday" and "backday" the first ones of the days beside it.
static std::string QuestFrom(const std::string& word) {
    auto& all = QuestManager::Instance().GetQuestInfos();
    const bool isDay = word.ends_with("day");
    const int way = word.starts_with("next") ? 1 : word.starts_with("back") ? -1 : 0;
    if (!way) return word;
    const auto quest = QuestManager::Instance().GetCurrentQuest();
    auto at = quest     ? quest - all.data()
              : way > 0 ? 0
                        : std::ssize(all); // nobody asks before the first and after the last
    const auto last = std::ssize(all) - 1;
    do at = std::clamp<std::ptrdiff_t>(at + way, 0, last);
    while (isDay && 0 < at && at < last && !all[size_t(at)].IsFirstQuestOfDay());
    return all[size_t(at)].questID;
}

// As if the player had come so far in the story: "quest Q_002_01", "quest D_002" for that day's film, "quest nextday",
// or "quest none" if it's over. The next scene shows it.
static const Cheat quest("quest", [](Words& words) {
    auto& quests = QuestManager::Instance();
    const auto id = QuestFrom(Next<std::string>(words));
    if (id != "none" && !quests.GetQuestInfo(id) && !quests.GetDayInfo(id)) Refuse(id, "quest");
    quests.JumpTo(id);
    quests.Save();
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
static const Cheat fulfil("fulfil", [](Words&) {
    auto& quests = QuestManager::Instance();
    const auto quest = quests.GetCurrentQuest();
    if (!quest) throw PlayError("nobody wishes for anything now");
    std::set<std::string> done;
    for (auto& mission : quest->missionInfos) done.insert(mission.missionID);
    quests.Save();
    SaveDataManager::Instance().WriteRecord("Main_MissionHistorySaveData", done);
    quests.Load();
});

// Whatever changes the town; a clapperboard marks real films.
static const Choices films("film", [] {
    std::vector<Choice> choices;
    auto add = [&](const std::string& id, const std::string& titleKey) {
        if (!id.empty()) choices.push_back({id, TextOf(titleKey), FilmStage::HasFilm(id) ? "1f3ac" : ""});
    };
    auto& quests = QuestManager::Instance();
    for (auto& day : quests.GetDayInfos()) {
        for (auto& id : day.questIDs) {
            auto quest = quests.GetQuestInfo(id);
            add(quest->receiveTimelineID, quest->TitleKey());
            add(quest->clearTimelineID, quest->TitleKey());
        }
        add(day.clearTimelineID, day.dayID + "_title");
    }
    return choices;
});

static std::string NextFilm(Words& words) {
    const auto id = Next<std::string>(words);
    if (!QuestManager::Instance().GetTimelineInfo(id) && !FilmStage::HasFilm(id)) Refuse(id, "film");
    return id;
}

// What a quest or day changes, before one's eyes: "grow Q_001_10_clear".
static const Cheat grow("grow", [](Words& words) {
    const auto id = NextFilm(words);
    auto land = TownLand::Instance();
    land->StartRoutine(land->Grow(id));
});

// A film, or the growing of that name, as the player sees it: "watch D_001_clear".
static const Cheat watch("watch", [](Words& words) {
    const auto id = NextFilm(words);
    auto player = TimelinePlayer::Instance();
    player->StartRoutine(player->Play(id));
});

// The same in the town of that day, which stays until the next scene: "replay D_001_clear".
static const Cheat replay("replay", [](Words& words) {
    const auto id = NextFilm(words);
    TownLand::Instance()->SetLand(OutGameReplayManager::TimelinesBefore(id.substr(0, id.rfind('_'))));
    DoCheats("watch " + id);
});

// Brings a thing of the town into view: "visit Bakery".
static const Cheat visit("visit", [](Words& words) {
    auto thing = OutGameObjectRegistry::Instance().Find(Next<std::string>(words));
    if (!thing) throw PlayError("there is no such thing in the town");
    CameraController::Instance()->Move(thing->UIRoot().WorldPosition());
});

static const Choices houses("house", [] {
    std::vector<Choice> choices;
    for (auto& house : Table<HouseInfo>("HouseInfoExcel.Base"))
        choices.push_back({house.hid, TextOf("house_name_" + house.hid), house.hid});
    for (auto& animal : Table<AnimalInfo>("AnimalInfoExcel.Base"))
        choices.push_back({animal.aid, TextOf("animal_name_" + animal.aid), animal.aid});
    return choices;
});

// As if he had won it: "own CAT_SOOT", "own SEASON_PUMPKIN".
static const Cheat own("own", [](Words& words) {
    const auto id = Next<std::string>(words);
    HouseInfoManager::Instance().AddOwnedHouse(id);
    AnimalInfoManager::Instance().AddOwnedAnimal(id);
});

// It comes by post: "send CAT_SOOT".
static const Cheat send("send", [](Words& words) {
    const auto id = Next<std::string>(words);
    Rewards present;
    (HouseInfoManager::Instance().GetHouseInfo(id) ? present.houseIds : present.animalIds) = {id};
    Earn(present, EarnPlacement::MAILBOX, [] { return true; });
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

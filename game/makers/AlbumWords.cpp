#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/TextHelper.h"
#include "game/makers/Words.h"
#include "game/stories/CharacterStoryManager.h"

static const Choices stories("story", [] {
    std::vector<Choice> choices;
    for (auto& quest : CharacterStoryManager::Instance().GetQuestInfos())
        choices.push_back({quest.id, TextHelper::GetText(quest.TitleKey()), quest.PictureName()});
    return choices;
});

static const Choices stampInfos("stamp", [] {
    std::vector<Choice> choices;
    for (auto& stamp : CharacterStoryManager::Instance().GetStampInfos()) choices.push_back({stamp.id, ""});
    return choices;
});

// Begins this part of a story, whether it's its turn or not: "tell OLIVE_1".
static const Cheat tell("tell", [](Words& words) {
    auto& stories = CharacterStoryManager::Instance();
    const auto id = Next<std::string>(words);
    if (!stories.GetQuestInfo(id)) throw PlayError("nobody tells that");
    SaveDataManager::Instance().SaveAll();
    CharacterStorySaveData data;
    SaveDataManager::Instance().ReadRecord("CharacterStory", data);
    data.questClearList.erase(id);
    SaveDataManager::Instance().WriteRecord("CharacterStory", data);
    stories.Load();
    stories.GiveUpQuest();
    stories.ReceiveQuest(id);
    stories.Save(); // no scene may do it
    SaveDataManager::Instance().SaveAll();
    SceneManager::Instance()->SceneLoad("InGameCharacterStory");
});

// As if a neighbour had just told this part of his story to its end: "told OLIVE_1". The next visit to the town glues
// in its picture.
static const Cheat told("told", [](Words& words) {
    auto& stories = CharacterStoryManager::Instance();
    auto quest = stories.GetQuestInfo(Next<std::string>(words));
    if (!quest) throw PlayError("nobody tells that");
    stories.ReceiveQuest(quest->id);
    for (auto& mission : quest->missionInfos) stories.ClearMission(mission.id);
    if (!stories.ClearQuest(quest->id)) throw PlayError("it is told already, or another one isn't");
    stories.Save();
});

// "stamp CROISSANT": the next piece of it.
static const Cheat stamp("stamp", [](Words& words) {
    if (!CharacterStoryManager::Instance().AddStamp(Next<std::string>(words)))
        throw PlayError("there is no such stamp, or no more of it");
    CharacterStoryManager::Instance().Save();
});

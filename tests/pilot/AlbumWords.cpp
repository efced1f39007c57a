#include "game/stories/CharacterStoryManager.h"
#include "tests/pilot/Words.h"

// As if a neighbour had just told this part of his story to its end: "told OLIVE_1". The next visit to the town glues
// in its picture.
static const Command told("told", [](Pilot&, Words& words) {
    auto& stories = CharacterStoryManager::Instance();
    auto quest = stories.GetQuestInfo(Next<std::string>(words));
    if (!quest) throw PlayError("nobody tells that");
    stories.ReceiveQuest(quest->id);
    for (auto& mission : quest->missionInfos) stories.ClearMission(mission.id);
    if (!stories.ClearQuest(quest->id)) throw PlayError("it is told already, or another one isn't");
    stories.Save();
});

// "stamp CROISSANT": the next piece of it.
static const Command stamp("stamp", [](Pilot&, Words& words) {
    if (!CharacterStoryManager::Instance().AddStamp(Next<std::string>(words)))
        throw PlayError("there is no such stamp, or no more of it");
    CharacterStoryManager::Instance().Save();
});

#include "game/town/QuestManager.h"
#include "tests/pilot/Words.h"

// As if the player had come so far in the story: "quest Q_002_01", or "quest none" if it's over. The next scene shows
// it.
static const Command quest("quest", [](Pilot&, Words& words) {
    QuestManager::Instance().JumpTo(Next<std::string>(words));
    QuestManager::Instance().Save();
});

// The one that the player is working on.
static const Query current("quest", [](Words&) {
    auto quest = QuestManager::Instance().GetCurrentQuest();
    return quest ? quest->questID : "none";
});

#include "game/makers/Words.h"
#include "game/tutorial/TutorialManager.h"

// As if he had had these lessons, and no others.
static const Cheat learned("learned", [](Words& words) {
    TutorialManager::Instance().ClearPlayList();
    for (std::string id; words >> id;) TutorialManager::Instance().MarkPlayed(id);
});

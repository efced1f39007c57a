#include "game/makers/Words.h"
#include "game/tutorial/TutorialManager.h"
#include "game/tutorial/TutorialPlayer.h"

// As if he had had these lessons, and no others.
static const Cheat learned("learned", [](Words& words) {
    TutorialManager::Instance().ClearPlayList();
    for (std::string id; words >> id;) TutorialManager::Instance().MarkPlayed(id);
});

// Until the game ends the player is taught, or isn't any more with "lessons off".
static const Cheat lessons("lessons", [](Words& words) {
    const bool isOn = Rest(words) != "off";
    TutorialManager::isTeaching.SetForThisRun([=] { return isOn; });
    if (auto stage = TutorialPlayer::Instance(); stage && !isOn) stage->Skip();
});

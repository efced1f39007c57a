#include "engine/base/Device.h"
#include "game/core/GameManager.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SceneManager.h"
#include "tests/pilot/Words.h"

static const Query queries[]{
    // None while the player can't see it yet.
    {"scene",
     [](Words&) {
         bool isCovered = World::Current().root.FindActive("ScreenTransitionect");
         return isCovered ? "none" : SceneManager::Instance()->CurrentScene();
     }},
    // What holds up the scene in its queue of steps.
    {"step", [](Words&) { return GameManager::GetManager()->Scheduler().RunningStep(); }},
    // What the next start would find.
    {"saved", [](Words& words) { return Preferences(Device::DataFolder()).GetString(Next<std::string>(words)); }},
};

// Something that the game keeps on the device: "local _PlayedIntroVideo 0".
static const Command local("local", [](Pilot&, Words& words) {
    const auto key = Next<std::string>(words);
    LocalPreferences::Instance().SetInt(key, Next<int>(words));
    LocalPreferences::Instance().Commit();
});

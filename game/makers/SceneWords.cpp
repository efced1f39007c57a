#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/makers/Words.h"

// A scene that is on its way comes first.
static Routine Go(std::string scene) {
    while (SceneManager::Instance()->IsSceneLoading()) co_await NextFrame();
    SceneManager::Instance()->SceneLoad(scene);
}

static const Cheat commands[]{
    // To another scene, also one of tests/layouts.
    {"go", [](Words& words) { SceneManager::Instance()->StartRoutine(Go(Next<std::string>(words))); }},
    // With a save before, as players go.
    {"home", [](Words&) { GameManager::GetManager()->GoOutGame(); }},
    {"title", [](Words&) { GameManager::GetManager()->GoIntro(true); }},
    {"save", [](Words&) { SaveDataManager::Instance().SaveAll(); }},
};

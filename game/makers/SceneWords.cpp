#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/makers/Words.h"

static const Cheat commands[]{
    // To another scene, also one of tests/layouts.
    {"go", [](Words& words) { SceneManager::Instance()->SceneLoad(Next<std::string>(words)); }},
    // With a save before, as players go.
    {"home", [](Words&) { GameManager::GetManager()->GoOutGame(); }},
    {"title", [](Words&) { GameManager::GetManager()->GoIntro(true); }},
    {"save", [](Words&) { SaveDataManager::Instance().SaveAll(); }},
};

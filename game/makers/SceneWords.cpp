#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/makers/Words.h"
#include "game/ui/UIManager.h"

static UIManager& Ui() {
    if (auto manager = UIManager::Instance()) return *manager;
    throw PlayError("the scene has no UIManager");
}

static const Cheat commands[]{
    // To another scene, also one of tests/layouts.
    {"go", [](Words& words) { SceneManager::Instance()->SceneLoad(Next<std::string>(words)); }},
    // With a save before, as players go.
    {"home", [](Words&) { GameManager::GetManager()->GoOutGame(); }},
    {"title", [](Words&) { GameManager::GetManager()->GoIntro(true); }},
    {"save", [](Words&) { SaveDataManager::Instance().SaveAll(); }},
    {"open",
     [](Words& words) {
         auto key = Next<std::string>(words);
         if (!Ui().OpenPopup<UIPopupBase>(key)) throw PlayError("no popup can be made of it");
     }},
    {"close", [](Words&) { Ui().ClosePopupAll(); }},
};

#include "game/core/OutGameManager.h"

#include "game/core/ModuleLists.h"
#include "game/core/SceneManager.h"

void OutGameManager::RegisterModules() {
    GameManager::RegisterModules();
    RegisterList(ModuleLists::town);
}

void OutGameManager::Started() {
    GameManager::Started();
    Scheduler().Enqueue([] { SceneManager::Instance()->isWait = false; }, "uncover");
}

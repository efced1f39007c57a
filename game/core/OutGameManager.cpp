/*
 * Adds the town's modules after those of the base class, then starts the music and lifts the wait.
 */
#include "game/core/OutGameManager.h"

#include "game/core/ModuleLists.h"
#include "game/core/SceneManager.h"
#include "game/platform/SoundManager.h"

REGISTER(OutGameManager, GoInGame)

void OutGameManager::RegisterModules() {
    GameManager::RegisterModules();
    RegisterList(ModuleLists::town);
}

void OutGameManager::Started() {
    GameManager::Started();
    PlayBGM();
    // Queued without a priority, so it doesn't overtake steps that already wait.
    Scheduler().Enqueue([] { SceneManager::Instance()->isWait = false; }, "uncover");
}

bool OutGameManager::PlayBGM() {
    SoundManager::PlayBgm(BgmId::BGM_area);
    return true;
}

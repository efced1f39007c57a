/*
 * Puts the board's modules behind those of every scene, and the main board's own last.
 */
#include "game/core/InGameManager.h"

#include "game/core/ModuleLists.h"

void InGameManagerBase::RegisterModules() {
    GameManager::RegisterModules();
    RegisterList(ModuleLists::board);
}

void InGameManagerMain::RegisterModules() {
    InGameManagerBase::RegisterModules();
    RegisterList(ModuleLists::mainBoard);
}

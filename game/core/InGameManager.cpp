#include "game/core/InGameManager.h"

#include "game/core/ModuleLists.h"

void InGameManagerBase::RegisterModules() {
    GameManager::RegisterModules();
    ::RegisterModules(*this, ModuleLists::board);
}

void InGameManagerMain::RegisterModules() {
    InGameManagerBase::RegisterModules();
    ::RegisterModules(*this, ModuleLists::mainBoard);
}

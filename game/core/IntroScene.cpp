#include "game/core/IntroScene.h"

#include "game/core/ModuleLists.h"
#include "game/core/SystemUserSetting.h"

REGISTER(IntroScene)
REGISTER(IntroGameManager)

void IntroScene::Started() {
    SecurePreferences::Register(SystemUserSetting::Instance());
    StartRoutine(StartUp());
}

Routine IntroScene::StartUp() {
    co_await Seconds(1.5);
    GameManager::GetManager()->GoOutGame();
}

void IntroGameManager::RegisterModules() {
    GameManager::RegisterModules();
    RegisterList(ModuleLists::title);
}

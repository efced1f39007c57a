#include "game/core/Game.h"

#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/SecurePreferences.h"
#include "game/core/TimeManager.h"

void StartGame() { SceneManager::Instance()->SceneLoad("IntroScene"); }

void PauseGame() {
    SecurePreferences::SaveAll();
    SaveDataManager::Instance().SaveAll();
    TimeManager::Instance().SetFrozen(true);
}

void ResumeGame() { TimeManager::Instance().SetFrozen(false); }

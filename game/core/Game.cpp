#include "game/core/Game.h"

#include "engine/app/App.h"
#include "game/core/Run.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/SecurePreferences.h"
#include "game/core/TimeManager.h"

void StartGame() {
    App::paused.Add(PauseGame);
    App::resumed.Add(ResumeGame);
    App::quitting.Add(Run::End);
    Run::AtEnd([] {
        for (auto event : {&App::paused, &App::resumed, &App::quitting}) event->Clear();
    });
    SceneManager::Instance()->SceneLoad("IntroScene");
}

void PauseGame() {
    SecurePreferences::SaveAll();
    SaveDataManager::Instance().SaveAll();
    TimeManager::Instance().SetFrozen(true);
}

void ResumeGame() { TimeManager::Instance().SetFrozen(false); }

#include "game/core/Game.h"

#include "engine/app/App.h"
#include "game/core/PlayTimer.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/TimeManager.h"

// In the background the game may be ended without another word.
static void Pause() {
    PlayTimer::Instance()->Pause();
    SaveDataManager::Instance().SaveAll();
    TimeManager::Instance().SetFrozen(true);
}

static void Resume() {
    TimeManager::Instance().Continue();
    PlayTimer::Instance()->Resume();
}

void StartGame() {
    SceneManager* scenes = SceneManager::Instance();
    App::paused.Add(scenes, Pause);
    App::resumed.Add(scenes, Resume);
    App::quitting.Add(scenes, Run::End);
    scenes->SceneLoad(SceneManager::title);
    if (scenes->CurrentScene().empty()) throw std::runtime_error("The game has no beginning");
}

#include "game/core/Game.h"

#include "engine/app/App.h"
#include "engine/base/Background.h"
#include "game/core/PlayTimer.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/TimeManager.h"

// In the background the game may be ended without another word, and the player may go on with his other phone.
static void Pause() {
    PlayTimer::Instance()->Pause();
    SaveDataManager::Instance().SaveAllAndSync();
    // Most answers come at once. Without one the next start takes longer, as it has to look at all that the server has.
    for (int steps = 0; steps < 3; ++steps) FinishBackgroundWork(0.2);
    TimeManager::Instance().SetFrozen(true);
}

static void Resume() {
    TimeManager::Instance().Continue();
    PlayTimer::Instance()->Resume();
}

static void End() {
    FinishBackgroundWork(2); // or what he has done last stays here
    Run::End();
}

void StartGame() {
    SceneManager* scenes = SceneManager::Instance();
    App::paused.Add(scenes, Pause);
    App::resumed.Add(scenes, Resume);
    App::quitting.Add(scenes, End);
    scenes->SceneLoad(SceneManager::title);
    if (scenes->CurrentScene().empty()) throw std::runtime_error("The game has no beginning");
}

/*
 * Turns the map's add and remove events into calls of SaveAll. A change restarts a wait of 0.1
 * seconds, so a burst of them ends in one save; a change during the rest of one second only sets a
 * flag, which the running routine finds when it loops.
 */
#include "game/board/InGameAutoSaver.h"

#include "game/board/InGameGrid.h"
#include "game/board/InGameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"

REGISTER(InGameAutoSaver)

void InGameAutoSaver::Started() {
    auto& map = InGameGrid::Instance()->GetGridMap();
    map.blockAddEvent.Add(this, [this](Block&, BlockAddCause) { ScheduleSave(); });
    map.blockRemoveEvent.Add(this, [this](GridPoint) { ScheduleSave(); });
}

void InGameAutoSaver::ScheduleSave() {
    hasChanged = true;
    // Stopping the routine in its rest would leave isResting set, and no later change could start
    // another.
    if (isResting) return;
    saving.Stop();
    saving = StartRoutine(Save());
}

Routine InGameAutoSaver::Save() {
    while (hasChanged) {
        co_await Seconds(0.1); // a merge changes several blocks
        hasChanged = false;
        auto scene = GameManager::GetManager<InGameManagerBase>();
        // The blocks that a scene begins with are no change.
        if (!scene || !scene->IsReady() || SceneManager::Instance()->IsSceneLoading()) co_return;
        SaveDataManager::Instance().SaveAll();
        isResting = true;
        co_await Seconds(1);
        isResting = false;
    }
}

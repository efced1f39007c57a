/*
 * Gathers the block IDs that events ask for into a set, from which the hook isEventTarget is
 * answered for the main game. The set is rebuilt when a board scene starts, when the day changes
 * and whenever an event calls Refresh.
 */
#include "game/board/EventTargetBlockListManager.h"

#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/InGameManager.h"

REGISTER(EventTargetBlockListManager)

static const bool connected = [] {
    WantedBlocks::isEventTarget.Add([](auto& game, auto& blockID) {
        auto manager = EventTargetBlockListManager::Instance();
        return game == "Main" && manager && manager->IsEventBlockID(blockID);
    });
    GameManager::sceneStarted.Add([](GameManager& scene) {
        if (dynamic_cast<InGameManagerBase*>(&scene)) EventTargetBlockListManager::Instance()->Refresh();
    });
    return true;
}();

void EventTargetBlockListManager::Refresh() {
    blockIDs.clear();
    for (auto& source : *sources)
        for (auto& blockID : source()) blockIDs.insert(blockID);
    // Comes last, as listeners ask for the new set at once.
    WantedBlocks::changed();
}

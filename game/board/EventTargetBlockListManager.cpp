#include "game/board/EventTargetBlockListManager.h"

#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/core/InGameManager.h"
#include "game/core/TimeManager.h"
#include "game/core/Timers.h"

REGISTER(EventTargetBlockListManager)

static const bool connected = [] {
    WantedBlocks::isEventTarget = [](const std::string& blockID) {
        auto manager = EventTargetBlockListManager::Instance();
        return manager && manager->IsEventBlockID(blockID);
    };
    GameManager::sceneStarted.Add([](GameManager& scene) {
        if (dynamic_cast<InGameManagerBase*>(&scene)) EventTargetBlockListManager::Instance()->Refresh();
    });
    return true;
}();

void EventTargetBlockListManager::Refresh() {
    blockIDs.clear();
    for (auto& source : sources)
        for (auto& blockID : source()) blockIDs.insert(blockID);
    WantedBlocks::changed();
}

Routine EventTargetBlockListManager::RefreshDaily() {
    while (true) {
        const DateTime now = TimeManager::Instance().GetNow();
        const double left = (DailyResetHelper::GetNextMidnight(now) - now).TotalSeconds();
        co_await RealSeconds(std::clamp(left + 1, 1., 86400.));
        Refresh();
    }
}

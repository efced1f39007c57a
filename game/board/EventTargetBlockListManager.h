#pragma once

#include "game/core/Singleton.h"

#include <functional>
#include <set>
#include <string>
#include <vector>

// Which blocks the running events ask for, so that the board can mark them.
class EventTargetBlockListManager : public AutoCreatedComponentSingleton<EventTargetBlockListManager> {
    COMPONENT(EventTargetBlockListManager, AutoCreatedComponentSingleton<EventTargetBlockListManager>)

public:
    // An event adds what it asks for, once, and calls `Refresh` whenever that changes.
    inline static std::vector<std::function<std::vector<std::string>()>> sources;

    bool IsEventBlockID(const std::string& blockID) const { return blockIDs.contains(blockID); }
    void Refresh();

private:
    void InstanceCreated() override { StartRoutine(RefreshDaily()); }
    Routine RefreshDaily();

    std::set<std::string> blockIDs;
};

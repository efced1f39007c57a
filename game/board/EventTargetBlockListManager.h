#pragma once

#include "game/core/TimeManager.h"

#include <functional>
#include <set>
#include <string>
#include <vector>

// Which blocks the running events ask for, so that the board can mark them.
class EventTargetBlockListManager : public AutoCreatedComponentSingleton<EventTargetBlockListManager> {
    COMPONENT(EventTargetBlockListManager, AutoCreatedComponentSingleton<EventTargetBlockListManager>)

public:
    // An event adds what it asks for, once a run, and calls `Refresh` whenever that changes.
    inline static PerRun<std::vector<std::function<std::vector<std::string>()>>> sources;

    bool IsEventBlockID(const std::string& blockID) const { return blockIDs.contains(blockID); }
    void Refresh();

private:
    void InstanceCreated() override { TimeManager::dayChanged.Add(this, &EventTargetBlockListManager::Refresh); }

    std::set<std::string> blockIDs;
};

#pragma once

#include "game/blocks/BlockComponentBase.h"
#include "game/core/Hooks.h"

// What somebody is looking for on a board, which is known by its game (`GameManager::gameName`). Quests, recipes and
// events add their answers, and call `changed` when there are others.
struct WantedBlocks {
    // What is wished for, in its order, and as often as it takes. Hints show the way to it.
    inline static Hooks<std::vector<std::string>(const std::string& game)> wishes;
    inline static Hooks<bool(const std::string&game, const std::string&blockID)> isMaterial, isEventTarget;
    inline static Event<> changed;
};

// Marks its block for them.
class WantedCheckBlockComponent : public BlockComponentBase {
    COMPONENT(WantedCheckBlockComponent, BlockComponentBase)

private:
    void Initialize() override;
    void Deinitialize() override { WantedBlocks::changed.Remove(this); }
    void Refresh();
};

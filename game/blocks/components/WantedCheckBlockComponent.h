#pragma once

#include "game/blocks/BlockComponentBase.h"
#include "game/core/Hook.h"

// Who is looking for blocks. Quests, the town's recipes and the running events put their answers in place, and call
// `changed` when there are others.
struct WantedBlocks {
    inline static Hook<bool(const std::string&blockID)> isQuestTarget, isMaterial, isEventTarget;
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

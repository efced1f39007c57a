#pragma once

#include "game/blocks/BlockComponentBase.h"

#include <functional>

// Who is looking for blocks. Quests, the town's recipes and the running events put their answers in place, and call
// `changed` when there are others.
struct WantedBlocks {
    using Answer = std::function<bool(const std::string& blockID)>;
    inline static Answer isQuestTarget = [](auto&) { return false; }, isMaterial = isQuestTarget,
                         isEventTarget = isQuestTarget;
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

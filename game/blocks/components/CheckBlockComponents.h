#pragma once

#include "game/blocks/BlockComponentBase.h"

#include "game/core/Hook.h"

// Who is looking for blocks. The town's recipes and the running events put their answers in place.
struct WantedBlocks {
    inline static Hook<bool(const std::string&blockID)> isMaterial, isEventTarget;
    inline static Event<> eventTargetsChanged;
};

// Marks what an open recipe takes.
class MaterialCheckBlockComponent : public BlockComponentBase {
    COMPONENT(MaterialCheckBlockComponent, BlockComponentBase)

private:
    void Initialize() override;
    void Refresh(Block&);
};

// Marks what a running event asks for.
class EventCheckBlockComponent : public BlockComponentBase {
    COMPONENT(EventCheckBlockComponent, BlockComponentBase)

private:
    void Initialize() override;
    void Deinitialize() override { WantedBlocks::eventTargetsChanged.Remove(this); }
    void Refresh();
};

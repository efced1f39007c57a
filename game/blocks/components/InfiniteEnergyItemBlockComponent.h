#pragma once

#include "game/blocks/components/ItemBlockComponent.h"

// A drink that makes the player tireless for a while.
class InfiniteEnergyItemBlockComponent : public ItemBlockComponent, public IOnSelect, public IOnDoubleTap {
    COMPONENT(InfiniteEnergyItemBlockComponent, ItemBlockComponent)

public:
    void OnSelect() override;
    void OnDoubleTab() override { Use(); }

private:
    void Use(); // does nothing unless it can be used
    int InfiniteTime() const;
};

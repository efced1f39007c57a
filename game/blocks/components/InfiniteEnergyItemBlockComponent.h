#pragma once

#include "game/blocks/components/ItemBlockComponent.h"

// An item that is used by a second tap on itself.
class NonTargetingItemBlockComponent : public ItemBlockComponent, public IOnDoubleTap {
    COMPONENT(NonTargetingItemBlockComponent, ItemBlockComponent)

public:
    void OnDoubleTab() override { Use(); }
    virtual void Use() = 0; // does nothing unless it can be used
};

// A drink that makes the player tireless for a while.
class InfiniteEnergyItemBlockComponent : public NonTargetingItemBlockComponent, public IOnSelect {
    COMPONENT(InfiniteEnergyItemBlockComponent, NonTargetingItemBlockComponent)

public:
    void OnSelect() override;
    void Use() override;

private:
    int InfiniteTime() const;
};

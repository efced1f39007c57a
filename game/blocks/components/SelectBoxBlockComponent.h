#pragma once

#include "game/blocks/BlockComponentBase.h"

// A gift from which the player picks what is in it.
class SelectBoxBlockComponent : public BlockComponentBase, public IOnSelect, public IOnDoubleTap {
    COMPONENT(SelectBoxBlockComponent, BlockComponentBase)

public:
    void OnSelect() override;
    void OnDoubleTab() override;

private:
    void Initialize() override { Raise(block->selectBoxState); }
};

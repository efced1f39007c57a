#pragma once

#include "game/blocks/BlockComponentBase.h"

// Tells the inspector what a block is.
class SelectBlockComponent : public BlockComponentBase, public IOnSelect, public IOnDeselect {
    COMPONENT(SelectBlockComponent, BlockComponentBase)

public:
    void OnSelect() override;
    void OnDeselect() override;
};

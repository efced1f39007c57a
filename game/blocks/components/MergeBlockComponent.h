#pragma once

#include "game/blocks/BlockComponentBase.h"

// Two of the same become the next block of their chain, where the lower one stands.
class MergeBlockComponent : public BlockComponentBase, public IOnMerge, public IOnInteraction {
    COMPONENT(MergeBlockComponent, BlockComponentBase)

public:
    bool OnInteractionCheck(Block& below, Block& dragged) override;
    bool OnMerge(Block& other, bool isOwner) override;

private:
    void Initialize() override { Raise(block->mergeState); }
};

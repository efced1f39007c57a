#pragma once

#include "engine/animation/Tween.h"
#include "game/blocks/BlockComponentBase.h"

// Takes a block to where it belongs.
class MoveBlockComponent : public BlockComponentBase, public IOnMove {
    COMPONENT(MoveBlockComponent, BlockComponentBase)

public:
    void OnMove(Vec2 position, float seconds) override;
    // Flies from a place in the world to the block's cell.
    void Deliver(Vec2 from);
    // It stays where it is.
    void Stop();

private:
    void Initialize() override { Raise(block->moveState); }

    std::optional<Tween> moving;
    bool flying = false;
};

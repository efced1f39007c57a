#pragma once

#include "game/blocks/BlockComponentBase.h"

// Lets the player carry a block, and decides what becomes of it where it is dropped: it merges, is used, changes
// places, moves, goes into the bag or slides home.
class DragBlockComponent : public BlockComponentBase, public IOnDrag {
    COMPONENT(DragBlockComponent, BlockComponentBase)

public:
    void OnDragStart() override;
    void OnDragEnd() override;

private:
    void Initialize() override { SetEnabled(false); }
    void Deinitialize() override { SetPartner(nullptr); }
    void Update() override;
    GridPoint DropCell() const;
    void Drop();
    bool DropOn(Block& other);
    void SetPartner(Block* block);

    bool dragging = false;
    Vec2 offset; // of the block from the finger
    std::optional<GridPoint> hoverCell;
    Ref<Block> partner; // with which something would happen if it were dropped now
    Ref<SceneObject> highlight;
};

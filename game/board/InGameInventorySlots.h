#pragma once

#include "engine/ui/ScrollView.h"
#include "game/board/InGameInventory.h"

// The bag's slots. They lie over the card that describes the selected block while there is none, and slide in when a
// block is carried near. A tap sends a block to the board; pulled up, it follows the finger to any cell.
class InGameInventorySlots : public Component, public IDrag, public IPointerClick {
    COMPONENT(InGameInventorySlots, Component)

public:
    // Which one a block would be that is dropped at this place; none beside the slots.
    std::optional<int> IndexAt(Vec2 position) const;

    void PrepareDrag(Pointer& pointer) override { pressed = BlockAt(pointer.at); }
    void Drag(Pointer& pointer) override;
    void PointerClick(Pointer& pointer) override;

private:
    void Started() override;
    void Animate() override;
    void MakeSlots();
    void Slide();
    bool IsWanted() const;
    SceneObject& Slot(size_t index) const { return *scroll->content->Child(int(index)); }
    Block* BlockAt(Vec2 screen) const;

    Ref<InGameInventory> bag;
    Ref<SceneObject> blockRoot; // lies over the slots
    Ref<ScrollView> scroll;

    Ref<Block> pressed;
    bool isShown = true;
    double settledAt = 0; // when that was last as it should be
    float visible = 1;    // on the way to it
};

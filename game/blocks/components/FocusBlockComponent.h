#pragma once

#include "game/blocks/BlockComponentBase.h"

// Lifts a block above the others while the player holds it or it flies, and lets it lean to one with which it could
// merge.
class FocusBlockComponent : public BlockComponentBase, public IOnFocus {
    COMPONENT(FocusBlockComponent, BlockComponentBase)

public:
    void OnFocusIn(bool smooth) override;
    void OnFocusOut(bool smooth) override;
    void LeanTo(Block* other);

private:
    // Follows its target like something on a spring.
    struct Spring {
        float at = 0, speed = 0;
        void Move(float target, float seconds);
        bool Rests(float target) const { return at == target && speed == 0; }
    };

    void Initialize() override { SetEnabled(count > 0); }
    void Animate() override;
    void BeginDraw(Painter& painter) override;

    int count = 0; // of those who hold it up
    Ref<Block> leaningTo;
    Vec2 direction;
    Spring height, lean;
};

#pragma once

#include "game/blocks/BlockComponentBase.h"

// Lifts a block above the others while the player holds it or it flies, lets it lean to one with which it could merge,
// and gives it weight where it comes down.
class FocusBlockComponent : public BlockComponentBase, public IOnFocus {
    COMPONENT(FocusBlockComponent, BlockComponentBase)

public:
    void OnFocusIn(bool smooth) override;
    void OnFocusOut(bool smooth) override;
    void LeanTo(Block* other);
    // It comes down hard. Those beside it jump aside.
    void Land();

private:
    // Follows its target like something on a spring.
    struct Spring {
        float at = 0, speed = 0;
        void Move(float target, float seconds);
        bool Rests(float target) const { return at == target && speed == 0; }
    };

    void Initialize() override { SetEnabled(!Rests()); }
    bool Rests() const { return count <= 0 && !leaningTo && height.Rests(0) && lean.Rests(0); }
    void GiveWay(Vec2 place);
    void Face(Vec2 place);
    void Animate() override;
    void BeginDraw(Painter& painter) override;

    int count = 0; // of those who hold it up
    Ref<Block> leaningTo;
    Vec2 direction;
    Spring height, lean;
};

#pragma once

#include "engine/draw/Painter.h"
#include "engine/scene/Component.h"

// For a scene of many things that stand still: it keeps what each child of its object has drawn, and shows that again
// until something in it changes. What is out of sight costs nothing. The object itself may move, turn and grow.
//
// It sees what comes, goes or becomes active, and what tweens and clips move. Other changes show within two seconds, or
// at once if who makes them calls `Changed`. A child with something in it that moves by itself, such as particles, is
// drawn anew in each frame; its quiet parts may have a `Still` of their own.
class Still : public Component {
    COMPONENT(Still, Component)

protected:
    void Draw(Painter& painter) override;

private:
    struct Kept {
        Ref<SceneObject> child;
        uint32_t changes = 0; // as of the last frame
        bool moves = false;   // by itself
        std::unique_ptr<Painter> drawn;
        float scale = 1;    // at which it was drawn
        uint64_t until = 0; // this frame
    };
    Kept& Find(SceneObject& child, size_t place);
    bool DrawAgain(Painter& painter, SceneObject& child, size_t place);

    std::vector<Kept> kept; // in the order of the children
    Painter::State look;    // with which they were drawn
    Vec2 size;
};

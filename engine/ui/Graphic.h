#pragma once

#include "engine/scene/Component.h"

// What can be seen in the UI. Touches fall on the topmost graphic that takes them, however transparent it is: one
// beside a button, a scroll view or the like, and others that say so, such as a panel that covers what lies behind.
class Graphic : public Component {
    COMPONENT(Graphic, Component)

public:
    Color color;
    bool touch = false;
    float touchMargin = 0; // how far beyond its edges small things can be touched

    // Whether it lies at a point of its object's space.
    virtual bool Covers(Vec2 point) const { return object->LocalRect().Contains(point); }

protected:
    void Draw(Painter& painter) override;
    // Its opacity is in the painter's state already.
    virtual void Paint(Painter&) = 0;
    Color Opaque() const { return {color.r, color.g, color.b}; }
};

// Takes touches and shows nothing: a cover while the player must wait, or a larger area around small things.
class TouchArea : public Graphic {
    COMPONENT(TouchArea, Graphic)

public:
    TouchArea() { touch = true; }

private:
    void Paint(Painter&) override {}
};

// Whoever hears of touches on an object calls this when he is created: its graphics take them from then on.
void TakeTouches(SceneObject& object);

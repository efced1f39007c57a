#pragma once

#include "engine/ui/LayoutElement.h"

// How much of the screen, an object that covers it, is left along an axis between notches, at a distance from them.
float RoomOnScreen(const SceneObject& screen, Axis axis, float distance);

// Shrinks its object, with all that is in it, to the room on the screen, its parent. What fits keeps its size. No clip
// may move the same scale.
class ScaleFitter : public Component {
    COMPONENT(ScaleFitter, Component)

public:
    Ref<SceneObject> around; // its part that must fit in, by itself all of it
    Vec2 distance;           // which it keeps at least from notches and edges

protected:
    void Arrange() override;
};

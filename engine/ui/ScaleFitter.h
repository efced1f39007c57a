#pragma once

#include "engine/ui/Groups.h"

// Shrinks its object, with all that is in it, to the room that there is. What fits keeps its size.
//
//   <object name="Scene" size="684 1240"><ScaleFitter distance="20 20 130 40"/>...
class ScaleFitter : public Component {
    COMPONENT(ScaleFitter, Component)

public:
    Padding distance; // which it keeps from notches and the edges of its parent, the whole screen

protected:
    void Arrange() override;

private:
    float share = 1;
};

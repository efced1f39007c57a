#pragma once

#include "engine/scene/Camera.h"

// Covers the whole screen while the scene behind it changes. It survives that, and ends once it has opened again.
class ScreenTransitionect : public Component {
    COMPONENT(ScreenTransitionect, Component, alpha)

public:
    static ScreenTransitionect& Make();

    Routine In();
    Routine Out();

    float alpha = 0;

private:
    Routine Fade(float to, float seconds);
};

#pragma once

#include "engine/ui/Groups.h"

// Covers the whole screen while the scene behind it changes. It survives that, and ends once it has opened again.
class ScreenTransitionect : public Component {
    COMPONENT(ScreenTransitionect, Component, group)

public:
    static ScreenTransitionect& Make();

    Routine In() { return Fade(1, 0.3f); }
    Routine Out();

private:
    Routine Fade(float to, float seconds);

    Ref<CanvasGroup> group;
};

#pragma once

#include "engine/scene/SceneObject.h"

// The game's name on the sky. The cat paints it, letter by letter, and the sun comes up.
class TitleName : public Component {
    COMPONENT(TitleName, Component)

public:
    // So many letters may be painted. It takes its time for each, but hurries when nothing else is to come.
    int letters = 0;
    bool IsPainted() const { return painted == count; }

private:
    void Started() override;
    Routine Paint();
    Routine Paint(SceneObject& letter);

    Ref<SceneObject> name, sun, cat, brush;
    int painted = 0, count = 0;
};

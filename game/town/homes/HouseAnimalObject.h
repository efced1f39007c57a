#pragma once

#include "engine/animation/Skeleton.h"

// A small animal that lives in one of the houses on a plot. Its figure's animations are, in this order: how it comes
// out, how it goes in again, how it rests, and whatever else it does.
class HouseAnimalObject : public Component {
    COMPONENT(HouseAnimalObject, Component)

public:
    std::vector<Ref<SceneObject>> inPosTarget; // where it turns up

private:
    void Enabled() override { StartRoutine(Live()); }
    Routine Live();
};

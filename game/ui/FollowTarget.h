#pragma once

#include "engine/scene/Callback.h"
#include "engine/scene/Component.h"

// Moves its object after another one until it has reached it.
class FollowTarget : public Component {
    COMPONENT(FollowTarget, Component)

public:
    // The speed is in the world's units a second. It has also ended once there is nothing left to follow.
    void Play(SceneObject& target, float speed = 1, Callback<> reached = {});

private:
    Routine Follow(Ref<SceneObject> target, float speed, Callback<> reached);

    RoutineHandle following;
};

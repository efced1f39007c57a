/*
 * Moves an object one step a frame towards a target that may itself move, and calls back at the
 * end. A new Play stops the chase under way, whose callback is then dropped.
 */
#include "game/ui/FollowTarget.h"

#include "engine/scene/Time.h"

REGISTER(FollowTarget)

void FollowTarget::Play(SceneObject& target, float speed, Callback<> reached) {
    following.Stop();
    following = StartRoutine(Follow(&target, speed, std::move(reached)));
}

Routine FollowTarget::Follow(Ref<SceneObject> target, float speed, Callback<> reached) {
    constexpr float near = 0.1f;
    while (target) {
        const Vec2 at = object->WorldPosition(), way = target->WorldPosition() - at;
        const float step = speed * Time::delta, distance = way.Length();
        // Never goes beyond the target: with 3 units left and a step of 5 it lands on it.
        object->SetWorldPosition(distance <= step ? at + way : at + way * (step / distance));
        if (distance - step < near) break;
        co_await NextFrame();
    }
    reached(); // also if the target has gone, so that nobody waits for ever
}

/*
 * Runs one endless round for the animal: it turns up at a random place, comes out, rests and plays
 * in turns, goes in and stays away for a while.
 */
#include "game/town/homes/HouseAnimalObject.h"

#include "engine/base/Random.h"

REGISTER(HouseAnimalObject, inPosTarget)

Routine HouseAnimalObject::Live() {
    Random random(1); // the shared one belongs to the rules
    auto& skeleton = *object->Get<Skeleton>();
    const auto animations = skeleton.Animations();
    for (;;) {
        const SceneObject& place = *random.Pick(inPosTarget);
        object->position = place.position;
        object->scale.x = place.scale.x;
        co_await skeleton.Play(animations[0]);
        // The upper bound isn't drawn for whole numbers, so this makes three or four turns.
        for (int i = random.Range(3, 5); i > 0; --i) {
            skeleton.Play(animations[2], Skeleton::Loop);
            co_await Seconds(random.Range(4.f, 10.f));
            co_await skeleton.Play(animations[size_t(random.Range(3, int(animations.size())))]);
        }
        co_await skeleton.Play(animations[1]);
        co_await Seconds(random.Range(2.f, 5.f));
    }
}

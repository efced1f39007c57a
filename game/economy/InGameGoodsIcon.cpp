/*
 * Flies an icon to a target, in the world or in its parent's space, in a time that grows with the
 * distance, after setting turn and scale back whenever it is enabled.
 */
#include "game/economy/InGameGoodsIcon.h"

#include "engine/animation/Tween.h"

REGISTER(InGameGoodsIcon, ease, secondsPerUnit)

void InGameGoodsIcon::Enabled() {
    object->turn = 0;
    object->scale = {1, 1};
}

void InGameGoodsIcon::Move(Vec2 target, float speed, std::function<void()> arrived) {
    // With 0.08 seconds per unit, 10 units at speed 2 take 10 * 0.08 / 2 = 0.4 seconds. The speed
    // must not be 0.
    float seconds = (target - object->WorldPosition()).Length() * secondsPerUnit / speed;
    Tween::Fly(*object, {target}, seconds).With(ease).Then(std::move(arrived));
}

void InGameGoodsIcon::MoveByLocalPosition(Vec2 target, float speed, std::function<void()> arrived) {
    float seconds = (target - object->position).Length() * secondsPerUnit / speed;
    Tween::Move(*object, target, seconds).With(ease).Then(std::move(arrived));
}

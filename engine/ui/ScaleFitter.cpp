/*
 * Scales an object down until it fits its parent on both axes, less notches and a distance.
 */
#include "engine/ui/ScaleFitter.h"

#include "engine/scene/Camera.h"

REGISTER(ScaleFitter, around, distance)

float RoomOnScreen(const SceneObject& screen, Axis axis, float distance) {
    const Vec2 before = Screen::safeArea.min / Screen::size, behind = Vec2{1, 1} - Screen::safeArea.max / Screen::size;
    // The larger notch counts at both ends, so that the room stays centred: 5 and 2 percent leave
    // 90.
    const float notch = std::max(Along(before, axis), Along(behind, axis));
    return Along(screen.RectSize(), axis) * (1 - 2 * notch) - 2 * distance;
}

void ScaleFitter::Arrange() {
    const Vec2 size = (around ? around : Ref(object))->RectSize();
    float share = 1;
    for (Axis axis : {Axis::Horizontal, Axis::Vertical})
        share = std::min(share, RoomOnScreen(*object->Parent(), axis, Along(distance, axis)) / Along(size, axis));
    object->scale = {share, share};
}

#include "engine/ui/ScaleFitter.h"

#include "engine/scene/Camera.h"

REGISTER(ScaleFitter, distance)

void ScaleFitter::Arrange() {
    const Rect screen = object->Parent()->LocalRect(), own = object->LocalRect();
    const Vec2 unit = screen.Size() / Screen::size, at = object->Place().move;
    const Rect room =
        distance.Inside({screen.min + Screen::safeArea.min * unit, screen.min + Screen::safeArea.max * unit});
    float fits = 1;
    auto fit = [&](float from, float to) {
        if (from > 0) fits = std::min(fits, std::max(to, 0.f) / from);
    };
    fit(own.max.x, room.max.x - at.x);
    fit(own.max.y, room.max.y - at.y);
    fit(-own.min.x, at.x - room.min.x);
    fit(-own.min.y, at.y - room.min.y);
    if (std::abs(fits - share) < 0.001f) return; // or it would stop clips that move the scale
    share = fits;
    object->scale = {share, share};
}

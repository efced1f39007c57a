/*
 * Works out eased shares: In holds the starting curves, and Eased mirrors them for the `Out` and
 * `InOut` kinds.
 */
#include "engine/animation/Ease.h"

static float In(Ease ease, float t) {
    switch (ease) {
        case Ease::InSine:
            return 1 - std::cos(t * 1.57079633f);
        case Ease::InQuad:
            return t * t;
        case Ease::InCubic:
            return t * t * t;
        case Ease::InQuint:
            return t * t * t * t * t;
        case Ease::InExpo:
            // The formula alone gives about 0.001 at 0.
            return t <= 0 ? 0 : std::exp2(10 * t - 10);
        case Ease::InCirc:
            return 1 - std::sqrt(std::max(0.f, 1 - t * t));
        case Ease::InBack:
            // Dips below 0 first, to about -0.088 at t = 0.5.
            return t * t * (2.70158f * t - 1.70158f);
        default:
            return t;
    }
}

float Eased(Ease ease, float t) {
    if (ease == Ease::Linear) return t;
    if (ease == Ease::Hold) return t < 1 ? 0 : 1;
    // Each kind stands three times in the list: in, out, in and out.
    int place = int(ease) - int(Ease::InSine);
    // OutCubic is at place 7, so 7 / 3 * 3 = 6 picks InCubic; the remainder 1 mirrors it, and 0.5
    // becomes 0.875.
    auto in = [kind = Ease(int(Ease::InSine) + place / 3 * 3)](float share) { return In(kind, share); };
    if (place % 3 == 0) return in(t);
    if (place % 3 == 1) return 1 - in(1 - t);
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

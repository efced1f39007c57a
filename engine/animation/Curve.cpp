/*
 * Evaluates a curve between its keys and works out the slopes for it. Smooth has to run after the
 * last key is added, and both methods need times that rise strictly, as they divide by the gaps.
 */
#include "engine/animation/Curve.h"

#include "engine/base/Math.h"

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    auto next = std::ranges::upper_bound(keys, time, {}, &CurveKey::time);
    if (next == keys.begin()) return next->value;
    if (next == keys.end()) return keys.back().value;
    const CurveKey& from = *(next - 1);
    float length = next->time - from.time, t = (time - from.time) / length;
    if (next->ease) return Mix(from.value, next->value, Eased(*next->ease, t));
    float u = 1 - t;
    // The slopes are per second but t runs from 0 to 1, hence the factor `length`.
    return u * u * (1 + 2 * t) * from.value + t * t * (3 - 2 * t) * next->value +
           t * u * length * (u * from.out - t * next->in);
}

void Curve::Smooth() {
    // The first and last key keep their slopes, 0 by default, for a soft start and end.
    for (size_t i = 1; i + 1 < keys.size(); ++i) {
        auto slope = [&](size_t at) {
            return (keys[at + 1].value - keys[at].value) / (keys[at + 1].time - keys[at].time);
        };
        // A turning point is flat; elsewhere the harmonic mean keeps the curve between its keys.
        float before = slope(i - 1), after = slope(i);
        // Slopes 1 and 3 give 1.5.
        keys[i].in = keys[i].out = before * after > 0 ? 2 * before * after / (before + after) : 0;
    }
}

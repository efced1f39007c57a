/*
 * Tests points against a closed outline, whose last point joins the first.
 */
#include "engine/base/Polygon.h"

#include <limits>

bool Polygon::Contains(Vec2 p) const {
    bool inside = false;
    for (size_t i = 0; i < points.size(); ++i) {
        Vec2 a = points[i], b = points[(i + 1) % points.size()];
        // Counts the edges to the right of the point; an odd number means inside. Exactly one end
        // must lie above p.y, so a corner isn't counted twice and level edges never divide by
        // zero.
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y)) inside = !inside;
    }
    return inside;
}

// Without points, `p` itself comes back.
Vec2 Polygon::Closest(Vec2 p) const {
    Vec2 best = p;
    float distance = std::numeric_limits<float>::max();
    for (size_t i = 0; i < points.size(); ++i) {
        Vec2 a = points[i], side = points[(i + 1) % points.size()] - a, to = p - a;
        float length = side.x * side.x + side.y * side.y;
        // Two equal neighbours make an edge of length 0, which counts as its first point.
        float share = length > 0 ? std::clamp((to.x * side.x + to.y * side.y) / length, 0.f, 1.f) : 0;
        Vec2 near = a + side * share;
        if (float d = (near - p).Length(); d < distance) {
            distance = d;
            best = near;
        }
    }
    return best;
}

/*
 * Finds the colliders at a point of the world and answers questions about polygons. Colliders list
 * themselves while enabled, and At builds each one's Shape afresh from its object's place, so a
 * moved object needs no notice here, but each call costs a walk over all of them.
 */
#include "engine/scene/Collider.h"

REGISTER(Collider, size, points)

static std::vector<Collider*> colliders;

bool Polygon::Contains(Vec2 p) const {
    bool inside = false;
    for (size_t i = 0; i < points.size(); ++i) {
        Vec2 a = points[i], b = points[(i + 1) % points.size()];
        // Each edge crossed to the right of the point flips the answer. Counting only one end of
        // an edge as above keeps a shared corner from counting twice, and skips level edges, which
        // would divide by zero.
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y)) inside = !inside;
    }
    return inside;
}

Vec2 Polygon::Closest(Vec2 p) const {
    Vec2 best = p;
    float distance = std::numeric_limits<float>::max();
    for (size_t i = 0; i < points.size(); ++i) {
        Vec2 a = points[i], side = points[(i + 1) % points.size()] - a, to = p - a;
        float length = side.x * side.x + side.y * side.y;
        // Clamped so that the nearest point stays between the corners; two equal corners give a
        // length of 0 and take the first.
        float share = length > 0 ? std::clamp((to.x * side.x + to.y * side.y) / length, 0.f, 1.f) : 0;
        Vec2 near = a + side * share;
        if (float d = (near - p).Length(); d < distance) {
            distance = d;
            best = near;
        }
    }
    return best;
}

Polygon Collider::Shape() const {
    Polygon shape{points};
    Vec2 half = size / 2;
    if (points.empty()) shape.points = {-half, {half.x, -half.y}, half, {-half.x, half.y}};
    const Matrix place = object->WorldPlace();
    for (Vec2& point : shape.points) point = place * point;
    return shape;
}

std::vector<Collider*> Collider::At(Vec2 world) {
    std::vector<Collider*> hit;
    for (Collider* collider : colliders)
        if (collider->Shape().Contains(world)) hit.push_back(collider);
    return hit;
}

void Collider::Enabled() { colliders.push_back(this); }

void Collider::Disabled() { std::erase(colliders, this); }

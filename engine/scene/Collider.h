#pragma once

#include "engine/scene/Component.h"

#include <vector>

struct Polygon {
    std::vector<Vec2> points;

    bool Contains(Vec2 point) const;
    Vec2 Closest(Vec2 point) const; // on its edge
};

// An area of the world that can be hit: a box around its object's place, or a polygon.
class Collider : public Component {
    COMPONENT(Collider, Component)

public:
    Vec2 size{1, 1};
    std::vector<Vec2> points; // in its object's space

    Polygon Shape() const; // in the world
    // All that lie at a point of the world.
    static std::vector<Collider*> At(Vec2 world);

private:
    void Enabled() override;
    void Disabled() override;
};

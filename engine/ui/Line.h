#pragma once

#include "engine/ui/Graphic.h"

// A line with round ends through points, measured from the object's place: a roof, a road, a rope.
class Line : public Graphic {
    COMPONENT(Line, Graphic)

public:
    std::vector<Vec2> points;
    bool smooth = false; // a soft line through the points instead of a straight one
    float width = 10;
    Color top, bottom; // a gradient from the highest point to the lowest

    Line() { touch = false; }

protected:
    void Paint(Painter& painter) override;
};

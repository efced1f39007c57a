#pragma once

#include "engine/base/Polygon.h"
#include "engine/ui/Graphic.h"

// A filled outline of any form, such as a hill, a path or a pond. Its points are measured from the object's place.
class Shape : public Graphic {
    COMPONENT(Shape, Graphic)

public:
    std::vector<Vec2> points;
    bool smooth = true;    // a soft line through the points instead of straight ones
    Color top, bottom;     // the fill, a gradient from top to bottom
    bool sideways = false; // from the left to the right instead
    float border = 0;      // outside of the fill
    Color borderColor;

    bool Covers(Vec2 point) const override { return Polygon{points}.Contains(point); }

protected:
    void Paint(Painter& painter) override;

private:
    std::vector<Vec2> outline, outward; // with the way out at each point
    std::vector<uint16_t> fill, rim;    // triangles
    std::vector<Vec2> shownPoints;
    Rect bounds;
};

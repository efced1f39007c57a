#pragma once

#include "engine/draw/Painter.h"
#include "engine/ui/Graphic.h"

// A rounded box: panels, buttons, bars, slots. Its fill is `color`, over which `top` and `bottom` lay a gradient.
class Box : public Graphic, public BoxStyle {
    COMPONENT(Box, Graphic)

    // Shadows and lights are nothing that one could touch.
    bool Covers(Vec2 point) const override { return soft == 0 && Graphic::Covers(point); }

    void Paint(Painter& painter) override;
};

#pragma once

#include "engine/draw/Painter.h"
#include "engine/ui/Graphic.h"

// A rounded box: panels, buttons, bars, slots. Its fill is `color`, over which `top` and `bottom` lay a gradient.
class Box : public Graphic, public BoxStyle {
    COMPONENT(Box, Graphic)

    void Paint(Painter& painter) override;
};

#pragma once

#include "engine/animation/Curve.h"
#include "engine/ui/Label.h"

// Bends the text of the label on its object along a curve: by itself an arch, one unit high.
class WarpText : public Component {
    COMPONENT(WarpText, Component)

public:
    Curve vertexCurve{{{0, 0, 0, 4}, {0.5f, 1}, {1, 0, -4, 0}}};
    float curveScale = 1; // times the curve's height

private:
    void Created() override;
    void LateUpdate() override;
    void Bend(TextLayout& text);

    float bentScale = 0;
};

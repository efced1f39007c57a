/*
 * Whenever the label is laid out, Bend moves its glyphs onto the curve; LateUpdate asks for a new
 * layout once curveScale has changed.
 */
#include "game/ui/WarpText.h"

#include "engine/base/Content.h"

REGISTER(WarpText, curveScale)

void WarpText::Created() {
    auto label = object->Get<Label>();
    if (!label) throw ContentError(object->Path(), "", "a WarpText needs a Label beside it");
    label->laidOut.Add(this, &WarpText::Bend);
}

void WarpText::LateUpdate() {
    if (bentScale != curveScale) object->Get<Label>()->LayOutAnew();
}

void WarpText::Bend(TextLayout& text) {
    // Noted even for text without width, or LateUpdate would ask for a new layout each frame.
    bentScale = curveScale;
    float left = INFINITY, right = -INFINITY;
    for (auto& glyph : text.glyphs) {
        left = std::min(left, glyph.corners[0].x);
        right = std::max(right, glyph.corners[2].x);
    }
    if (right <= left) return;
    for (auto& glyph : text.glyphs) {
        const Vec2 foot{(glyph.corners[0].x + glyph.corners[2].x) / 2, glyph.baseline};
        const float share = (foot.x - left) / (right - left), step = 0.001f;
        const float height = vertexCurve.At(share) * curveScale;
        // The slope is taken from a point a thousandth of the width further on: in a text 200
        // wide, a rise of 0.2 over that 0.2 turns the glyph by 45 degrees.
        const float rise = vertexCurve.At(share + step) * curveScale - height;
        const float angle = std::atan2(rise, step * (right - left));
        const Vec2 along{std::cos(angle), std::sin(angle)}, up{-along.y, along.x};
        for (Vec2& corner : glyph.corners) {
            const Vec2 from = corner - foot;
            corner = foot + Vec2{0, height} + along * from.x + up * from.y;
        }
    }
}

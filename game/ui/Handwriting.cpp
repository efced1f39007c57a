/*
 * Turns, resizes and lifts each glyph a little whenever the label's text has been laid out.
 */
#include "game/ui/Handwriting.h"

#include "engine/base/Random.h"

REGISTER(Handwriting)

void Handwriting::Created() {
    object->Get<Label>()->laidOut.Add(this, [](TextLayout& text) { Write(text); });
}

void Handwriting::Write(TextLayout& text) {
    // Seeded with the number of glyphs, so that the letters don't jump when the same text is laid
    // out again.
    Random hand(text.glyphs.size());
    for (auto& glyph : text.glyphs) {
        const Vec2 foot{(glyph.corners[0].x + glyph.corners[2].x) / 2, glyph.baseline};
        const float turn = hand.Range(-0.12f, 0.12f), size = hand.Range(0.95f, 1.05f);
        const float lift = (glyph.corners[2].y - glyph.corners[0].y) * hand.Range(-0.04f, 0.04f);
        // The glyph's own axes after turning and scaling; they stay at right angles, so its shape
        // isn't skewed.
        const Vec2 along{std::cos(turn) * size, std::sin(turn) * size}, up{-along.y, along.x};
        for (Vec2& corner : glyph.corners) {
            const Vec2 from = corner - foot;
            corner = foot + Vec2{0, lift} + along * from.x + up * from.y;
        }
    }
}

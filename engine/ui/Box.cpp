/*
 * Draws a rounded box, multiplying its gradient by `Opaque()` on a copy so that repeated paints
 * don't compound it.
 */
#include "engine/ui/Box.h"

REGISTER(Box, top, bottom, radius, border, borderColor, edge, edgeColor, shine, shineColor, shadow, shadowOffset,
         shadowColor, dash, stripes, stripeColor, ring, soft)

void Box::Paint(Painter& painter) {
    BoxStyle style = *this;
    style.top = top * Opaque();
    style.bottom = bottom * Opaque();
    painter.DrawBox(object->LocalRect(), style);
}

#include "engine/ui/Box.h"

void Box::Paint(Painter& painter) {
    BoxStyle style = *this;
    style.top = top * Opaque();
    style.bottom = bottom * Opaque();
    painter.DrawBox(object->LocalRect(), style);
}

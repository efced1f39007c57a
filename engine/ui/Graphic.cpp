/*
 * Offers a graphic to the painter as a touch target and paints it with its own opacity multiplied
 * into the inherited one.
 */
#include "engine/ui/Graphic.h"

#include "engine/draw/Painter.h"

REGISTER(Graphic, color, touch, touchMargin)
REGISTER(TouchArea)

void Graphic::Draw(Painter& painter) {
    // This comes before the opacity test, so that a fully transparent graphic still takes touches.
    if (touch && painter.state.touchable) painter.AddTarget(*this, object->LocalRect().Grown(touchMargin));
    const float alpha = painter.state.alpha;
    painter.state.alpha *= color.a;
    if (painter.state.alpha > 0) Paint(painter);
    painter.state.alpha = alpha;
}

void TakeTouches(SceneObject& object) {
    for (const auto& component : object.Components())
        if (component->Type().Is(Graphic::StaticType())) static_cast<Graphic&>(*component).touch = true;
}

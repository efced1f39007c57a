/*
 * Lays out a label's text, measures it and paints it. The shown layout is kept apart from the two
 * for measuring, with and without a width, so that asking for a size never disturbs the letters on
 * the screen. Refresh renews a layout only when something it was made from differs.
 */
#include "engine/ui/Label.h"

#include "engine/draw/Painter.h"
#include "engine/scene/Camera.h"
#include "engine/text/Font.h"

REGISTER(Label, text, size, outline, outlineWidth, shadow, shadowOffset, lineSpacing, letterSpacing, align, wrap,
         smallestSize, underline, strike)

bool Label::Refresh(Laid& laid, Vec2 box) {
    TextStyle style = *this;
    style.color = Opaque(); // opacity changes all the time, and is added when drawing
    if (laid.text == text && laid.box == box && laid.style == style && laid.language == Fonts::Language()) return false;
    TextLayout layout = LayOutText(text, style, box);
    // Until the new letters are ready, Paint can go on showing the last layout that was.
    if (&laid == &shown && !layout.Ready() && laid.layout.Ready()) before = std::move(laid.layout);
    laid = {text, Fonts::Language(), style, box, std::move(layout)};
    return true;
}

TextLayout& Label::Letters() {
    if (Refresh(shown, object->RectSize())) laidOut(shown.layout);
    return shown.layout;
}

Vec2 Label::PreferredSize(float width) {
    Laid& laid = width > 0 ? wrapped : oneLine;
    Refresh(laid, {width, 0});
    return laid.layout.size;
}

Wish Label::Measure(Axis axis) {
    const float preferred = axis == Axis::Horizontal ? PreferredSize().x : PreferredSize(object->RectSize().x).y;
    // The least size shrinks with the letters: 200 preferred at size 40, with a smallest size of
    // 20, gives 100.
    return {smallestSize > 0 ? preferred * smallestSize / size : preferred, preferred, 0};
}

std::string Label::LinkAt(Vec2 screen) {
    return std::string(Letters().LinkAt(Camera::Inside(*object, screen) - object->LocalRect().min));
}

void Label::Paint(Painter& painter) {
    const Vec2 at = object->LocalRect().min;
    if (painter.DrawText(Letters(), at))
        before = {};
    else
        painter.DrawText(before, at);
}

/*
 * Chooses the picture to show, works out its rectangle and hands both to the painter with the
 * effects. Drawing asks Shown again, so a new variant or replacement needs no further call.
 * Standing has its own rectangle and touch shape, both resting on its object's origin.
 */
#include "engine/ui/Image.h"

#include "engine/base/Content.h"

REGISTER(Image, picture, variants, variant, keepAspect, grey, flash, dissolve, shadow, fill, fillAmount)
REGISTER(Standing, height, width)

void ReadField(const Attribute& attribute, SceneObject&, const Picture*& value) {
    if (!attribute.text.empty() && !Pictures::Has(attribute.text))
        attribute.Fail("no such picture; there are " + Closest(attribute.text, Pictures::Names()));
    value = Pictures::Find(attribute.text);
}

const EnumNames& NamesOf(Fill::Kind) {
    static const EnumNames names("All, Left, Right, Bottom, Top, Clockwise, CounterClockwise", {0, 1, 2, 3, 4, 5, 6});
    return names;
}

const Picture* Image::Shown() const {
    if (instead) return instead;
    // Variant 2 takes variants[1]; 0 or a number past the end falls back to the plain picture.
    return variant > 0 && variant <= int(variants.size()) ? variants[size_t(variant - 1)] : picture;
}

void Image::SetNativeSize(float factor) {
    if (Shown()) object->SetRectSize(Shown()->size * factor);
}

void Image::Draw(Painter& painter) {
    if (Shown()) Graphic::Draw(painter);
}

void Image::Paint(Painter& painter) {
    Rect area = object->LocalRect();
    if (keepAspect) {
        Vec2 fit = area.Size() / Shown()->size;
        // The smaller factor fits both sides: 200 by 100 in a square of 100 gets 0.5 and becomes
        // 100 by 50.
        area = Rect::Around(area.Centre(), Shown()->size * std::min(fit.x, fit.y));
    }
    painter.DrawPicture(*Shown(), area, {Opaque(), grey, flash, dissolve, shadow}, {fill, fillAmount});
}

// The visible part is a share of a square image: a height of 100 with half of it visible makes an
// edge of 200. Width wins if both are set. Callers must rule out an empty visible part first, as
// this divides by it.
float Standing::Edge() const {
    const Rect visible = Shown()->Visible();
    return width > 0 ? width / visible.Width() : height / visible.Height();
}

bool Standing::Covers(Vec2 point) const {
    if (!Shown() || Shown()->Visible().Empty()) return false;
    const Vec2 half = Shown()->Visible().Size() * (Edge() / 2);
    // Dividing by the half sizes turns the ellipse that fills the visible part into a circle of
    // radius 1.
    return ((point - Vec2{0, half.y}) / half).Length() < 1; // few are square
}

void Standing::Paint(Painter& painter) {
    const Rect visible = Shown()->Visible();
    if (visible.Empty()) return painter.DrawPicture(*Shown(), {}); // it is on its way
    const float square = Edge();
    // Puts the middle of the visible part's lower edge on the origin.
    const Vec2 corner = -Vec2{visible.Centre().x, visible.min.y} * square;
    painter.DrawPicture(*Shown(), {corner, corner + Vec2{square, square}}, {Opaque(), grey, flash, dissolve, shadow},
                        {fill, fillAmount});
}

/*
 * Changes the painter's state for colours, touches, sorting and clipping, and reads paddings from
 * layouts. The components hold only settings; what they work out goes straight into the painter.
 * What a group inherits is combined with its own values, except where a sorting group has a layer
 * of its own.
 */
#include "engine/ui/Groups.h"

#include "engine/draw/Painter.h"
#include "engine/scene/Camera.h"

REGISTER(CanvasGroup, alpha, grey, flash, dissolve, tint, touchable)
REGISTER(SortingGroup, layer, order)
REGISTER(ByFoot)
REGISTER(Mask, padding)

void ReadField(const Attribute& attribute, SceneObject& object, Padding& value) {
    std::array<float, 4> sides{};
    size_t count = 0;
    std::istringstream words(attribute.text);
    for (std::string word; words >> word && count < 4; ++count)
        ReadField({attribute.name, word, attribute.builder}, object, sides[count]);
    if (count == 1)
        value = {sides[0], sides[0], sides[0], sides[0]};
    else if (count == 2)
        value = {sides[0], sides[0], sides[1], sides[1]};
    else if (count == 4)
        value = {sides[0], sides[1], sides[2], sides[3]};
    else
        attribute.Fail("one, two or four numbers belong here: left right top bottom");
}

void CanvasGroup::BeginDraw(Painter& painter) {
    painter.state.alpha *= alpha;
    // Opacity and tint multiply, but these three take the larger value: a grey of 0.5 inside one
    // of 0.8 stays 0.8.
    painter.state.grey = std::max(painter.state.grey, grey);
    painter.state.flash = std::max(painter.state.flash, flash);
    painter.state.dissolve = std::max(painter.state.dissolve, dissolve);
    painter.state.tint = painter.state.tint * tint;
    // Once a group above has turned touches off, none below can turn them on again.
    painter.state.touchable &= touchable;
}

void SortingGroup::BeginDraw(Painter& painter) {
    // Without a layer the order counts from the one around it: 3 inside 10 gives 13.
    if (layer.empty()) return painter.BeginGroup(painter.state.layer, painter.state.order + order);
    painter.state.clip = Painter::State().clip;
    painter.BeginGroup(SortingLayer(layer), order);
}

void ByFoot::BeginDraw(Painter& painter) { painter.state.byFoot = true; }

void Mask::Draw(Painter& painter) {
    const Rect area = padding.Inside(object->LocalRect());
    if (area.Empty()) return void(painter.state.clip = {});
    const Matrix& place = painter.state.place;
    Vec2 a = place * area.min, b = place * area.max;
    // The corners are sorted again because a mirroring place swaps them.
    painter.state.clip =
        painter.state.clip.Within({{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}});
}

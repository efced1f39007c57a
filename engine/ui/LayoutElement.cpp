/*
 * Works out what size an object asks for along an axis, and sets sizes and places. MeasureObject
 * combines the wish of a fitted text or group, or else the object's own size, with what its
 * LayoutElement says; SetPlace then carries out a place decided elsewhere. The fitters size their
 * own object instead, and SizeFitter steps back where a working group around it decides.
 */
#include "engine/ui/LayoutElement.h"

#include "engine/scene/Camera.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScaleFitter.h"

REGISTER(LayoutElement, ignore, min, preferred, flexible)
REGISTER(SizeFitter, width, height, around, min, distance)
REGISTER(SafeArea)
REGISTER(AspectFitter, aspect, cover)

Wish MeasureObject(SceneObject& object, Axis axis) {
    float own = Along(object.RectSize(), axis);
    Wish wish{own, own, 0};
    auto fitter = object.Get<SizeFitter>();
    auto measured = fitter && fitter->Working() && fitter->Fits(axis) ? object.Get<IMeasured>() : nullptr;
    if (measured) {
        wish = measured->Measure(axis);
        wish.min = std::max(wish.min, Along(fitter->min, axis));
        wish.preferred = std::max(wish.preferred, wish.min);
    }
    auto element = object.Get<LayoutElement>();
    if (!element || !element->Working()) return wish;
    float min = Along(element->min, axis), preferred = Along(element->preferred, axis);
    float flexible = Along(element->flexible, axis);
    // Its own size may be what the group gave it before, so it no longer counts once the element says anything.
    if (!measured && (min >= 0 || preferred >= 0 || flexible > 0)) wish = {};
    // A preferred size replaces the measured wish, its least size included, and min then lifts
    // both: preferred 30 with min 50 ends as 50 and 50.
    if (preferred >= 0) wish = {0, preferred, 0};
    wish.min = std::max(wish.min, min);
    wish.preferred = std::max(wish.preferred, wish.min);
    wish.flexible = std::max(flexible, 0.f);
    return wish;
}

void SetPlace(SceneObject& object, Axis axis, float from, float size) {
    object.Changed();
    Vec2 rect = object.RectSize();
    Along(rect, axis) = size;
    object.SetRectSize(rect);
    Vec2 anchor =
        object.Parent()->LocalRect().At(object.anchorMin + (object.anchorMax - object.anchorMin) * object.pivot);
    // Position counts from the anchor to the pivot. From 10 with size 40, pivot 0.5 and the anchor
    // at 50 gives 10 + 20 - 50 = -20.
    Along(object.position, axis) = from + size * Along(object.pivot, axis) - Along(anchor, axis);
}

static bool IsPlacedByGroup(const SceneObject& object) {
    auto group = object.Parent() ? object.Parent()->Get<LayoutGroup>() : nullptr;
    auto element = object.Get<LayoutElement>();
    return group && group->Working() && !(element && element->ignore);
}

void SizeFitter::Fit(Axis axis) {
    const SceneObject& from = around ? *around : *object;
    auto measured = from.Get<IMeasured>();
    if (!Working() || !Fits(axis) || !measured || IsPlacedByGroup(*object)) return;
    Vec2 size = object->RectSize();
    // What the object has beyond the measured one is kept: 300 against 260 leaves 40 to add to the
    // wish.
    const float edges = Along(size - from.RectSize(), axis);
    float& length = Along(size, axis);
    const Wish wish = measured->Measure(axis);
    length = std::max(wish.preferred + edges, Along(min, axis));
    if (Along(distance, axis) > 0) {
        const float room = RoomOnScreen(*object->Parent(), axis, Along(distance, axis));
        // Too little room on the screen shortens it, but not below what the content needs at least
        // or the fitter's own min.
        length = std::min(length, std::max({room, wish.min + edges, Along(min, axis)}));
    }
    object->SetRectSize(size);
}

void SizeFitter::Arrange() {
    if (object->Get<LayoutGroup>()) return; // it asks for its size between placing along one axis and the other
    Fit(Axis::Horizontal);
    Fit(Axis::Vertical);
}

void SafeArea::Arrange() {
    // Anchors are shares of the parent, so pixels are divided by the screen's size; position and
    // size of 0 then leave no offset.
    object->anchorMin = Screen::safeArea.min / Screen::size;
    object->anchorMax = Screen::safeArea.max / Screen::size;
    object->position = object->size = {};
}

void AspectFitter::Arrange() {
    Vec2 room = object->Parent()->RectSize();
    // Covering turns the choice round: in a room of 200 by 100, aspect 1 fits as 100 by 100 and
    // covers as 200 by 200.
    bool byHeight = (room.x > room.y * aspect) != cover;
    object->SetRectSize(byHeight ? Vec2{room.y * aspect, room.y} : Vec2{room.x, room.x / aspect});
}

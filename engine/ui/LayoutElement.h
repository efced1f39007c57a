#pragma once

#include "engine/scene/Component.h"

// Widths and heights are worked out by the same rules, one after the other, since heights depend on widths.
ENUM(Axis, Horizontal, Vertical)
inline float& Along(Vec2& v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }
inline float Along(const Vec2& v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }

// How much room a thing asks for along one axis, and its share of what is left over.
struct Wish {
    float min = 0, preferred = 0, flexible = 0;
};

// A component that knows how large its object should be: texts, layout groups.
struct IMeasured {
    virtual ~IMeasured() = default;
    virtual Wish Measure(Axis axis) = 0;
};

// Tells the group around its object how to treat it. Numbers below 0 say nothing; without any it keeps its size. What a
// SizeFitter has measured is never less than `min`.
class LayoutElement : public Component {
    COMPONENT(LayoutElement, Component)

public:
    bool ignore = false; // it stays where it is and takes no room
    Vec2 min{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
};

// Gives its object the size that its text, layout group or scroll view asks for. A layout group around it may have less
// room than that.
class SizeFitter : public Component {
    COMPONENT(SizeFitter, Component)

public:
    bool width = false, height = true;
    Ref<SceneObject> around; // whose text or group counts instead; it is anchored to this object's edges
    Vec2 min;
    Vec2 distance; // which it keeps at least from notches and the edges of its parent, the whole screen, unless it is 0

    bool Fits(Axis axis) const { return axis == Axis::Horizontal ? width : height; }
    void Fit(Axis axis);

protected:
    void Arrange() override;
};

// What an object asks for, from its components or its own size.
Wish MeasureObject(SceneObject& object, Axis axis);

// Gives an object its place along one axis of its parent's space, whatever its anchors are.
void SetPlace(SceneObject& object, Axis axis, float from, float size);

// Keeps its object free of notches and rounded corners. Its parent covers the screen.
class SafeArea : public Component {
    COMPONENT(SafeArea, Component)

protected:
    void Arrange() override;
};

// Keeps its object's width in proportion to its height: as large as fits into the parent, or as covers it.
class AspectFitter : public Component {
    COMPONENT(AspectFitter, Component)

public:
    float aspect = 1; // width by height
    bool cover = false;

protected:
    void Arrange() override;
};

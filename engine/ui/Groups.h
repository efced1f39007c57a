#pragma once

#include "engine/scene/Component.h"

// Four numbers, one for each side. Layouts write "20", "20 10" (sides, then top and bottom) or "left right top bottom".
struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;

    Rect Inside(const Rect& area) const {
        return {{area.min.x + left, area.min.y + bottom}, {area.max.x - right, area.max.y - top}};
    }
    Vec2 Size() const { return {left + right, top + bottom}; }
    bool operator==(const Padding&) const = default;
};
void ReadField(const Attribute& attribute, SceneObject& object, Padding& value);

// Fades, colours or frees for touches all that its object shows, and all below.
class CanvasGroup : public Component {
    COMPONENT(CanvasGroup, Component)

public:
    float alpha = 1;
    float grey = 0;     // 1 takes all colour out
    float flash = 0;    // 1 leaves plain shapes in the tint
    float dissolve = 0; // 1 is gone
    Color tint;
    bool touchable = true; // off, touches fall through to what lies behind

protected:
    void BeginDraw(Painter& painter) override;
};

// Sorts its object and all below among themselves, so that they take one place among everything else. In a layer of its
// own it is also free of the masks around it.
class SortingGroup : public Component {
    COMPONENT(SortingGroup, Component)

public:
    std::string layer; // empty: that of the canvas or group around it
    int order = 0;

protected:
    void BeginDraw(Painter& painter) override;
};

// Draws its object's children in the order of their feet: whoever stands lower stands before the others. Among these
// may be some with a `ByFoot` of their own, whose children then take their places among all. A `SortingGroup` holds it
// all.
class ByFoot : public Component {
    COMPONENT(ByFoot, Component)

protected:
    void BeginDraw(Painter& painter) override;
};

// Shows what lies below its object only within its rectangle. It stands after the object's own graphics.
class Mask : public Component {
    COMPONENT(Mask, Component)

public:
    Padding padding;

protected:
    void Draw(Painter& painter) override;
};

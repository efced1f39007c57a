#pragma once

#include "engine/ui/Groups.h"
#include "engine/ui/LayoutElement.h"

// Gives its object's active children their places. It does so only when a size or the children themselves have changed;
// until then others may move them. Switched off, it leaves everything as it is.
class LayoutGroup : public Component, public IMeasured {
    COMPONENT(LayoutGroup, Component)

public:
    Padding padding;
    Vec2 align{0.5f, 0.5f}; // where the children stand if there is room left: 0 is left and bottom, 1 right and top

    Wish Measure(Axis axis) final;
    Vec2 MinSize() { return {Measure(Axis::Horizontal).min, Measure(Axis::Vertical).min}; }
    Vec2 PreferredSize() { return {Measure(Axis::Horizontal).preferred, Measure(Axis::Vertical).preferred}; }

protected:
    void Arrange() override;
    void Enabled() override { placed = {}; }

    // Where a child lies along one axis, in the object's space.
    struct Slot {
        Ref<SceneObject> child;
        float from, size;
        bool operator==(const Slot& o) const {
            return child && child.Get() == o.child.Get() && from == o.from && size == o.size;
        }
    };
    virtual std::vector<Slot> Slots(Axis axis) = 0;
    virtual Wish Wanted(Axis axis) = 0; // what the children ask for together
    std::vector<SceneObject*> Items() const;
    void Place(Axis axis);

private:
    struct Placed {
        Rect area;
        std::vector<Slot> slots;
        bool operator==(const Placed&) const = default;
    };
    std::array<Placed, 2> placed;

    // Groups around this one ask again and again while they work out their own places.
    struct Measured {
        uint64_t round = 0;
        Vec2 size;
        Wish wish;
    };
    std::array<Measured, 2> measured;
};

// One after the other. Children that don't say how large they want to be keep their size.
class LineLayout : public LayoutGroup {
    COMPONENT(LineLayout, LayoutGroup)

public:
    float spacing = 0;
    bool stretch = false; // children fill the group's whole width across the line

protected:
    virtual Axis Direction() const = 0;
    std::vector<Slot> Slots(Axis axis) override;
    Wish Wanted(Axis axis) override;

private:
    Wish Total(const std::vector<Wish>& wishes, Axis axis) const;
};

// From the left to the right.
class HorizontalLayout : public LineLayout {
    COMPONENT(HorizontalLayout, LineLayout)
    Axis Direction() const override { return Axis::Horizontal; }
};

// From the top down.
class VerticalLayout : public LineLayout {
    COMPONENT(VerticalLayout, LineLayout)
    Axis Direction() const override { return Axis::Vertical; }
};

ENUM(Corner, TopLeft, TopRight, BottomLeft, BottomRight)

// In lines of equal cells.
class GridLayout : public LayoutGroup {
    COMPONENT(GridLayout, LayoutGroup)

public:
    Vec2 cell{100, 100}, spacing;
    int columns = 0, rows = 0; // at most one is set; by itself a line takes as many as have room
    Corner startCorner = Corner::TopLeft;
    Axis startAxis = Axis::Horizontal; // along which the lines run
    bool centreLast = false;           // a last line that isn't full stands in the middle

protected:
    std::vector<Slot> Slots(Axis axis) override;
    Wish Wanted(Axis axis) override;

private:
    int LineLength(int count) const;
    float Extent(Axis axis, int cells) const;
};

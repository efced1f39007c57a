#pragma once

#include "engine/ui/ScrollView.h"

#include <functional>
#include <vector>

// A list of any length of which only as many items exist as can be seen. Its object is the content of a scroll view and
// gets its size from here. Items stand in lines across the direction in which the view scrolls, as many as have room,
// or each in a line of its own.
class RecyclingList : public Component {
    COMPONENT(RecyclingList, Component)

public:
    Ref<SceneObject> item; // what the others are copied from; it isn't shown itself
    Vec2 spacing, padding;
    bool stretch = false; // one in each line, which it fills

    // Puts an entry into an item that comes into sight.
    std::function<void(SceneObject& item, int index)> fill;

    int Count() const { return count; }
    // Fills anew what is in sight, since the entries have changed.
    void SetCount(int count);
    void Refill() { SetCount(count); }

    // The item that shows an entry; none if that isn't in sight.
    SceneObject* Find(int index) const;
    std::vector<SceneObject*> InSight() const;
    // The view's position that has an entry in the middle.
    Vec2 PositionOf(int index) const;

protected:
    void Created() override;
    void Arrange() override { Follow(); }

private:
    struct Grid {
        Axis axis;            // in which it scrolls
        Vec2 item, cell;      // without and with the spacing
        int perLine, visible; // items in a line, lines that may be seen at once
        Vec2 size;            // of everything
        bool operator==(const Grid&) const = default;
    };
    Grid Measure() const;
    Vec2 CornerOf(int index) const; // of its cell: to the right and down from the upper left one of the whole
    void Follow();

    struct Slot {
        Ref<SceneObject> object;
        int index = -1; // of the entry it shows
    };
    std::vector<Slot> slots; // an entry always goes into the same one
    Grid grid{};
    int count = 0;
    Ref<ScrollView> view;
};

/*
 * Shows a long list with a few copies of one item, which are filled anew as entries come into
 * sight. Follow does the work: it runs when the view moves, when the object is arranged and when
 * the count is set. It measures the grid, gives the object its size if the grid has changed, and
 * then finds from the window's corner which entries need a copy.
 */
#include "engine/ui/RecyclingList.h"

#include "engine/base/Content.h"
#include "engine/scene/Layout.h"

REGISTER(RecyclingList, item, spacing, padding, stretch)

void RecyclingList::Created() {
    view = object->GetAbove<ScrollView>();
    if (view) view->moved.Add(this, [this](Vec2) { Follow(); });
    if (item) item->SetActive(false);
    Follow();
}

void RecyclingList::SetCount(int to) {
    const bool shrinks = to < std::exchange(count, to);
    // A forgotten index makes Follow fill the slot again even if the count is the same, which
    // Refill relies on.
    for (Slot& slot : slots) slot.index = -1;
    Follow();
    if (!view || !shrinks) return;
    // What was in sight may no longer be there, also under a finger that drags.
    const Vec2 at = view->Position();
    view->SetPosition({std::clamp(at.x, 0.f, 1.f), std::clamp(at.y, 0.f, 1.f)});
}

RecyclingList::Grid RecyclingList::Measure() const {
    const Axis axis = view->vertical ? Axis::Vertical : Axis::Horizontal;
    const Axis across = view->vertical ? Axis::Horizontal : Axis::Vertical;
    const Vec2 window = object->Parent()->RectSize();
    Grid grid{axis, item->RectSize(), {}, 1, 0, window};
    if (stretch) Along(grid.item, across) = Along(window - padding * 2, across);
    grid.cell = grid.item + spacing;
    if (std::min(grid.cell.x, grid.cell.y) < 1)
        throw ContentError(item->Path(), "", "what a RecyclingList repeats needs a size");
    // The last item in a line needs no spacing after it, so one is added to the room. Three items
    // of 100 with spacing 5 fit exactly into 310: 315.01 / 105 gives 3, and the 0.01 takes up
    // rounding.
    float room = Along(window - padding * 2 + spacing, across) + 0.01f;
    grid.perLine = std::max(int(room / Along(grid.cell, across)), 1);
    // One line more than fits, as the window may begin in the middle of one: 250 over cells of 100
    // gives 4.
    grid.visible = int(std::ceil(Along(window, axis) / Along(grid.cell, axis))) + 1;
    int lines = (count + grid.perLine - 1) / grid.perLine;
    float length = lines > 0 ? float(lines) * Along(grid.cell, axis) - Along(spacing, axis) : 0;
    Along(grid.size, axis) = length + 2 * Along(padding, axis);
    return grid;
}

Vec2 RecyclingList::CornerOf(int index) const {
    float line = float(index / grid.perLine), place = float(index % grid.perLine);
    return padding + grid.cell * (grid.axis == Axis::Vertical ? Vec2{place, line} : Vec2{line, place});
}

void RecyclingList::Follow() {
    if (!view || !item) return;
    if (Grid now = Measure(); now != grid) {
        grid = now;
        object->SetRectSize(grid.size);
        // Another number of slots sends entries to other slots, and another grid moves their
        // places, so nothing that was filled still holds.
        for (Slot& slot : slots) slot.index = -1;
        size_t needed = size_t(grid.visible) * size_t(grid.perLine);
        for (size_t i = needed; i < slots.size(); ++i)
            if (slots[i].object) slots[i].object->Destroy();
        slots.resize(needed);
    }

    const Rect all = object->LocalRect();
    const Rect window = object->Parent()->LocalRect();
    const Vec2 corner = object->Place().Inverse() * Vec2{window.min.x, window.max.y};
    const Vec2 hidden = Vec2{corner.x - all.min.x, all.max.y - corner.y} - padding;
    // Content pulled beyond its start gives a negative value, which must not become a negative
    // index.
    const int line = std::max(int(Along(hidden, grid.axis) / Along(grid.cell, grid.axis)), 0);
    const int first = line * grid.perLine, end = std::min(first + int(slots.size()), count);

    for (int i = first; i < end; ++i) {
        // The entries from first to end are no more than the slots, so no two of them share one.
        // Moving on by a line refills just the slots of the line that left.
        Slot& slot = slots[size_t(i) % slots.size()];
        if (slot.object && slot.index == i) continue;
        slot.index = i;
        if (!slot.object) slot.object = &Layouts::Copy(*item, object);
        slot.object->SetActive(true);
        Vec2 at = CornerOf(i);
        SetPlace(*slot.object, Axis::Horizontal, all.min.x + at.x, grid.item.x);
        // CornerOf counts down from the top, while the object's space runs upwards and SetPlace
        // gets the lower edge.
        SetPlace(*slot.object, Axis::Vertical, all.max.y - at.y - grid.item.y, grid.item.y);
        if (fill) fill(*slot.object, i);
    }
    // A hidden copy keeps its index, so it is shown again without a fill if its entry returns
    // before the slot is taken.
    for (Slot& slot : slots)
        if (slot.object) slot.object->SetActive(slot.index >= first && slot.index < end);
}

SceneObject* RecyclingList::Find(int index) const {
    auto found = std::ranges::find(slots, index, &Slot::index);
    return found == slots.end() || index < 0 || !found->object || !found->object->Active() ? nullptr
                                                                                           : found->object.Get();
}

std::vector<SceneObject*> RecyclingList::InSight() const {
    std::vector<SceneObject*> items;
    for (const Slot& slot : slots)
        if (slot.object && slot.object->Active()) items.push_back(slot.object);
    return items;
}

// Uses the grid of the last Follow. With 1000 high content, a 200 high window and an item's middle
// 300 below the top, from is 200 of 800 hidden, so the result is 1 - 0.25 = 0.75.
Vec2 RecyclingList::PositionOf(int index) const {
    Vec2 window = object->Parent()->RectSize(), hidden = grid.size - window;
    Vec2 from = CornerOf(index) + grid.item / 2 - window / 2;
    Vec2 share{hidden.x > 0 ? std::clamp(from.x / hidden.x, 0.f, 1.f) : 0,
               hidden.y > 0 ? std::clamp(from.y / hidden.y, 0.f, 1.f) : 0};
    return {share.x, 1 - share.y};
}

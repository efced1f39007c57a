/*
 * Places an object's children in a line or a grid, and tells how much room they want. Arrange
 * finishes the horizontal axis before the vertical one, so that heights are measured at the final
 * widths. Measure gets its answer from Wanted and Place from Slots, which lines and grids each
 * work out in their own way. Wishes are kept for one round and places until they change, which
 * saves measuring and moving again.
 */
#include "engine/ui/LayoutGroup.h"

REGISTER(LayoutGroup, padding, align)
REGISTER(LineLayout, spacing, stretch)
REGISTER(HorizontalLayout)
REGISTER(VerticalLayout)
REGISTER(GridLayout, cell, spacing, columns, rows, startCorner, startAxis, centreLast)

std::vector<SceneObject*> LayoutGroup::Items() const {
    std::vector<SceneObject*> items;
    for (SceneObject* child : object->Children()) {
        auto element = child->Active() ? child->Get<LayoutElement>() : nullptr;
        if (child->Active() && !(element && element->ignore)) items.push_back(child);
    }
    return items;
}

void LayoutGroup::Place(Axis axis) {
    Placed now{object->LocalRect(), Slots(axis)};
    Placed& last = placed[size_t(axis)];
    // The rectangle is compared too, since a child's position depends on its parent's anchors even
    // if its slot stays the same.
    if (now == last) return;
    for (const auto& [child, from, size] : now.slots) SetPlace(*child, axis, from, size);
    last = std::move(now);
}

// While a group works out its places nothing changes but by its own hand, so that all is measured once.
struct Round {
    inline static uint64_t number = 0;
    inline static int depth = 0;

    // Only the outermost round raises the number; groups measured within it find depth above 0 and
    // share its stored wishes.
    Round() { number += depth++ == 0; }
    ~Round() { --depth; }
};

Wish LayoutGroup::Measure(Axis axis) {
    const Round round;
    const Vec2 size = object->RectSize();
    Measured& last = measured[size_t(axis)];
    // The size counts as well, because a group can get a new width in the middle of a round.
    if (last.round != Round::number || last.size != size) last = {Round::number, size, Wanted(axis)};
    return last.wish;
}

void LayoutGroup::Arrange() {
    const Round round;
    auto fitter = object->Get<SizeFitter>();
    for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        // Fits first, so that the slots are worked out in the new size.
        if (fitter) fitter->Fit(axis);
        Place(axis);
    }
}

// Asking for the height also sets the children's widths, so measuring is not without effect.
Wish LineLayout::Wanted(Axis axis) {
    // Heights of texts depend on the widths that they get.
    if (axis == Axis::Vertical && Working()) Place(Axis::Horizontal);
    std::vector<Wish> wishes;
    for (SceneObject* item : Items()) wishes.push_back(MeasureObject(*item, axis));
    return Total(wishes, axis);
}

Wish LineLayout::Total(const std::vector<Wish>& wishes, Axis axis) const {
    Wish total;
    for (const Wish& wish : wishes) {
        if (axis == Direction())
            total = {total.min + wish.min, total.preferred + wish.preferred, total.flexible + wish.flexible};
        else
            total = {std::max(total.min, wish.min), std::max(total.preferred, wish.preferred),
                     std::max(total.flexible, wish.flexible)};
    }
    float around = Along(padding.Size(), axis);
    // Three items have two gaps. Without the test for none, size() - 1 would wrap round to a huge
    // number.
    if (axis == Direction() && !wishes.empty()) around += spacing * float(wishes.size() - 1);
    return {total.min + around, total.preferred + around, total.flexible};
}

std::vector<LayoutGroup::Slot> LineLayout::Slots(Axis axis) {
    const Rect room = padding.Inside(object->LocalRect());
    const float lower = Along(room.min, axis), length = Along(room.Size(), axis), share = Along(align, axis);
    const auto items = Items();
    std::vector<Wish> wishes;
    for (SceneObject* item : items) wishes.push_back(MeasureObject(*item, axis));

    std::vector<Slot> slots;
    if (axis != Direction()) {
        for (size_t i = 0; i < items.size(); ++i) {
            float size = stretch || wishes[i].flexible > 0 ? length : wishes[i].preferred;
            slots.push_back({items[i], lower + (length - size) * share, size});
        }
        return slots;
    }

    // All get what they prefer, or all less of it, or they share what is left.
    const Wish total = Total(wishes, axis);
    // The whole size, padding included, because the total has padding and gaps in it too.
    const float own = Along(object->RectSize(), axis);
    float ease = 1, left = own - total.preferred, each = 0;
    if (left < 0) {
        // With 150 to give, 100 at least and 200 preferred, ease is 0.5 and each item gets the
        // middle of its two sizes. Below the least it stays 0, and what is left turns negative.
        if (total.preferred > total.min) ease = std::clamp((own - total.min) / (total.preferred - total.min), 0.f, 1.f);
        left = own - Mix(total.min, total.preferred, ease);
    } else if (total.flexible > 0) {
        // With 60 left and shares of 1 and 2, the items gain 20 and 40. Nothing remains then for
        // align to shift.
        each = std::exchange(left, 0) / total.flexible;
    }

    // Lines begin at the left or the top.
    const bool down = axis == Axis::Vertical;
    // A column is filled downwards from its upper end: with 40 left and a share of 0.5 it begins
    // 20 below the top. Slots hold lower edges, hence the size taken off below.
    float at = down ? lower + length - left * (1 - share) : lower + left * share;
    for (size_t i = 0; i < items.size(); ++i) {
        float size = Mix(wishes[i].min, wishes[i].preferred, ease) + wishes[i].flexible * each;
        slots.push_back({items[i], down ? at - size : at, size});
        at += down ? -size - spacing : size + spacing;
    }
    return slots;
}

float GridLayout::Extent(Axis axis, int cells) const {
    // One gap fewer than cells: 3 cells of 100 with gaps of 10 take 330 - 10 = 320.
    return float(cells) * (Along(cell, axis) + Along(spacing, axis)) - (cells > 0 ? Along(spacing, axis) : 0);
}

// How many stand in a line.
int GridLayout::LineLength(int count) const {
    auto [along, across] = startAxis == Axis::Horizontal ? std::pair(columns, rows) : std::pair(rows, columns);
    if (along > 0) return along;
    // Rounds up: 10 items in 3 lines make 4 to a line. The least of 1 keeps an empty grid from
    // dividing by 0 later.
    if (across > 0) return std::max((count + across - 1) / across, 1);
    float room = Along(object->RectSize() - padding.Size(), startAxis), step = Along(cell + spacing, startAxis);
    // The last cell needs no gap, so one is added to the room: 320 + 10 over a step of 110 holds
    // 3. The small extra makes up for rounding.
    return std::max(int((room + Along(spacing, startAxis) + 0.01f) / step), 1);
}

Wish GridLayout::Wanted(Axis axis) {
    int count = int(Items().size()), length = LineLength(count);
    float size = Extent(axis, axis == startAxis ? std::min(count, length) : (count + length - 1) / length);
    size += Along(padding.Size(), axis);
    return {size, size, 0};
}

std::vector<LayoutGroup::Slot> GridLayout::Slots(Axis axis) {
    auto items = Items();
    const int count = int(items.size()), length = LineLength(count), lines = (count + length - 1) / length;
    const int cells = axis == startAxis ? std::min(count, length) : lines;
    const float size = Along(cell, axis), step = size + Along(spacing, axis);
    const Rect room = padding.Inside(object->LocalRect());
    const float lower = Along(room.min, axis) + (Along(room.Size(), axis) - Extent(axis, cells)) * Along(align, axis);
    const bool fromRight = startCorner == Corner::TopRight || startCorner == Corner::BottomRight;
    const bool fromTop = startCorner == Corner::TopLeft || startCorner == Corner::TopRight;
    const bool backwards = axis == Axis::Horizontal ? fromRight : fromTop;

    std::vector<Slot> slots;
    for (int i = 0; i < count; ++i) {
        int line = i / length;
        float index = float(axis == startAxis ? i % length : line);
        // With 7 items in lines of 3, the last line holds 1 and moves by (3 - 1) / 2 = 1 cell, to
        // the middle.
        if (centreLast && axis == startAxis && line == lines - 1) index += float(cells - (count - line * length)) / 2;
        // From the right or the top the index is mirrored: of 3 cells, 0 becomes 2.
        slots.push_back({items[size_t(i)], lower + step * (backwards ? float(cells - 1) - index : index), size});
    }
    return slots;
}

/*
 * Makes the row of slots, finds the slot or block at a place, and moves the bag's blocks to their
 * slots. The slots are children of the scroll view's content, with `blockRoot` as the last child
 * behind them, so there is one child more than slots. A press remembers a block; a click sends the
 * one under it to the board, while a drag that isn't scrolling hands it to the grid. Animate first
 * fades the row in or out, then lets the blocks glide.
 */
#include "game/board/InGameInventorySlots.h"

#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Time.h"
#include "engine/ui/Groups.h"
#include "game/board/InGameGrid.h"

REGISTER(InGameInventorySlots, bag, blockRoot, scroll)

static InGameGrid& Grid() { return *InGameGrid::Instance(); }

void InGameInventorySlots::Started() {
    bag->changed.Add(this, &InGameInventorySlots::MakeSlots);
    MakeSlots();
}

void InGameInventorySlots::MakeSlots() {
    const size_t wanted = std::max(size_t(bag->TotalSlotCount()), bag->Blocks().size());
    // The 1 is `blockRoot`. With 5 slots there and 7 wanted, two are made; none is ever removed
    // here.
    for (int count = scroll->content->ChildCount() - 1; count < int(wanted); ++count)
        Layouts::Create("InGameInventorySlot", scroll->content);
    // New slots were added behind it. Last again, it leaves child indices equal to slot indices.
    blockRoot->SetLastSibling();
}

// Counts the other blocks whose slot centre lies left of the place: with centres at 50, 150 and
// 250, a place at 180 gives 2. The carried block is skipped, so the result fits the row without
// it.
std::optional<int> InGameInventorySlots::IndexAt(Vec2 position) const {
    if (!object->LocalRect().Contains(object->WorldPlace().Inverse() * position)) return {};
    int index = 0;
    for (Block* block : bag->Blocks())
        if (block != Grid().DragBlock() && Slot(size_t(index)).WorldCentre().x < position.x) ++index;
    return index;
}

Block* InGameInventorySlots::BlockAt(Vec2 screen) const {
    const auto blocks = bag->Blocks();
    // Tests the slots, since the blocks themselves may still be gliding.
    for (size_t i = 0; i < blocks.size(); ++i)
        if (Slot(i).LocalRect().Contains(Camera::Inside(Slot(i), screen))) return blocks[i];
    return nullptr;
}

void InGameInventorySlots::PointerClick(Pointer& pointer) {
    if (Block* block = BlockAt(pointer.pressedAt)) bag->SendToBoard(*block);
}

// Where there is more than can be seen, a finger that goes sideways moves the slots until it leaves them.
void InGameInventorySlots::Drag(Pointer& pointer) {
    const Vec2 way = pointer.at - pointer.pressedAt;
    // In a row that is too long, a way of (30, 10) scrolls and (10, 30) lifts the block.
    const bool scrolls = scroll->content->RectSize().x > object->RectSize().x && way.y < std::abs(way.x) &&
                         Camera::Inside(*object, pointer.at).y < object->LocalRect().max.y;
    if (!pressed || pointer.finger != Input::Leader() || Grid().GridPressBan() || scrolls) return;
    scroll->Stop();
    // Emptied at once, so that further calls for the same press do nothing.
    Ref<Block> block = std::exchange(pressed, {});
    if (!bag->Has(*block)) return;
    const Matrix toWorld = Camera::MainView().Inverse();
    // Adds the way the finger has gone so far, so that the block doesn't lag behind it.
    block->object->SetWorldPosition(block->object->WorldPosition() + toWorld * pointer.at -
                                    toWorld * pointer.pressedAt);
    Grid().BeginDrag(*block);
}

bool InGameInventorySlots::IsWanted() const {
    Block* carried = Grid().DragBlock();
    if (!carried) return !Grid().SelectBlock();
    const Vec2 place = object->WorldPlace().Inverse() * carried->object->WorldPosition();
    return bag->Has(*carried) || place.y < object->LocalRect().max.y + 70;
}

void InGameInventorySlots::Slide() {
    constexpr double patience = 0.05; // while two blocks become one, none is selected for a moment
    // Moves along while all is as it should be, so the row only flips after being wrong for 0.05
    // seconds on end.
    if (IsWanted() == isShown) settledAt = Time::now;
    if (Time::now - settledAt >= patience) {
        isShown = !isShown;
        // The last slot is at ChildCount() - 2 because of `blockRoot`. With 5 slots and 5 blocks,
        // `next` stays at 4 instead of pointing past the row.
        const size_t last = size_t(scroll->content->ChildCount()) - 2, next = std::min(bag->Blocks().size(), last);
        if (isShown && Grid().DragBlock()) scroll->SetPosition(scroll->PositionOf(Slot(next)));
    }
    const float step = Time::delta / 0.15f;
    visible = std::clamp(float(isShown), visible - step, visible + step);
    auto& group = *object->Get<CanvasGroup>();
    group.alpha = visible;
    group.touchable = isShown;
    scroll->content->position.y = -60 * (1 - visible) * (1 - visible);
}

// Blocks glide to their slots, and make room for one that is carried over them.
void InGameInventorySlots::Animate() {
    Slide();
    Block* carried = Grid().DragBlock();
    std::optional<int> gap;
    // A full bag makes no room for a block from the board, as it has no slot to spare.
    if (carried && (bag->Has(*carried) || bag->CanAdd())) gap = IndexAt(carried->object->WorldPosition());
    int slot = 0;
    for (Block* block : bag->Blocks()) {
        if (block == carried) continue;
        // Skips the gap: with gap 1 the blocks go to slots 0, 2 and 3. An empty `gap` equals no
        // slot.
        slot += slot == gap;
        const Vec2 to = blockRoot->WorldPlace().Inverse() * Slot(size_t(slot++)).WorldCentre();
        // The exponential makes the glide independent of the frame rate; at 60 frames a second it
        // covers about 26% of the rest each time.
        block->object->position += (to - block->object->position) * (1 - std::exp(-18 * Time::delta));
    }
}

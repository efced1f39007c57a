#include "game/blocks/components/DragBlockComponent.h"

#include "engine/input/Input.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "game/blocks/components/FocusBlockComponent.h"
#include "game/blocks/components/MoveBlockComponent.h"
#include "game/core/Features.h"
#include "game/platform/SoundManager.h"

REGISTER(DragBlockComponent)

static Vec2 Finger() { return Camera::MainView().Inverse() * Input::Pointer(); }

// By the system, as when the phone rings. What the finger held isn't dropped then.
static bool IsTakenAway() {
    return std::ranges::any_of(Input::New().touches,
                               [](auto& touch) { return touch.phase == Input::Touch::Phase::Cancel; });
}

void DragBlockComponent::OnDragStart() {
    if (dragging || !block->moveState.IsAvailable()) return;
    object->Get<MoveBlockComponent>()->Stop();
    dragging = true;
    // Touched on its cell while it was still on its way there.
    if (auto cell = block->GetGridPoint(); cell && block->Grid()->WorldToGridPoint(Finger()) == *cell)
        block->SetGridPosition(false);
    offset = object->WorldPosition() - Finger();
    block->OnFocusIn(true);
    SetEnabled(true);
}

void DragBlockComponent::Update() {
    object->SetWorldPosition(Finger() + offset);
    if (!BoardScene::grid) return;
    GridPoint cell = DropCell();
    if (hoverCell == cell) return;
    hoverCell = cell;
    Block* other = BoardScene::grid->GetGridMap().TryGetBlock(cell);
    bool fits = other && other != block &&
                (block->OnInteractionCheck(*other, *block) || other->OnInteractionCheck(*other, *block));
    if (fits) Features::lightImpact();
    SetPartner(fits ? other : nullptr);
}

void DragBlockComponent::OnDragEnd() {
    if (!std::exchange(dragging, false)) return;
    object->SetWorldPosition(Finger() + offset); // it may have moved since the last frame
    SetEnabled(false);
    SetPartner(nullptr);
    hoverCell.reset();
    Drop();
    block->OnFocusOut(true);
}

// Whatever may have happened to it meanwhile: as long as it has a cell, it ends up there.
void DragBlockComponent::Drop() {
    auto inventory = BoardScene::inventory.Get();
    // One from the bag needs a cell first.
    if (inventory && !block->Grid()) inventory->PutOnBoard(*block, DropCell());
    auto home = block->GetGridPoint();
    if (!home) return;
    auto& grid = *block->Grid();
    auto& map = grid.GetGridMap();
    if (block->moveState.IsAvailable() && !IsTakenAway()) {
        GridPoint cell = DropCell();
        if (cell == *home || map.IsOutside(cell) || !grid.IsInsideGridPoint(cell)) {
            if (inventory && inventory->AddAt(object->WorldPosition(), *block)) return block->OnDeselect();
        } else if (Block* other = map.TryGetBlock(cell)) {
            if (DropOn(*other)) return;
        } else if (map.Move(*block, cell)) {
            SoundManager::PlayEffect(SoundId::EFFECT_block_drop);
        }
    }
    block->SetGridPosition(true);
}

// True if one of them has taken care of the dragged one.
bool DragBlockComponent::DropOn(Block& other) {
    bool merged = other.OnMerge(*block, true);
    merged |= block->OnMerge(other, false);
    if (merged)
        Features::lightImpact();
    else if (other.moveState.IsAvailable() && block->Grid()->GetGridMap().Swap(*block, other)) {
        other.SetGridPosition(true);
        SoundManager::PlayEffect(SoundId::EFFECT_block_drop);
    }
    return merged;
}

GridPoint DragBlockComponent::DropCell() const {
    return BoardScene::grid->GetMergeableBlockGridPoint(*block, object->WorldPosition(), {0.46f, 0.46f});
}

void DragBlockComponent::SetPartner(Block* other) {
    if (partner == other) return;
    if (partner) partner->object->Get<FocusBlockComponent>()->LeanTo(nullptr);
    if (highlight) highlight->Destroy();
    partner = other;
    if (!partner) return;
    partner->object->Get<FocusBlockComponent>()->LeanTo(block);
    highlight = &Layouts::Create("blocks/fx_MergeOverlap", partner->object);
    highlight->SetSiblingIndex(0); // behind the block
}

/*
 * Compares the selected block's cell with the remembered one in each late update, and only on a
 * difference shows, hides or moves the mark.
 */
#include "game/board/InGameInspectorMark.h"

#include "engine/animation/Tween.h"
#include "game/ui/SmoothActiver.h"

REGISTER(InGameInspectorMark, grid)

void InGameInspectorMark::Started() { object->Get<SmoothActiver>()->SetForcedActive(false); }

void InGameInspectorMark::LateUpdate() {
    Block* block = grid->SelectBlock();
    auto now = block && block != grid->DragBlock() ? block->GetGridPoint() : std::nullopt;
    // Without this the pop from 0.8 to 1 would start anew in every update.
    if (now == cell) return;
    cell = now;
    object->Get<SmoothActiver>()->SetSmoothActive(cell.has_value());
    if (!cell) return;
    object->SetWorldPosition(grid->GridPointToWorldPosition(*cell));
    object->scale = {0.8f, 0.8f};
    Tween::Scale(*object, 1, 0.2f).With(Ease::OutBack);
}

/*
 * Opens a popup in which the player chooses from a block's rewards. The inspector button takes the
 * same path as a double tap.
 */
#include "game/blocks/components/SelectBoxBlockComponent.h"

#include "game/blocks/UIPopupSelectBoxBlock.h"
#include "game/core/TextHelper.h"
#include "game/ui/UIManager.h"

REGISTER(SelectBoxBlockComponent)

void SelectBoxBlockComponent::OnSelect() {
    if (BoardScene::inspector && block->selectBoxState.IsAvailable())
        AddButton(60, "Open Button", ButtonColor::Green, TextHelper::GetText("box_open_start"),
                  [this] { OnDoubleTab(); });
}

void SelectBoxBlockComponent::OnDoubleTab() {
    // Checked here too, because a double tap doesn't pass through the button and the state may
    // change before that is pressed.
    if (!block->selectBoxState.IsAvailable()) return;
    const auto& info = *block->GetBlockInfo().GetComponentInfo<SelectBoxBlockInfo>();
    UIManager::Instance()->OpenPopup<UIPopupSelectBoxBlock>(
        [&](auto& popup) { popup.SetPopup(*block, info.selectCount, info.rewardBlockIDsJson); });
}

/*
 * Lets an item act on the block it is dropped on. Dim and OnDragEnd mark the unsuitable blocks
 * during the drag. On a drop OnMerge tries to stack first and otherwise starts AskAndUse, which
 * waits for the popup and applies the item if it was confirmed. What suits, what is shown and what
 * happens is up to the derived classes.
 */
#include "game/blocks/components/TargetingItemBlockComponent.h"

#include "game/blocks/BlockGuides.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/ui/UIManager.h"

REGISTER(TargetingItemBlockComponent)

// One that was sold is about to go.
bool TargetingItemBlockComponent::CanUseOn(const Block& target) const {
    return CanUse() && target.GetGridPoint() && target.saveState.IsAvailable() && IsValidTarget(target);
}

bool TargetingItemBlockComponent::OnInteractionCheck(Block& below, Block& dragged) {
    return ItemBlockComponent::OnInteractionCheck(below, dragged) || (&dragged == block && CanUseOn(below));
}

bool TargetingItemBlockComponent::OnMerge(Block& other, bool isOwner) {
    if (ItemBlockComponent::OnMerge(other, isOwner)) return true;
    if (isOwner || !CanUseOn(other)) return false;
    // The drop counts as accepted now, though the answer comes later and may be no.
    StartRoutine(AskAndUse(&other));
    return true;
}

// Meanwhile it lies where it was dropped, and either of them may go.
Routine TargetingItemBlockComponent::AskAndUse(Ref<Block> target) {
    // A yes from an earlier popup must not count for this one.
    isConfirmed = false;
    block->OnFocusIn(false);
    co_await WaitForPopupClose(OpenGuidePopup(*target));
    bool isUsed = false;
    // The target may be destroyed, sold or moved while the popup is open, so both the reference
    // and the conditions are checked anew.
    if (isConfirmed && target && CanUseOn(*target))
        SaveDataManager::Instance().SaveTogether([&] { isUsed = Use(*target); });
    // Not confirmed or without effect: the item goes back to its cell.
    if (!isUsed) block->SetGridPosition(true);
    block->OnFocusOut(false);
}

UIPopupBase* TargetingItemBlockComponent::OpenGuide(const Block& target, const std::string& afterBlockID,
                                                    const std::string& infoKey, const std::string& layout) {
    return UIManager::Instance()->OpenPopup<UIPopupTargetingGuide>(layout, [&](UIPopupTargetingGuide& popup) {
        popup.SetPopup(TextHelper::GetText("block_name_" + block->ID()), TextHelper::GetText(infoKey), target.ID(),
                       block->ID(), afterBlockID, ConfirmIn(popup));
    });
}

Callback<> TargetingItemBlockComponent::ConfirmIn(UIPopupBase& popup) {
    return {this, [this, &popup] {
                // Set before closing, since AskAndUse reads it as soon as the popup has closed.
                isConfirmed = true;
                popup.Close();
            }};
}

static void SetAlpha(Block& block, float alpha) {
    block.GetSprite().object->Get<SmoothActiver>()->SetActiveAlpha(alpha);
    block.UIRoot().SetActiveAlpha(alpha);
}

// A mere tap doesn't make the board flicker.
Routine TargetingItemBlockComponent::Dim() {
    co_await Seconds(0.15);
    if (!CanUse()) co_return;
    for (auto& [cell, other] : block->Grid()->GetGridMap().Blocks()) {
        // Blocks of the same kind stay bright, as the item may stack on them.
        if (other->ID() == block->ID() || CanUseOn(*other)) continue;
        dimmedBlocks.push_back(other);
        SetAlpha(*other, 0.4f);
    }
}

void TargetingItemBlockComponent::OnDragEnd() {
    // Stopped first, so that nothing is dimmed after the list has been emptied.
    dimming.Stop();
    // A dimmed block may have gone during the drag.
    for (auto& other : std::exchange(dimmedBlocks, {}))
        if (other) SetAlpha(*other, 1);
}

/*
 * Keeps the number of items in a block and lets blocks of one kind stack. A drop is first checked
 * by OnInteractionCheck and then carried out by OnMerge, both by way of RoomIn. Changes of the
 * number go through SetNestedCount, which keeps the shown text in step, and Take removes the block
 * when nothing is left.
 */
#include "game/blocks/components/ItemBlockComponent.h"

#include "game/core/AppEventName.h"

REGISTER(ItemBlockComponent)
REGISTER(UniversalMaterialBlockComponent)

void ItemBlockComponent::Initialize() {
    Raise(block->useItemState);
    // This asks whether a number was set, not whether it is 0, so a loaded one is kept.
    if (!nestedCount) SetNestedCount(InitialCount());
}

void ItemBlockComponent::SetNestedCount(int count) {
    // An unset number equals no count, so the first call gets through even with the initial count.
    if (nestedCount == count) return;
    nestedCount = count;
    if (Info().maxNestedCount == 1) return;
    auto& look = *block->GetSprite().GetBlockRenderInfo();
    // The old text goes first, so that the new one replaces it.
    look.RemoveText("NestedValue", BlockRenderLayer::Front1);
    if (count > 0) look.AddText({"NestedValue", GetCountText(count), "BlockText_Nested"}, BlockRenderLayer::Front1);
}

// How many of these the other one takes in. One that was sold takes them with it when it goes.
int ItemBlockComponent::RoomIn(const Block& other) const {
    if (!block->GetGridPoint() || other.ID() != block->ID() || other.decoState.IsAvailable() ||
        !other.saveState.IsAvailable())
        return 0;
    // With a maximum of 10, 8 there and 5 here, 2 move and 3 stay. A loaded stack may exceed the
    // maximum, which makes this negative, so callers must test for more than 0.
    return std::min(Info().maxNestedCount - other.object->Get<ItemBlockComponent>()->NestedCount(), NestedCount());
}

bool ItemBlockComponent::OnInteractionCheck(Block& below, Block& dragged) {
    return &dragged == block && RoomIn(below) > 0;
}

bool ItemBlockComponent::OnMerge(Block& other, bool isOwner) {
    const int moved = isOwner ? 0 : RoomIn(other);
    if (moved <= 0) return false;
    auto& target = *other.object->Get<ItemBlockComponent>();
    target.SetNestedCount(target.NestedCount() + moved);
    other.Bounce();
    // This comes last, as it may destroy the block.
    Take(moved);
    return true;
}

bool ItemBlockComponent::CanUse() const {
    return block->GetGridPoint() && block->useItemState.IsAvailable() && !block->decoState.IsAvailable();
}

void ItemBlockComponent::Take(int count) {
    SetNestedCount(NestedCount() - count);
    if (NestedCount() > 0) {
        block->SetGridPosition(true);
        RefreshInspector();
    } else {
        block->DisconnectGrid(); // at once: nobody shall save an empty block
        object->Destroy();
    }
}

void ItemBlockComponent::SendUseEvent(const AppEventLog::Parameters& details) const {
    AppEventLog::SendEventAction(AppEventName::USE_BLOCK, block->ID(), details);
}

std::optional<ComponentSaveData> ItemBlockComponent::OnSave() {
    return ComponentSaveData{{{"ItemBlockComponent", std::to_string(NestedCount())}}};
}

void ItemBlockComponent::OnLoad(const ComponentSaveData& data) {
    // What he has he keeps, also if the table lets fewer lie in one block now.
    const int most = std::max(Info().maxNestedCount, 9999);
    // A missing number becomes the initial one, and 0 or less becomes 1, so no empty block is
    // loaded.
    SetNestedCount(std::clamp(data.Read<int>("ItemBlockComponent").value_or(InitialCount()), 1, most));
}

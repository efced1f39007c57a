#include "game/blocks/components/ItemBlockComponent.h"

void ItemBlockComponent::Initialize() {
    Raise(block->useItemState);
    if (!nestedCount) SetNestedCount(InitialCount());
}

void ItemBlockComponent::SetNestedCount(int count) {
    if (nestedCount == count) return;
    nestedCount = count;
    if (Info().maxNestedCount == 1) return;
    auto& look = *block->GetSprite().GetBlockRenderInfo();
    look.RemoveText("NestedValue", BlockRenderLayer::Front1);
    if (count > 0) look.AddText({"NestedValue", GetCountText(count), "BlockText_Nested"}, BlockRenderLayer::Front1);
}

bool ItemBlockComponent::OnMerge(Block& other, bool isOwner) {
    if (isOwner || !block->GetGridPoint() || other.ID() != block->ID() || other.decoState.IsAvailable()) return false;
    auto& target = *other.object->Get<ItemBlockComponent>();
    const int moved = std::min(Info().maxNestedCount - target.NestedCount(), NestedCount());
    if (moved <= 0) return false;
    target.SetNestedCount(target.NestedCount() + moved);
    SetNestedCount(NestedCount() - moved);
    if (NestedCount() < 1)
        object->Destroy();
    else
        block->SetGridPosition(true);
    other.Bounce();
    RefreshInspector();
    return true;
}

std::optional<ComponentSaveData> ItemBlockComponent::OnSave() {
    return ComponentSaveData{{{"ItemBlockComponent", std::to_string(NestedCount())}}};
}

void ItemBlockComponent::OnLoad(const ComponentSaveData& data) {
    auto saved = data.Data.find("ItemBlockComponent");
    SetNestedCount(saved == data.Data.end() ? 1 : TryFromText<int>(saved->second).value_or(1));
}

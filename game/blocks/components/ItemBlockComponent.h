#pragma once

#include "game/blocks/BlockComponentBase.h"
#include "game/core/AppEventLog.h"

// Base of the tools and supplies among the blocks. Several of a kind lie in one block: dropped on each other they
// stack.
class ItemBlockComponent : public BlockComponentBase, public IOnMerge, public IOnInteraction, public IOnSaveAndLoad {
    COMPONENT(ItemBlockComponent, BlockComponentBase)

public:
    int NestedCount() const { return nestedCount.value_or(InitialCount()); }
    // It stays at 0 too: whoever takes the last one removes the block.
    void SetNestedCount(int count);
    // It stands on a board, and nothing covers or locks it.
    bool CanUse() const;

    bool OnMerge(Block& other, bool isOwner) override;
    bool OnInteractionCheck(Block& below, Block& dragged) override;
    std::optional<ComponentSaveData> OnSave() override;
    void OnLoad(const ComponentSaveData& data) override;

protected:
    void Initialize() override;
    const ItemBlockInfo& Info() const { return *block->GetBlockInfo().FindComponentInfo<ItemBlockInfo>(); }

    virtual int InitialCount() const { return 1; }
    virtual std::string GetCountText(int count) const { return std::to_string(count); }

    // So many are used up. The others go back to their cell.
    void Take(int count);
    void SendUseEvent(const AppEventLog::Parameters& details) const;

private:
    int RoomIn(const Block& other) const;

    std::optional<int> nestedCount;
};

// Stands in for whatever a recipe in the town lacks.
class UniversalMaterialBlockComponent : public ItemBlockComponent {
    COMPONENT(UniversalMaterialBlockComponent, ItemBlockComponent)
};

#pragma once

#include "game/blocks/BlockComponentBase.h"
#include "game/core/ShuffleBag.h"

// A producer makes other blocks, so many until it is used up. Those derived from this one say what happens then; a
// second component, which it adds by itself, says when it makes one.
class CreateBlockComponent : public BlockComponentBase, public IOnSaveAndLoad {
    COMPONENT(CreateBlockComponent, BlockComponentBase)

public:
    bool CanCreateBlock() const { return block->createBlockState.IsAvailable() && !IsUsedUp(); }
    // Makes one on an empty cell, if the player has enough energy. It costs nothing while that is infinite.
    void CreateBlock(GridPoint cell, int energy = 0);
    Event<bool> createStatusChange; // whether it can
    // Of the presents in a block that goes with the last one; 1 for all others.
    static float ShareLeftIn(const Block& block);

    std::optional<ComponentSaveData> OnSave() override;
    void OnLoad(const ComponentSaveData& data) override;

protected:
    void Initialize() override;

    const CreateBlockInfo& Info() const { return *block->GetBlockInfo().FindComponentInfo<CreateBlockInfo>(); }
    int UseCount() const { return useCount; }
    void SetUseCount(int count);
    bool IsUsedUp() const { return useCount >= Info().createCount; }

    virtual void OnUseCountChange() {}
    virtual void OnUsedUp() = 0;

private:
    void ReportStatus();

    int useCount = 0;
    std::optional<bool> reported;
    ShuffleBag order; // of its products
};

// Becomes another block when it is used up.
class CreateBlockChangeComponent : public CreateBlockComponent {
    COMPONENT(CreateBlockChangeComponent, CreateBlockComponent)

    void OnUsedUp() override;
};

// Is gone then.
class CreateBlockDestroyComponent : public CreateBlockComponent {
    COMPONENT(CreateBlockDestroyComponent, CreateBlockComponent)

public:
    // Made of two such blocks, it holds as much as was left in them.
    void FillFrom(const Block& first, const Block& second);

private:
    void OnUseCountChange() override { RefreshInspector(); } // it sells for less
    void OnUsedUp() override;
};

#pragma once

#include "game/blocks/BlockComponentBase.h"
#include "game/economy/Pay.h"

// Becomes another block once the player has worked on it often enough. Each time costs energy.
class ChangeByEnergyBlockComponent : public BlockComponentBase,
                                     public IOnSaveAndLoad,
                                     public IOnDoubleTap,
                                     public IOnSelect {
    COMPONENT(ChangeByEnergyBlockComponent, BlockComponentBase)

public:
    std::optional<ComponentSaveData> OnSave() override;
    void OnLoad(const ComponentSaveData& data) override;
    void OnSelect() override;
    void OnDoubleTab() override;

private:
    void Initialize() override;
    bool Feed();
    void ShowLeft();
    const ChangeByEnergyBlockInfo& Info() const {
        return *block->GetBlockInfo().GetComponentInfo<ChangeByEnergyBlockInfo>();
    }

    int usedCount = 0;
    Ref<BlockUIText> label; // how often it still takes
};

// A broken block that becomes a whole one for jewels, or by a tool.
class RepairableBlockComponent : public BlockComponentBase, public IOnSelect {
    COMPONENT(RepairableBlockComponent, BlockComponentBase)

public:
    void OnSelect() override;
    void AskRepair();
    bool Repair(); // for nothing; false if it can't be done now

private:
    void Initialize() override;
    Price RepairPrice() const { return {UserGoodsKind::Jewel, Info().repairCost}; }
    const RepairableBlockInfo& Info() const { return *block->GetBlockInfo().GetComponentInfo<RepairableBlockInfo>(); }
};

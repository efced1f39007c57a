#pragma once

#include "game/blocks/Block.h"
#include "game/core/Saved.h"

class InventorySlotShop;

// The bag below the board. Blocks wait in it until there is room for them, with their clocks stopped. What hangs below
// `blockRoot` is in the bag and nothing else, so no block can be here and on the board.
class InGameInventory : public Component, public IInGameInventory, public ISaveLoad {
    COMPONENT(InGameInventory, Component)

public:
    static InGameInventory* Instance() { return dynamic_cast<InGameInventory*>(BoardScene::inventory.Get()); }

    static constexpr int baseSlotCount = 5;
    int TotalSlotCount() const;
    bool CanAdd() const { return int(Blocks().size()) < TotalSlotCount(); }
    std::vector<Block*> Blocks() const { return blockRoot->AllBelow<Block>(true); }
    bool Has(const Block& block) const { return block.object->Parent() == blockRoot; }
    InventorySlotShop& SlotShop() const;
    Event<> changed; // its blocks or slots

    Ref<SceneObject> button; // blocks that are dropped on it go to the end
    // What the player would miss least on the board: something ordinary in view that makes nothing and that no wish
    // asks for, as near to the bag as can be.
    Block* Suggest() const;

    bool Add(Block& block, int index);
    // To the empty cell nearest to the middle of the board; false if there is none.
    bool SendToBoard(Block& block);

    bool AddAt(Vec2 position, Block& block) override;
    void PutOnBoard(Block& block, GridPoint cell) override;

    static std::string SaveKeyOf(const std::string& gameName) { return gameName + "_InventorySaveData"; }
    void Save() override;
    void Load() override;

private:
    void Created() override { BoardScene::inventory = this; }
    void Started() override;
    void Park(Block& block, int index);
    void TakeOut(Block& block, GridPoint cell);

    Ref<SceneObject> blockRoot;
    std::vector<BlockSaveData> unplaced; // saved blocks that this version of the game doesn't know
};

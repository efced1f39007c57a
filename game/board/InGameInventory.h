#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/UiEvents.h"
#include "game/blocks/Block.h"
#include "game/core/Modules.h"

class InGameGrid;
class InventorySlotShop;

// The bag beside the board. Blocks wait in it until there is room for them, out of sight and with their clocks stopped.
// What hangs below `blockRoot` is in the bag and nothing else, so no block can be here and on the board.
class InGameInventory : public Component, public IInGameInventory, public ISaveLoad, public IDrag, public IBeginDrag {
    COMPONENT(InGameInventory, Component, blockRoot, count, countText, OpenPopupInventory)

public:
    static constexpr int baseSlotCount = 5;
    int TotalSlotCount() const;
    bool CanAdd() const { return int(Blocks().size()) < TotalSlotCount(); }
    std::vector<Block*> Blocks() const { return blockRoot->AllBelow<Block>(true); }
    InventorySlotShop& SlotShop() const;
    Event<> changed; // its blocks or slots

    bool AddAt(Vec2 position, Block& block) override;
    bool Add(Block& block);
    // To the empty cell nearest to the middle of the board; false if there is none.
    bool SendToBoard(Block& block);

    // Pulls out the block that came last. From then on it is one of the board's, which has a cell to go home to.
    void BeginDrag(Pointer& pointer) override;
    void Drag(Pointer&) override {}

    void Save() override;
    void Load() override;

private:
    void Created() override;
    void Started() override;
    void OpenPopupInventory();
    void Park(Block& block);
    void Refresh();
    void Report(const std::string& event, const Block& block) const;
    bool IsReady() const;
    std::string SaveKey() const;

    Ref<SceneObject> blockRoot, count;
    Ref<Label> countText;
    bool isLoaded = false;
    std::vector<BlockSaveData> unplaced; // saved blocks that this version of the game doesn't know
};

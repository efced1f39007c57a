#pragma once

#include "game/blocks/BlockActionRegistry.h"
#include "game/blocks/BlockInfo.h"
#include "game/blocks/BlockRenderer.h"
#include "game/blocks/BlockSaveData.h"
#include "game/blocks/BlockState.h"
#include "game/blocks/BlockUIRoot.h"
#include "game/blocks/BoardScene.h"
#include "game/blocks/GridMap.h"

// One block, on a board or in a bag. By itself it only knows what it is and where: what it does lies in its components,
// to which it passes on what happens to it.
class Block : public Component {
    COMPONENT(Block, Component)

public:
    // Decides what it is, once, and gives it its components.
    bool SetBlockInfo(const BlockInfo& info);
    const BlockInfo& GetBlockInfo() const { return *info; }
    const std::string& ID() const { return info->blockID; }
    // Stays the same as long as the block lives, also across saves.
    std::string UniqueID() const;

    BlockActionRegistry& SubscriptionManager() { return registry; }
    BlockRenderer& GetSprite() const { return *sprite; }
    BlockUIRoot& UIRoot() const { return *uiRoot; }

    // What it can do now.
    BlockState moveState{*this}, mergeState{*this}, saleState{*this}, goodsBlockGetState{*this},
        createBlockState{*this};
    BlockState questAndMaterialState{*this, true}, useInventoryState{*this, true}, saveState{*this, true};
    BlockState boxState{*this}, decoState{*this}, repairState{*this}, useItemState{*this}, waitState{*this},
        selectBoxState{*this}, conditionLockState{*this}, changeByEnergyState{*this};
    // Who takes blocks from the board takes those with the highest one first.
    int questAndMaterialPriority = 0;

    // Its board and cell, if it stands on one.
    IInGameGrid* Grid() const { return grid; }
    std::optional<GridPoint> GetGridPoint() const;
    // Without a cell it takes the one where it is. False if there is no place.
    bool ConnectGrid(IInGameGrid& grid, std::optional<GridPoint> cell, bool animate, BlockAddCause cause);
    void DisconnectGrid();
    // Puts it on its cell.
    void SetGridPosition(bool animate);
    // Jumps up and comes down again: something has become of it.
    void Bounce();
    // Leaves its board, and shrinks until it is gone. If somebody takes it, it hops there.
    void Vanish(std::optional<Vec2> taker = {});
    // Selects it at the end of the frame, when all that happens to it now is done.
    void InspectorSetBlock();

    // What happens to it; see BlockActions.h.
    void OnDragStart();
    void OnDragEnd();
    void OnFocusIn(bool smooth);
    void OnFocusOut(bool smooth);
    void OnMove(Vec2 position, float seconds);
    bool OnMerge(Block& other, bool isOwner);
    void OnMergeSuccess(Block& made);
    void OnSelect();
    void OnDeselect();
    void OnFirstTab();
    void OnDoubleTap();
    void OnPause();
    void OnResume();
    void OnChangeGridPoint(GridPoint before, GridPoint after);
    bool OnInteractionCheck(Block& below, Block& dragged);
    // Nothing comes of blocks that may not be saved now.
    std::optional<BlockSaveData> OnSave();
    void OnLoad(const ComponentSaveData& data);

    Event<> onDestroyEvent;

    // It is being destroyed with all its components.
    bool IsGone() const { return isGone; }

private:
    void Destroyed() override;
    Routine Select();

    const BlockInfo* info = nullptr;
    BlockActionRegistry registry;
    Ref<BlockRenderer> sprite;
    Ref<BlockUIRoot> uiRoot;
    Ref<IInGameGrid> grid;
    bool isGone = false;
};

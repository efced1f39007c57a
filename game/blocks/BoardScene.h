#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Math.h"
#include "engine/scene/SceneObject.h"
#include "game/blocks/GridPoint.h"

#include <functional>
#include <memory>
#include <string>

class Block;
class BlockRenderInfo;
class GridMap;
struct CountdownTimer;

// What blocks ask of the scene in which they are played. The scene's board, inspector and bag put themselves in place
// when they come to life:
//
//   void InGameGrid::Created() { BoardScene::grid = this; }

// The board.
class IInGameGrid {
public:
    virtual ~IInGameGrid() = default;

    virtual GridMap& GetGridMap() = 0;
    virtual SceneObject& BlockRoot() = 0; // where its blocks hang

    // The middle of a cell in the world, and the cell at a place, which may lie outside the board.
    virtual Vec2 GridPointToWorldPosition(GridPoint cell) const = 0;
    virtual GridPoint WorldToGridPoint(Vec2 position) const = 0;
    // Whether its row is in view.
    virtual bool IsInsideGridPoint(GridPoint cell) const = 0;
    // Where a dragged block would land: on one near the place with which it can merge, or on the cell there.
    virtual GridPoint GetMergeableBlockGridPoint(Block& dragged, Vec2 position, Vec2 box) = 0;

    virtual Block* SelectBlock() const = 0;
    virtual void SetSelectBlock(Block* block) = 0; // tells neither the former nor the new one
};

// The panel that describes the selected block. The block's components fill it: who comes with a lower priority than
// what stands there already is passed over.
class IInGameInspector {
public:
    virtual ~IInGameInspector() = default;

    // Deselects the block that it showed before.
    virtual void ConnectBlock(Block& block) = 0;
    virtual void DisconnectBlock() = 0;
    virtual bool IsConnectBlock(const Block& block) const = 0;
    // Asks the block anew, by deselecting and selecting it.
    virtual void Refresh() = 0;

    // A click without an action opens what is known about the block.
    virtual void SetIcon(int priority, std::shared_ptr<BlockRenderInfo> info, bool clickable,
                         std::function<void()> click = {}) = 0;
    virtual void SetTitle(int priority, const std::string& text) = 0;
    virtual void SetText(int priority, const std::string& text) = 0;
    // The text beside the time that is left.
    virtual void SetExpiryTime(int priority, const CountdownTimer& timer, const std::string& text) = 0;
    // The two highest ones are shown, the others destroyed.
    virtual void AddButton(int priority, SceneObject& button) = 0;
    virtual void ClearButtons() = 0;
    // Holds what else belongs to the block as long as it is shown.
    virtual SceneObject& VolatilityRoot() = 0;
};

// The bag.
class IInGameInventory {
public:
    virtual ~IInGameInventory() = default;
    // Parks a block that was dropped there; false if that is no free slot, or the block may not lie in a bag.
    virtual bool AddAt(Vec2 position, Block& block) = 0;
    // The player has pulled a block out of the bag and let go of it over this cell. If there is room for it, it gets a
    // cell nearby, from where it can do what dropped blocks do.
    virtual void PutOnBoard(Block& block, GridPoint cell) = 0;
};

struct BoardScene {
    inline static Ref<IInGameGrid> grid;
    inline static Ref<IInGameInspector> inspector;
    inline static Ref<IInGameInventory> inventory;
};

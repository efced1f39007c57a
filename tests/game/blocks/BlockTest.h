#pragma once

#include "engine/input/Input.h"
#include "engine/scene/Camera.h"
#include "game/blocks/BlockFactory.h"
#include "game/blocks/BlockInfoManager.h"
#include "tests/game/core/GameTest.h"

// A board without a scene around it: seven columns, ten rows, of which the last one is out of view.
class BareBoard : public Component, public IInGameGrid {
    COMPONENT(BareBoard, Component)

public:
    GridMap& GetGridMap() override { return map; }
    SceneObject& BlockRoot() override { return *object; }
    Vec2 GridPointToWorldPosition(GridPoint cell) const override { return {float(cell.x), float(-cell.y)}; }
    GridPoint WorldToGridPoint(Vec2 at) const override { return {int(std::lround(at.x)), int(std::lround(-at.y))}; }
    bool IsInsideGridPoint(GridPoint cell) const override { return cell.y < 9; }
    GridPoint GetMergeableBlockGridPoint(Block&, Vec2 position, Vec2) override { return WorldToGridPoint(position); }
    Block* SelectBlock() const override { return selected; }
    void SetSelectBlock(Block* block) override { selected = block; }

    GridMap map{7, 10};
    Ref<Block> selected;
};

// Blocks of the shipped tables on a bare board.
class BlockTest : public GameTest {
protected:
    BlockTest() {
        BlockInfoManager::Instance().LoadTables({"BlockInfoExcel.Main"});
        board = &world->root.AddChild("Board").Add<BareBoard>();
        BoardScene::grid = board;
    }

    Block& Put(const std::string& blockID, GridPoint cell, const std::vector<DecoType>& decos = {}) {
        Block* block = BlockFactory::CreateBlock(blockID, cell, BlockAddCause::None, decos);
        EXPECT_TRUE(block) << blockID;
        Frames(0.1);
        return *block;
    }
    std::string At(GridPoint cell) {
        Block* block = board->map.TryGetBlock(cell);
        return block ? block->ID() : "";
    }
    static void Point(Vec2 world) {
        Input::Add(Input::Touch{Input::Touch::Phase::Move, 0, Camera::MainView() * world});
        Input::Next();
    }
    // As a finger does: from the block's middle to another place.
    void Drag(Block& block, Vec2 to) {
        Point(block.object->WorldPosition());
        block.OnDragStart();
        Frames(0.1);
        Point(to);
        Frames(0.1);
        block.OnDragEnd();
        Frames(0.5);
    }

    BareBoard* board;
};

#pragma once

#include "game/blocks/Block.h"
#include "game/board/SavedBoard.h"
#include "game/core/MainControls.h"
#include "game/core/NextFrameInvoker.h"
#include "game/core/Saved.h"

class InGameGridViewSync;

// The merge board. It turns presses into a selected and a dragged block, and brings the blocks back from one visit to
// the next. Its object's place is the upper left corner of the first cell; it scrolls, so nobody may remember places.
class InGameGrid : public Component, public IInGameGrid, public ISaveLoad {
    COMPONENT(InGameGrid, Component)

public:
    static InGameGrid* Instance() { return dynamic_cast<InGameGrid*>(BoardScene::grid.Get()); } // that of the scene

    std::string gridName = "MainInGame"; // its saves are called so
    bool useDefaultGrid = true;          // a new player's board isn't empty
    Vec2 cellSize{0.92f, 0.92f};
    int gridRow = 10, gridColumn = 7;

    GridMap& GetGridMap() override { return *map; }
    SceneObject& BlockRoot() override { return *object; }
    virtual int GridRow() const { return gridRow; }  // may grow at any time
    virtual bool CanExpand() const { return false; } // then an offer stands below the last row

    Vec2 GridPointToWorldPosition(GridPoint cell) const override;
    GridPoint WorldToGridPoint(Vec2 position) const override;
    GridPoint ScreenToGridPoint(Vec2 screen) const;
    bool IsInsideGridPoint(GridPoint cell) const override;
    GridPoint CenterPoint() const; // of what is in view
    std::vector<Block*> BlocksInView() const;
    bool HasRoom() const { return !map->FindEmptyGridPoints({0, 0}, 1).empty(); }
    // Two in view that can merge, and of those the nearest to each other, since what moves far apart isn't seen
    // together. The first one is free to go to the other. Without an ID any kind will do.
    std::pair<Block*, Block*> NearestPair(const std::string& blockID = "", bool alsoOutOfView = false) const;
    // In the course of some frames, unless a finger is down.
    void BringIntoView(const Block& one, const Block& other);
    Routine WaitForView(Ref<Block> one, Ref<Block> other); // a second at most
    GridPoint GetMergeableBlockGridPoint(Block& dragged, Vec2 position, Vec2 box) override;

    Block* SelectBlock() const override { return selected; }
    void SetSelectBlock(Block* block) override;
    Event<> selectionChanged;

    // What the player's finger does: it selects and picks up, and lets go.
    void Select(Block* block);
    void BeginDrag(Block& block);
    void ReleaseDragBlock();
    Block* DragBlock() const { return dragged; }
    // Several may hold back presses, each for itself.
    bool GridPressBan() const { return pressBans > 0; }
    void SetGridPressBan(bool ban) { pressBans += ban ? 1 : -1; }

    void Save() override;
    // Puts the blocks of a saved board in place of those that are there, at the end of the frame.
    void SetGrid(const std::string& text);
    std::string MakeSaveJson() const;
    bool IsLoaded() const { return isLoaded; }

protected:
    void Loaded() override;
    void Update() override;
    InGameGridViewSync& View() const { return *view; }

private:
    std::string SaveKey() const;
    void Created() override;
    void Enabled() override { controls.Enable(); }
    void Disabled() override { controls.Disable(); }

    void OnPress(Vec2 screen);
    void OnTap(Vec2 screen);
    bool IsCovered(Vec2 screen) const;

    void AddMissingRows();
    Routine LoadBlocks(std::string text);
    void Replace(const SavedBoard& saved);

    Ref<InGameGridViewSync> view;
    std::optional<GridMap> map;
    MainControls controls;
    NextFrameInvoker* nextFrame = nullptr;

    Ref<Block> selected, dragged;
    std::optional<GridPoint> pressedCell;
    bool wasSelected = false; // what stands there, when the finger came down
    double hastyAt = -1;      // when it last came down where something else had just gone
    int pressBans = 0;

    RoutineHandle loading;
    bool isLoaded = false;
    std::vector<BlockOnGridSaveData> unplaced; // saved blocks that this version of the game can't show
};

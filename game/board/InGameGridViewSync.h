#pragma once

#include "engine/ui/ScrollView.h"
#include "game/blocks/GridMap.h"

class InGameGrid;

// The window through which the player sees the board. All rows are in view if it takes cells that are hardly smaller to
// fit them in; otherwise as many whole rows as there is room for, and the board is moved by a finger on what can't be
// moved itself, or by a block that is held at its upper or lower edge.
class InGameGridViewSync : public Component {
    COMPONENT(InGameGridViewSync, Component)

public:
    int ValidCellHeight() const { return rows; } // how many are in view
    int FirstIndex() const;                      // the topmost of them
    bool ShowsEnd() const;                       // of the board, and what may stand below its last row
    bool IsScrolling() const { return scroll->Dragging(); }
    void Show(int top, int bottom); // moves these rows into view, a little in each frame

private:
    void Started() override;
    void Arrange() override;
    void LateUpdate() override;
    float RowHeight() const; // in units of the UI
    int AllRows() const;
    void FollowBlock();
    void ShowOutsideSign(Block& block, BlockAddCause);

    Ref<InGameGrid> grid;
    Ref<SceneObject> window;
    Ref<ScrollView> scroll;
    int rows = 1;
    float lastHeight = 0; // of the content, to tell when nobody else moves it
    double atEdgeSince = 0;
};

// The cells of all rows, light and dark by turns. They take the touches that scroll the board.
class InGameGridBackground : public Graphic {
    COMPONENT(InGameGridBackground, Graphic)

private:
    void Paint(Painter& painter) override;

    Ref<InGameGrid> grid;
    Color light, dark;
};

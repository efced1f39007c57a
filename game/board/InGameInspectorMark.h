#pragma once

#include "game/board/InGameGrid.h"

// Lies under the selected block, unless that is being carried.
class InGameInspectorMark : public Component {
    COMPONENT(InGameInspectorMark, Component)

private:
    void Started() override;
    void LateUpdate() override;

    Ref<InGameGrid> grid;
    std::optional<GridPoint> cell;
};

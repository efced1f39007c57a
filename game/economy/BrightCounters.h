#pragma once

#include "game/economy/UIGoodsDisplay.h"

// On the root of a popup that gives or takes something: the counters stay bright above it. What opens on top of it,
// such as its help, has the whole screen.
class BrightCounters : public Component {
    COMPONENT(BrightCounters, Component)

private:
    void Created() override;
    void Refresh();

    std::optional<GoodsDisplaysAbovePopups> counters;
};

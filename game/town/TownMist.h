#pragma once

#include "game/town/OutGameObject.h"

// Hides a part of the town that isn't open yet. Each part is one of these, and step 1 opens it.
class TownMist : public OutGameObjectWithTargets {
    COMPONENT(TownMist, OutGameObjectWithTargets)

public:
    // Its banks drift apart.
    Routine Grow(int step) override;
};

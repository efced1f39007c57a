#pragma once

#include "engine/scene/Component.h"

// Leads from an event's popup to the board, also from the town.
class MergeButton : public Component {
    COMPONENT(MergeButton, Component)

private:
    void Go();
};

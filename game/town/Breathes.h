#pragma once

#include "engine/base/Random.h"
#include "engine/scene/Component.h"

// Moves a little now and then: a crown in the wind, a boat on the water, a swan on its small round. Never all at once:
// `TownLand` lets one after the other, as long as somebody can see it.
class Breathes : public Component {
    COMPONENT(Breathes, Component)

public:
    float turn = 0;    // how far it leans to either side, in degrees
    Vec2 move;         // how far it goes: to both sides, and up
    float seconds = 5; // there and back

    static void LetOne(Random& random);

private:
    void Enabled() override;
    void Disabled() override;
    void Breathe();

    bool breathing = false;
};

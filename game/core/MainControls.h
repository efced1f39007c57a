#pragma once

#include "engine/input/InputActions.h"

// What the player can do outside of the UI. Each who needs it owns a set and enables it while active.
class MainControls : public InputActions {
    using Kind = InputAction::Kind;

public:
    // In the town.
    struct {
        InputAction &press, &secondTouch, &scroll, &tap;
    } outGame{Add(Kind::Press), Add(Kind::SecondPress), Add(Kind::Wheel), Add(Kind::Tap)};

    // On the board and on things in the town.
    struct {
        InputAction &press, &tap;
    } inGame{Add(Kind::Point), Add(Kind::Tap)};

    struct {
        InputAction& cancel; // the back key
    } ui{Add(Kind::Key, "Escape")};
};

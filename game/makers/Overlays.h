#pragma once

#include "engine/scene/Component.h"

// What those who make the game write over a scene while they look closely at it. Each stays there, in all scenes, until
// it is switched off or the game ends.

// What things of the town and of a film are called there, how neighbours and animals stand, and which film it is.
class UIDebugCharacterInfo : public Component {
    COMPONENT(UIDebugCharacterInfo, Component)

public:
    inline static bool isShown = false;

private:
    void LateUpdate() override;
};

ENUM(TouchMode, None, Follow, ReverseX, ReverseY, ReverseXY)

// A ring under each finger, or on the screen's other side.
class MutiTouchTester : public Component {
    COMPONENT(MutiTouchTester, Component)

public:
    inline static TouchMode mode = TouchMode::None;

private:
    void LateUpdate() override;
};

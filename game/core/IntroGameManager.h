/*
 * A scene manager with no music and no modules of its own.
 */
#pragma once

#include "game/core/GameManager.h"

// The title's.
class IntroGameManager : public GameManager {
    COMPONENT(IntroGameManager, GameManager)

public:
    bool PlayBGM() override { return false; }
};

/*
 * Gives the town its own modules, start and music, and a saving way out to "InGame".
 */
#pragma once

#include "game/core/GameManager.h"

// The town's scene manager.
class OutGameManager : public GameManager {
    COMPONENT(OutGameManager, GameManager)

public:
    void GoInGame() { SaveAndGo("InGame"); }
    bool PlayBGM() override;

private:
    void RegisterModules() override;
    void Started() override;
};

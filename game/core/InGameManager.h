#pragma once

#include "game/core/GameManager.h"

// What the managers of all merge boards have in common.
class InGameManagerBase : public GameManager {
    COMPONENT(InGameManagerBase, GameManager)

public:
    bool PlayBGM() override { return false; }

protected:
    void RegisterModules() override;
};

// The main board's.
class InGameManagerMain : public InGameManagerBase {
    COMPONENT(InGameManagerMain, InGameManagerBase, GoOutGame)

private:
    void RegisterModules() override;
};

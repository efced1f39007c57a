#pragma once

#include "game/core/GameManager.h"

// What the managers of all merge boards have in common.
class InGameManagerBase : public GameManager {
    COMPONENT(InGameManagerBase, GameManager)

public:
    // From when the board can be seen on: it may be touched.
    bool IsReady() const { return isReady; }
    // Covers the board, so that touches do nothing. The last one to set it decides.
    bool InputBan() const;
    void SetInputBan(bool ban);

    bool PlayBGM() override;

protected:
    void RegisterModules() override;
    void Started() override;
    virtual void OnBoardReady() {}

private:
    Routine BecomeReady();

    bool isReady = false;
};

// The main board's.
class InGameManagerMain : public InGameManagerBase {
    COMPONENT(InGameManagerMain, InGameManagerBase)

public:
    void SetSceneChanging(bool changing) override;

private:
    void RegisterModules() override;
};

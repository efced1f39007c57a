/*
 * Gives economy tests a scene with the managers they need and ways to let time pass or end the
 * game. The constructor starts the scene; KillAndStart() goes on from the last save, and
 * SaveAndStart() saves first.
 */
#pragma once

#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TimeManager.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/economy/UserLevelManager.h"
#include "tests/game/core/GameTest.h"

// A scene in which nobody earns or spends but the test.
class EconomyScene : public GameManager {
    COMPONENT(EconomyScene, GameManager)

    bool PlayBGM() override { return false; }
    void RegisterModules() override {
        RegisterList({"RewardBlockBox", "GoodsManager", "UserLevelManager", "EnergyManager", "CharacterStoryManager"});
    }
};

class EconomyTest : public GameTest {
protected:
    EconomyTest() { StartScene(); }

    void StartScene() {
        // The old scene goes before the new one is built, so that the managers of both never run
        // side by side.
        if (scene) scene->DestroyNow();
        scene = &world->root.AddChild("Scene");
        scene->Add<EconomyScene>();
        world->Frame(0);
    }
    // Lets the device's clock and the game go on together.
    void Pass(double seconds) {
        now += TimeSpan::FromSeconds(seconds);
        // Even Pass(0) runs a frame of one second while `now` stays, which lets the game catch up
        // with a changed clock.
        world->Frame(std::max(1., seconds));
    }
    // Without a word of warning.
    void KillAndStart() {
        Restart();
        StartScene();
    }
    void SaveAndStart() {
        SaveDataManager::Instance().SaveAll();
        KillAndStart();
    }

    GoodsManager& Goods() { return GoodsManager::Instance(); }
    EnergyManager& Charger() { return *EnergyManager::Instance(); }
    int Count(UserGoodsKind kind) { return Goods().GetGoods(kind); }

    Ref<SceneObject> scene;
};

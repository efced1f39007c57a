/*
 * Stands up a scene with the modules the shop needs, on top of the economy fixture, and gives
 * tests short calls to buy an item and read the reward box. The constructor takes down the scene
 * made by the base before OpenShop puts its own in the same pointer. KillAndOpen goes through a
 * restart, so what it finds afterwards comes from a newly built scene.
 */
#pragma once

#include "game/blocks/BlockInfoManager.h"
#include "game/shop/ShopInfoManager.h"
#include "tests/game/economy/EconomyTest.h"

class ShopScene : public GameManager {
    COMPONENT(ShopScene, GameManager)

    bool PlayBGM() override { return false; }
    void RegisterModules() override {
        RegisterList({"BlockInfoManager", "InventorySlotShop", "RewardBlockBox", "GoodsManager", "UserLevelManager",
                      "EnergyManager", "ShopInfoManager"});
    }
};

// The shop as it is shipped, on the first day of the story.
class ShopTest : public EconomyTest {
protected:
    ShopTest() {
        scene->DestroyNow();
        OpenShop();
    }
    void OpenShop() {
        // The lambda reads the member when it is called, so a test can change the day without
        // opening the shop again.
        Features::currentDayNumber.SetForThisRun([this] { return day; });
        BlockInfoManager::Instance().LoadTables({"BlockInfoExcel.Main"});
        scene = &world->root.AddChild("Scene");
        scene->Add<ShopScene>();
        world->Frame(0);
    }
    void KillAndOpen() {
        Restart();
        OpenShop();
    }

    ShopInfoManager& Shop() { return ShopInfoManager::Instance(); }
    const ShopInfo& Item(int shopID) { return *Shop().GetShopInfoByID(shopID); }
    bool Buy(int shopID) { return Shop().PurchaseShopItem(Item(shopID)); }
    std::vector<std::string> Blocks() { return RewardBlockBox::GetInstance("Main").GetBlockIDs(); }
    void PassHours(double hours) { now += TimeSpan::FromHours(hours); }

    int day = 1;
};

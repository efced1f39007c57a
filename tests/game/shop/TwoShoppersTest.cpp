/*
 * Lets one account wander between two phones for sixty random steps of buying, killing, switching
 * and server faults, then checks that the jewels equal the first 100 plus what was paid. Take
 * changes the data folder and hands over to Start, which logs in, syncs and opens the shop. Agree
 * answers the popups and calls Start if that took the scene away. The sum in paid belongs to the
 * fixture, so it outlasts every switch of phone.
 */
#include "engine/ui/Button.h"
#include "game/platform/OutsideServices.h"
#include "game/shop/InAppManager.h"
#include "game/ui/UIPopupSystem.h"
#include "tests/game/server/ServerTest.h"
#include "tests/game/shop/ShopTest.h"

namespace {

// One player with two phones, one account with the game and one with the store.
class TwoShoppersTest : public ServerTest {
protected:
    void Take(const std::string& phone) {
        Run::End();
        // True only when the folder is made now, so the link to the common store is laid once;
        // laying it again on a later visit would throw.
        if (std::filesystem::create_directories(folder / phone)) {
            std::filesystem::create_directories(folder / "store");
            std::filesystem::create_directory_symlink(folder / "store", folder / phone / "TestStore");
        }
        Device::SetDataFolder(folder / phone);
        Start();
    }
    // After a kill, or where another phone's progress has taken the place of this one's.
    void Start() {
        do {
            Reopen();
            Login();
            Sync();
        } while (!scene);
        BlockInfoManager::Instance().LoadTables({"BlockInfoExcel.Main"});
        world->root.AddChild("Shop").Add<ShopScene>();
        OutsideServices::call.SetForThisRun([this](auto& function, auto& arguments) {
            paid += function == "Kestrune.purchase" ? 50 : 0;
            return StandIns::Call(function, arguments);
        });
        Frames(0.1);
        InAppManager::Instance()->InitializePurchasing();
        InAppManager::Instance()->GiveReplacedPurchases();
        InAppManager::Instance()->RetryUnfinishedPurchases();
        Frames(0.3);
    }
    void Agree() {
        Frames(0.5);
        while (auto popup = UIManager::Instance() ? UIManager::Instance()->FindPopup<UIPopupSystem>() : nullptr) {
            popup->object->Find("Panel/Body/Buttons")->AllBelow<Button>().back()->click();
            Frames(0.5);
        }
        if (!scene) Start();
    }

    int paid = 0; // in jewels
};

// Either is killed while he buys, and the server comes and goes.
TEST_F(TwoShoppersTest, FindWhatWasPaidOnEither) {
    Take("old");
    BeAnna();
    Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna");
    Frames(0.3);
    Take("new");
    BeAnna();
    Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna");
    Agree();

    Random chance{Seed()};
    for (int i = 0; i < 60; ++i) {
        const int what = chance.Range(0, 8);
        if (what < 3) {
            InAppManager::Instance()->ExecutePurchase(*ShopInfoManager::Instance().GetShopInfoByID(11001));
            // From 2/60 of a second to about a third, so the next step can fall into the middle of
            // a purchase.
            Frames(chance.Range(2, 20) / 60.);
        }
        if (what == 3) Start();
        if (what == 4) Take(chance.Range(0, 2) ? "old" : "new");
        if (what == 5) Rules(R"({"faults": {"": {"status": 503, "times": 3}}})");
        if (what == 6) Rules(R"({"faults": {"": {"lost": true, "times": 3}}})");
        if (what == 7) Agree();
    }
    Rules("{}");
    // Two rounds, so that the first phone also sees what the second one brought in.
    for (auto phone : {"old", "new", "old", "new"}) {
        Take(phone);
        Agree();
        Sync();
    }
    EXPECT_GT(paid, 0);
    EXPECT_EQ(Goods(UserGoodsKind::Jewel), 100 + paid);
}

} // namespace

/*
 * Takes the save folder away from a running game and watches what the player is told. A plain file
 * under the folder's name makes saving fail; removing it lets saving work again. The first failure
 * must bring one UIPopupSystem, later ones none, and the recovery a UIPopupToast, after which a
 * restart must find the coins.
 */
#include "game/economy/GoodsManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"
#include "game/ui/UIPopupToast.h"
#include "tests/game/board/BoardTest.h"

#include <fstream>

namespace {

TEST_F(BoardTest, ADeviceWithoutRoomIsToldOnceAndSavesAsSoonAsThereIsSome) {
    Start(Saved({}));
    const auto full = folder.string() + "-full";
    std::filesystem::rename(folder, full);
    std::ofstream(folder) << "no folder";
    for (int coins : {500, 501}) {
        GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, coins);
        SaveDataManager::Instance().SaveAll();
        Steps(60);
        EXPECT_EQ(UIManager::Instance()->FindPopup<UIPopupSystem>() != nullptr, coins == 500);
        UIManager::Instance()->ClosePopupAll();
        Steps(60);
    }
    std::filesystem::remove(folder);
    std::filesystem::rename(full, folder);
    auto isTold = [] { return UIManager::Instance()->FindPopup<UIPopupToast>(); };
    // Nobody calls SaveAll here, so the game must try again by itself within these 360 steps.
    for (int left = 360; left > 0 && !isTold(); --left) Steps(1);
    EXPECT_TRUE(isTold());
    log.errors.clear();
    StartAgain();
    EXPECT_EQ(Goods(UserGoodsKind::Coin), 501);
}

TEST_F(BoardTest, ADeviceThatKeepsNothingIsToldOnceAndWhenItDoesAgain) {
    Start(Saved({}));
    std::filesystem::remove_all(folder);
    std::ofstream(folder) << "in the way";
    auto save = [&] {
        GoodsManager::Instance().AddGoods(UserGoodsKind::Coin, 1);
        SaveDataManager::Instance().SaveAll();
        Steps(30);
    };
    save();
    auto message = UIManager::Instance()->FindPopup<UIPopupSystem>();
    ASSERT_TRUE(message);
    message->Close();
    Steps(60);
    save();
    EXPECT_FALSE(UIManager::Instance()->IsOpenPopup());
    std::filesystem::remove(folder);
    save();
    EXPECT_TRUE(UIManager::Instance()->FindPopup<UIPopupToast>());
    StartAgain();
    // The helper ran three times and added one coin each time to the 100 at the start, two of them
    // while nothing could be written.
    EXPECT_EQ(Goods(UserGoodsKind::Coin), 103) << "nothing is lost";
    EXPECT_FALSE(log.errors.empty());
    log.errors.clear();
}

} // namespace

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
    for (int left = 360; left > 0 && !isTold(); --left) Steps(1);
    EXPECT_TRUE(isTold());
    log.errors.clear();
    StartAgain();
    EXPECT_EQ(Goods(UserGoodsKind::Coin), 501);
}

} // namespace

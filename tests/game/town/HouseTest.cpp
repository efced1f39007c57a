#include "game/core/SaveDataManager.h"
#include "game/town/HouseInfoManager.h"
#include "game/town/QuestManager.h"
#include "tests/game/core/GameTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(GameTest, HousesComeWithTheStoryAndTheChosenOneStays) {
    HouseInfoManager::Instance().Load();
    EXPECT_THAT(HouseInfoManager::Instance().Unlock(), IsEmpty());
    QuestManager::Instance().JumpTo("Q_005_01");
    EXPECT_EQ(HouseInfoManager::Instance().Unlock().size(), 2u);
    EXPECT_THAT(HouseInfoManager::Instance().GetOwnedHouses(HouseKind::CAT), ElementsAre("CAT_BOX", "CAT_BASKET"));
    EXPECT_EQ(HouseInfoManager::Instance().GetCurrentHouseID(HouseKind::CAT), "CAT_BASKET");

    HouseInfoManager::Instance().SetCurrentHouse(HouseKind::CAT, "CAT_BOX");
    HouseInfoManager::Instance().Save();
    SaveDataManager::Instance().Flush();
    Restart();
    HouseInfoManager::Instance().Load();
    QuestManager::Instance().JumpTo("Q_005_01");
    EXPECT_THAT(HouseInfoManager::Instance().Unlock(), IsEmpty());
    EXPECT_EQ(HouseInfoManager::Instance().GetCurrentHouseID(HouseKind::CAT), "CAT_BOX");
}

} // namespace

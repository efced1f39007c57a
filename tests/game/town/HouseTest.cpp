/*
 * Checks which houses and animals the player owns, which of them is chosen, and that both outlive
 * a restart. Houses follow the story: the tests move the QuestManager and then call Unlock, which
 * grants what that point has reached. To carry state over, a manager's Save comes first, then
 * Flush, then Restart, and Load after it.
 */
#include "game/core/SaveDataManager.h"
#include "game/town/homes/AnimalInfoManager.h"
#include "game/town/homes/HouseInfoManager.h"
#include "game/town/quests/QuestManager.h"
#include "tests/game/core/GameTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(GameTest, HousesComeWithTheStoryAndTheChosenOneStays) {
    auto houses = [] { return HouseInfoManager::Instance().GetOwnedHouses(HouseKind::CAT); };
    HouseInfoManager::Instance().Load();
    HouseInfoManager::Instance().Unlock();
    EXPECT_THAT(houses(), IsEmpty());
    QuestManager::Instance().JumpTo("Q_005_01");
    HouseInfoManager::Instance().Unlock();
    EXPECT_THAT(houses(), ElementsAre("CAT_BOX", "CAT_BASKET"));
    // Nobody has chosen yet; of the two just granted, the latter is the current one.
    EXPECT_EQ(HouseInfoManager::Instance().GetCurrentHouseID(HouseKind::CAT), "CAT_BASKET");
    EXPECT_FALSE(HouseInfoManager::Instance().IsAppearDirectionShown("CAT_BASKET"));

    // The box isn't what Unlock picks by itself, so finding it after the restart proves that the
    // choice was saved.
    HouseInfoManager::Instance().SetCurrentHouse(HouseKind::CAT, "CAT_BOX");
    HouseInfoManager::Instance().SetAppearDirectionShown("CAT_BASKET");
    HouseInfoManager::Instance().Save();
    SaveDataManager::Instance().Flush();
    Restart();
    HouseInfoManager::Instance().Load();
    QuestManager::Instance().JumpTo("Q_005_01");
    // Unlock runs over houses that are owned already: it must neither add them twice nor put its
    // own pick in place of the player's.
    HouseInfoManager::Instance().Unlock();
    EXPECT_EQ(houses().size(), 2u);
    EXPECT_EQ(HouseInfoManager::Instance().GetCurrentHouseID(HouseKind::CAT), "CAT_BOX");
    EXPECT_TRUE(HouseInfoManager::Instance().IsAppearDirectionShown("CAT_BASKET"));

    // One that he has won before the story comes to that plot.
    HouseInfoManager::Instance().AddOwnedHouse("SEASON_PUMPKIN");
    HouseInfoManager::Instance().SetCurrentHouse(HouseKind::SEASON, "SEASON_PUMPKIN");
    // Owned, but without a plot to stand on, so the choice is refused and nothing is current.
    EXPECT_EQ(HouseInfoManager::Instance().GetCurrentHouseID(HouseKind::SEASON), "");
    EXPECT_EQ(HouseInfoManager::Instance().GetWaitingDay("SEASON_PUMPKIN"), 21);
    QuestManager::Instance().JumpTo("Q_021_11"); // which builds it
    HouseInfoManager::Instance().Unlock();
    HouseInfoManager::Instance().SetCurrentHouse(HouseKind::SEASON, "SEASON_PUMPKIN");
    // The cottage's arrival hasn't been shown yet, and until then the pumpkin can't take its
    // place.
    EXPECT_EQ(HouseInfoManager::Instance().GetCurrentHouseID(HouseKind::SEASON), "SEASON_COTTAGE");
    HouseInfoManager::Instance().SetAppearDirectionShown("SEASON_COTTAGE");
    HouseInfoManager::Instance().SetCurrentHouse(HouseKind::SEASON, "SEASON_PUMPKIN");
    EXPECT_EQ(HouseInfoManager::Instance().GetCurrentHouseID(HouseKind::SEASON), "SEASON_PUMPKIN");
}

TEST_F(GameTest, TheCatComesAsSheIsAndKeepsTheCoatThatIsChosen) {
    auto& animals = AnimalInfoManager::Instance();
    animals.Load();
    EXPECT_EQ(animals.GetCurrentAnimalID(AnimalKind::CAT), "CAT_PLAIN");
    // CAT_SOOT comes twice and the last id is no cat; the list below holds each cat once, and not
    // in the order of adding.
    for (auto id : {"CAT_SOOT", "CAT_FLOUR", "CAT_SOOT", "A dog"}) animals.AddOwnedAnimal(id);
    EXPECT_THAT(animals.GetOwnedAnimals(AnimalKind::CAT), ElementsAre("CAT_PLAIN", "CAT_FLOUR", "CAT_SOOT"));
    animals.SetCurrentAnimal(AnimalKind::CAT, "CAT_SOOT");
    animals.Save();
    SaveDataManager::Instance().Flush();
    Restart();
    AnimalInfoManager::Instance().Load();
    EXPECT_EQ(AnimalInfoManager::Instance().GetCurrentAnimalID(AnimalKind::CAT), "CAT_SOOT");
}

TEST_F(GameTest, AnOlderVersionKeepsWhatOnlyANewerOneKnows) {
    auto& saves = SaveDataManager::Instance();
    // Neither kind is one that these managers know, yet Load followed by Save has to write the
    // entries back.
    const std::string houses = R"({"houses":[{"houseKind":77,"houseId":"MOON","isShowAppearDirection":true}],)"
                               R"("currentHouseInfos":[{"houseKind":77,"currentHouseID":"MOON"}]})",
                      goat = R"({"animalKind":7,"animalID":"GOAT"})",
                      hat = R"({"animalKind":7,"currentAnimalID":"HAT"})";
    saves.SetString("HouseInfo", houses);
    saves.SetString("AnimalInfo", R"({"animals":[)" + goat + R"(],"currentAnimalInfos":[)" + hat + "]}");
    HouseInfoManager::Instance().Load();
    HouseInfoManager::Instance().Save();
    AnimalInfoManager::Instance().Load();
    AnimalInfoManager::Instance().Save();
    EXPECT_EQ(saves.GetString("HouseInfo"), houses);
    // Only parts are compared, since Load gives a player without a cat CAT_PLAIN, and the text may
    // hold her too.
    EXPECT_THAT(*saves.GetString("AnimalInfo"), testing::AllOf(testing::HasSubstr(goat), testing::HasSubstr(hat)));
}

} // namespace

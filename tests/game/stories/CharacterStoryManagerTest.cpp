/*
 * Drives the story manager by its own calls, with no board: the order of quests and missions, the
 * limits of stamps, and the loading of records that are cut short or hold wrong types. Progress
 * lives in one shared instance, so the steps within a test build on each other. SaveAndStart
 * carries that progress over a restart, while Read plants a record of the test's choice and loads
 * it at once.
 */
#include "game/stories/CharacterStoryManager.h"

#include "game/core/LocalPreferences.h"
#include "tests/game/economy/EconomyTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class CharacterStoryManagerTest : public EconomyTest {
protected:
    static CharacterStoryManager& Stories() { return CharacterStoryManager::Instance(); }
    static const CharacterStoryQuestInfo& Quest(const std::string& id) { return *Stories().GetQuestInfo(id); }
    // Each clear makes the next mission the current one, and null after the last ends the loop. A
    // clear that is refused would leave the same mission current, and the loop would not end.
    static void ClearMissions(const std::string& questID) {
        while (auto mission = Quest(questID).GetCurrentMission()) EXPECT_TRUE(Stories().ClearMission(mission->id));
    }
    // As it would be after the next start, from such a record.
    static void Read(const std::string& record) {
        SaveDataManager::Instance().SetString("CharacterStory", record);
        Stories().Load();
    }
};

TEST_F(CharacterStoryManagerTest, OneStoryAtATimeWishByWishToItsEnd) {
    auto& first = Quest("OLIVE_1");
    EXPECT_TRUE(Stories().IsNewQuest("OLIVE_1"));
    EXPECT_FALSE(Stories().ReceiveQuest("OLIVE_99"));
    EXPECT_TRUE(Stories().ReceiveQuest("OLIVE_1"));
    EXPECT_FALSE(Stories().ReceiveQuest("ALDER_1"));
    EXPECT_FALSE(Stories().IsNewQuest("OLIVE_1"));
    EXPECT_FALSE(Stories().ClearMission(first.missionInfos[1].id)) << "not its turn";
    EXPECT_TRUE(Stories().ClearMission(first.missionInfos[0].id));
    EXPECT_FALSE(Stories().ClearMission(first.missionInfos[0].id)) << "a second tap";
    EXPECT_EQ(first.GetCurrentMissionIndex(), 1);
    EXPECT_EQ(Quest("ALDER_1").GetCurrentMissionIndex(), 0);
    EXPECT_FALSE(Stories().ClearQuest("OLIVE_1"));

    SaveAndStart();
    EXPECT_EQ(Quest("OLIVE_1").GetCurrentMissionIndex(), 1);
    ClearMissions("OLIVE_1");
    // Cleared missions alone open nothing: the quest itself must be cleared, and then the stamp
    // must be there.
    EXPECT_FALSE(Quest("OLIVE_2").IsOpen());
    EXPECT_TRUE(Stories().ClearQuest("OLIVE_1"));
    EXPECT_FALSE(Stories().ClearQuest("OLIVE_1"));
    EXPECT_FALSE(Stories().ReceiveQuest("OLIVE_1"));
    EXPECT_FALSE(Quest("OLIVE_2").IsOpen()) << "its stamp lacks";
    EXPECT_TRUE(Stories().AddStamp("PRETZEL"));
    EXPECT_TRUE(Stories().IsNewQuest("OLIVE_2"));
    // With all other town quests cleared, this one alone shuts OLIVE_2 again, though its stamp and
    // the story before it are in place.
    Features::isQuestCleared.SetForThisRun([](auto& id) { return id != "Q_007_02"; });
    EXPECT_FALSE(Stories().IsNewQuest("OLIVE_2"));
}

TEST_F(CharacterStoryManagerTest, StampsGrowToTheirFullCountAndNoFurther) {
    auto& stamp = *Stories().GetStampInfo("BAGUETTE");
    ASSERT_EQ(stamp.maxCount, 2);
    // Three onto none would pass the maximum of 2, and the call is refused whole instead of being
    // cut to 2: both single stamps below still find room.
    EXPECT_FALSE(Stories().AddStamp("BAGUETTE", 3));
    EXPECT_FALSE(Stories().AddStamp("BAGUETTE", 0));
    EXPECT_TRUE(Stories().AddStamp("BAGUETTE"));
    EXPECT_FALSE(stamp.IsComplete());
    EXPECT_TRUE(Stories().AddStamp("BAGUETTE"));
    EXPECT_TRUE(stamp.IsComplete());
    EXPECT_FALSE(Stories().AddStamp("BAGUETTE"));
    // The draw is by chance, so a single one would prove little.
    for (int i = 0; i < 200; ++i) EXPECT_NE(Stories().DrawIncompleteStamp(), &stamp);

    Read(R"({"getStamps": {"BAGUETTE": 5, "PRETZEL": 3, "GONE": 9}})");
    // BAGUETTE is cut from 5 to its maximum of 2. The 5 points fit the surplus: 3 from here and 2
    // from PRETZEL, with none for the unknown GONE.
    EXPECT_EQ(stamp.GetOwnedCount(), 2);
    EXPECT_EQ(Count(UserGoodsKind::MasterPoint), 5);

    // A stamp that is already full asks for 0 more, which AddStamp refuses, so the result is not
    // checked here.
    for (auto& each : Stories().GetStampInfos()) Stories().AddStamp(each.id, each.maxCount - each.GetOwnedCount());
    EXPECT_TRUE(Stories().IsAllStampsComplete());
    EXPECT_EQ(Stories().DrawIncompleteStamp(), nullptr);
    EXPECT_TRUE(Rewards::drawStamp().isDuplicate);
}

TEST_F(CharacterStoryManagerTest, ADamagedRecordKeepsPicturesAndStamps) {
    // The first record breaks off inside a string, the second has wrong types among good entries,
    // and the third has an object for its list of cleared quests. In that last one the two stories
    // can be known only from albumClick, where OLIVE_1 stands as OLIVE_OLIVE_1.
    for (auto record :
         {R"({"receivedQuestID":"OLIVE_2","questClearList":["OLIVE_1","ALDER_1"],"oldQuestList":["MO_1"],)"
          R"("getStamps":{"PRETZEL":1,"BAGUETTE":2},"newStampList":["LADDER)",
          R"({"receivedQuestID":7,"questClearList":["OLIVE_1",{},"ALDER_1"],"getStamps":)"
          R"({"PRETZEL":1,"LADDER":"x","BAGUETTE":2}})",
          R"({"questClearList":{"x":1},"oldQuestList":["MO_1"],"getStamps":{"PRETZEL":1,"BAGUETTE":2},)"
          R"("albumClick":["OLIVE_OLIVE_1","ALDER_ALDER_1"]})"}) {
        Read(record);
        for (auto quest : {"OLIVE_1", "ALDER_1"}) EXPECT_TRUE(Stories().IsQuestCleared(quest)) << record;
        // Being in oldQuestList does not make a story cleared.
        EXPECT_FALSE(Stories().IsQuestCleared("MO_1"));
        EXPECT_EQ(Stories().GetStampCount("PRETZEL"), 1);
        EXPECT_EQ(Stories().GetStampCount("BAGUETTE"), 2);
        // The first record had OLIVE_2 in hand, and only one story can be, so it must have been
        // let go.
        EXPECT_TRUE(Stories().ReceiveQuest("REED_1")) << "the story goes on";
        // Takes the errors out as it checks them, so each record has to bring its own.
        EXPECT_FALSE(std::exchange(log.errors, {}).empty());
    }
    Read(R"({"receivedQuestID":"GONE_1","clearedMissionID":"GONE_1_M1"})");
    EXPECT_EQ(Stories().GetReceivedQuest(), nullptr);
    EXPECT_TRUE(Stories().ReceiveQuest("REED_1"));
}

} // namespace

/*
 * Sends explorers on trips and checks time, pay, rest, the search for new places and what is made
 * of a damaged save. StartWith() sets the saves and starts the game, and Pass() moves the clock. A
 * trip then goes from StartExplore(), perhaps through NowComplete(), to CompleteExplore(), which
 * fills the reward box that Found() counts. One test plays at random and keeps its own books
 * beside the manager's.
 */
#include "engine/scene/Layout.h"
#include "game/board/UIPopupBlockInfo.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/explore/ExploreInfoManager.h"
#include "game/town/quests/QuestManager.h"
#include "tests/game/board/BoardTest.h"

namespace {

// The player has come to the end of the story, so everybody may go out. He stands on the board, where all of it is
// saved as well.
class ExploreTest : public BoardTest {
protected:
    // Both texts have to be in the save before Start(); an empty one leaves its key alone. The box
    // is emptied afterwards so that Found() counts only what trips bring, and SaveAll() makes this
    // the state a restart comes back to.
    void StartWith(const std::string& areas = "", const std::string& explorers = "") {
        if (!areas.empty()) SaveDataManager::Instance().SetString("Main_ExploreArea", areas);
        if (!explorers.empty()) SaveDataManager::Instance().SetString("Main_ExploreCharacter", explorers);
        Start();
        QuestManager::Instance().JumpTo("");
        RewardBlockBox::GetInstance("Main").Clear();
        SaveDataManager::Instance().SaveAll();
    }
    void Pass(double seconds) { now += TimeSpan::FromSeconds(seconds); }

    static ExploreInfoManager& Explore() { return ExploreInfoManager::Instance(); }
    // The lookups here are dereferenced unchecked, so the id, given without its prefix, has to be
    // in the tables.
    static const CAreaInfo& Area(const std::string& id) { return *Explore().GetAreaByID("AREA_" + id); }
    static const CCharacterInfo& Who(const std::string& id) { return *Explore().GetCharacterByID("CHAR_" + id); }
    static int Found() { return int(RewardBlockBox::GetInstance("Main").GetBlockIDs().size()); }
};

TEST_F(ExploreTest, ATripTakesItsTimePaysOnceAndIsSleptOff) {
    StartWith();
    EXPECT_FALSE(Explore().StartExplore(Area("MAINCAMP"), Who("BERT"))) << "he doesn't go there";
    EXPECT_FALSE(Explore().StartExplore(Area("STORE"), Who("EDEN"))) << "nobody has found it";
    ASSERT_TRUE(Explore().StartExplore(Area("MAINCAMP"), Who("REED")));
    EXPECT_FALSE(Explore().StartExplore(Area("MAINCAMP"), Who("EDEN"))) << "one at a time";
    EXPECT_FALSE(Explore().StartExplore(Area("FIND_NEW"), Who("REED"))) << "he's out";
    EXPECT_EQ(Explore().GetNowCompleteCost(Area("MAINCAMP")).amount, 0) << "the very first one";

    // One second short, then a restart, then two seconds more: the trip ends after the restart, so
    // its end time has to be saved.
    Pass(Area("MAINCAMP").time - 1);
    EXPECT_FALSE(Explore().CompleteExplore(Area("MAINCAMP")).won);
    StartAgain();
    Pass(2);
    EXPECT_FALSE(Explore().NowComplete(Area("MAINCAMP"), {UserGoodsKind::Jewel, 1})) << "he's back anyway";
    EXPECT_TRUE(Explore().CompleteExplore(Area("MAINCAMP")).won);
    EXPECT_FALSE(Explore().CompleteExplore(Area("MAINCAMP")).won);
    const int found = Found();
    EXPECT_GT(found, 0);
    StartAgain();
    EXPECT_EQ(Found(), found);
    EXPECT_FALSE(Explore().CompleteExplore(Area("MAINCAMP")).won);

    EXPECT_EQ(Explore().GetStatus(Who("REED")), ExploreStatus::REST);
    Pass(Area("MAINCAMP").time + 1);
    EXPECT_TRUE(Explore().StartExplore(Area("MAINCAMP"), Who("REED")));
    // 20 minutes at an eighth make 2.5, and the price comes out as the whole number 3.
    EXPECT_EQ(Explore().GetNowCompleteCost(Area("MAINCAMP")).amount, 3) << "20 minutes at an eighth each";
}

TEST_F(ExploreTest, TheTenthSearchFindsAPlaceAndThereIsAnEnd) {
    StartWith();
    int inARow = 0;
    for (int searches = 0; Explore().CanFindNewArea(); ++searches) {
        // Eleven places at ten searches each make 110, so 120 is reached only if the search finds
        // no end.
        ASSERT_LT(searches, 120);
        ASSERT_TRUE(Explore().StartExplore(Area("FIND_NEW"), Who("EDEN")));
        Pass(Area("FIND_NEW").time);
        const auto home = Explore().CompleteExplore(Area("FIND_NEW"));
        ASSERT_TRUE(home.won);
        // Counts the searches in a row that found nothing. Nine are allowed, the tenth has to find
        // a place, and the very first search must succeed at once.
        inARow = home.found ? 0 : inARow + 1;
        EXPECT_LT(inARow, 10);
        EXPECT_TRUE(home.found || searches > 0) << "or the first lesson would end in the mist";
        // The first Pass() brings the explorer home, this one lets the rest run out; otherwise the
        // next start would be refused.
        Pass(Area("FIND_NEW").time);
    }
    EXPECT_EQ(Explore().GetUnseenAreas().size(), 11u);
    EXPECT_FALSE(Explore().StartExplore(Area("FIND_NEW"), Who("EDEN")));
}

TEST_F(ExploreTest, WhateverHappensEachTripPaysOnceAndNobodyIsLost) {
    StartWith();
    GoodsManager::Instance().AddGoods(UserGoodsKind::Jewel, 100000);
    // The fixed seed makes each run play the same steps. Range() leaves out its upper end, or the
    // indexes below could run past the lists.
    Random chance(3);
    int sent = 0, home = 0;
    for (int step = 0; step < 400; ++step) {
        const size_t place = size_t(chance.Range(0, int(Explore().GetAreaInfos().size())));
        auto& who = Explore().GetCharacterList()[size_t(chance.Range(0, 12))];
        const int before = Found();
        switch (chance.Range(0, 8)) {
            case 0:
            case 1:
            case 2:
                sent += Explore().StartExplore(Explore().GetAreaInfos()[place], who);
                break;
            case 3:
                // Paying only ends the waiting. The trip counts as under way until
                // CompleteExplore() collects it, so home isn't raised here.
                if (auto out = Explore().IsExploreingCharacter(who))
                    Explore().NowComplete(*out, Explore().GetNowCompleteCost(*out));
                break;
            case 4:
            case 5:
                for (auto& area : Explore().GetAreaInfos()) {
                    const int had = Found();
                    const Earned won = Explore().CompleteExplore(area).won;
                    if (!won) continue;
                    ++home;
                    // Only the blocks show up in Found(), while the limits from the area's table
                    // hold for blocks and stamps together.
                    EXPECT_EQ(Found() - had, int(won.rewards.blockIDs.size()));
                    const size_t count = won.rewards.blockIDs.size() + won.rewards.stampBoxes.size();
                    EXPECT_GE(int(count), area.jsonReward_count[0]);
                    EXPECT_LE(int(count), area.jsonReward_count[1]);
                }
                break;
            case 6:
                Pass(chance.Range(0, 3 * 60 * 60));
                break;
            case 7: // the player turns the clock, and the game is killed
                // Up to 800 hours, a good 33 days, forwards or back, and in one case of six a
                // restart too. Neither may put anything into the box.
                clockAhead = TimeSpan::FromHours(chance.Range(-800, 800));
                if (chance.Range(0, 6) == 0) StartAgain();
                EXPECT_EQ(Found(), before);
                break;
        }
        ASSERT_LE(Explore().TotalCurrentExploringCount(), 5);
        ASSERT_EQ(sent - home, Explore().TotalCurrentExploringCount());
    }
    EXPECT_GT(home, 20);
    // After 30 days no trip is still running, so one last round collects them all and the books
    // must close.
    Pass(30 * 24 * 60 * 60);
    for (auto& area : Explore().GetAreaInfos()) home += bool(Explore().CompleteExplore(area).won);
    EXPECT_EQ(home, sent);
    Pass(8 * 60 * 60 + 1);
    for (auto& who : Explore().GetCharacterList()) EXPECT_EQ(Explore().GetStatus(who), ExploreStatus::READY);
}

TEST_F(ExploreTest, OldAndBrokenSavesHoldNobody) {
    // Somebody who has gone from the tables was at the camp; a place that has gone is remembered; and somebody sleeps
    // until a year that a wrong clock had shown.
    StartWith(
        R"({"AreaData": {
                   "AREA_MAINCAMP": {"id": "AREA_MAINCAMP", "exploreCharacter": "CHAR_GONE", "completeExploreTime": 5, "status": 1},
                   "AREA_MOON": {"id": "AREA_MOON", "exploreCharacter": "CHAR_EDEN", "status": 2, "isOpen": true},
                   "AREA_STORE": {"id": "AREA_STORE", "exploreCharacter": "CHAR_MO", "completeExploreTime": 900000000000000000,
                                  "status": 1, "isOpen": true}}})",
        R"({"characterData": {"CHAR_REED": {"id": "CHAR_REED", "restTime": 900000000000000000}, "CHAR_GONE": {}}})");
    // Only the trip to the store counts. CHAR_GONE and AREA_MOON aren't in the tables, so the camp
    // is free and Eden is ready.
    EXPECT_EQ(Explore().TotalCurrentExploringCount(), 1);
    EXPECT_EQ(Explore().GetStatus(Who("EDEN")), ExploreStatus::READY);
    EXPECT_TRUE(Explore().StartExplore(Area("MAINCAMP"), Who("EDEN")));
    // The saved end lies far ahead, yet the trip has to be over after the area's own time, and the
    // sleeper awake after eight hours. A saved time may not hold anybody longer than the game
    // itself would.
    Pass(Area("STORE").time);
    EXPECT_TRUE(Explore().CompleteExplore(Area("STORE")).won);
    Pass(8 * 60 * 60);
    EXPECT_EQ(Explore().GetStatus(Who("REED")), ExploreStatus::READY);
    // A place that the tables don't know is written back and not dropped.
    SaveDataManager::Instance().SaveAll();
    EXPECT_THAT(*SaveDataManager::Instance().GetString("Main_ExploreArea"), testing::HasSubstr("AREA_MOON"));
}

TEST_F(ExploreTest, ARecordThatNobodyCanReadKeepsWhatWasFound) {
    StartWith(R"({"AreaData": {"AREA_STORE": {"isOpen": true}, "AREA_LANDFILL": {"isOpen": true}}})");
    auto& saves = SaveDataManager::Instance();
    // The question mark in front makes the text invalid JSON.
    saves.SetString("Main_ExploreArea", "?" + *saves.GetString("Main_ExploreArea"));
    Explore().Load();
    for (auto found : {"MAINCAMP", "STORE", "LANDFILL"}) EXPECT_TRUE(Explore().IsOpen(Area(found))) << found;
    for (auto unknown : {"STUDIO", "AIRPORT"}) EXPECT_FALSE(Explore().IsOpen(Area(unknown))) << unknown;
    // At least one error must have been logged, so the damage doesn't pass in silence. The
    // exchange also leaves the log empty.
    EXPECT_FALSE(std::exchange(log.errors, {}).empty());
}

TEST_F(ExploreTest, ABlocksPopupLeadsToWhereItIsFound) {
    StartWith(R"({"isOpenExploreMenu": true, "AreaData": {"AREA_LANDFILL": {"isOpen": true}}})");
    auto ways = [](const std::string& blockID) {
        std::set<std::string> names;
        for (auto& way : BlockInTown::ways(blockID)) names.insert(way.name);
        return names;
    };
    const std::string hill = Area("LANDFILL").Name(), mist = Area("FIND_NEW").Name();
    // A place that has been found is named for what it gives. One that hasn't, like
    // AREA_DESTROY_CAMP, isn't named; the search for new places is shown instead.
    EXPECT_TRUE(ways("TOY_02").contains(hill));
    EXPECT_FALSE(ways("TOY_02").contains(mist));
    EXPECT_TRUE(ways("TOY_04").contains(hill)) << "from lower ones";
    EXPECT_TRUE(ways("TOY_04").contains(mist)) << "where nobody has been";
    EXPECT_FALSE(ways("TOY_04").contains(Area("DESTROY_CAMP").Name()));
}

TEST_F(ExploreTest, AllThatTheTablesNameIsThere) {
    StartWith();
    SceneObject &places = Layouts::Create("explore/Places"), &ways = Layouts::Create("explore/Ways");
    for (auto& area : Explore().GetAreaInfos()) {
        // The search for new places is let off. Any other area needs a layout of its own and a
        // node with its id in both shared layouts.
        const bool isThere = Layouts::Exists("explore/places/" + area.id) && places.Find(area.id) && ways.Find(area.id);
        EXPECT_TRUE(area.IsFindNew() || isThere) << area.id;
        for (auto& id : area.jsonExplore_char) EXPECT_TRUE(Explore().GetCharacterByID(id)) << id;
        for (auto& find : area.jsonReward_blockid)
            EXPECT_TRUE(find.blockID == Rewards::PostID || BlockInfoManager::Instance().GetBlockInfo(find.blockID))
                << find.blockID;
    }
    for (auto& who : Explore().GetCharacterList())
        EXPECT_TRUE(Layouts::Exists("explore/asleep/" + who.characterID)) << who.characterID;
}

} // namespace

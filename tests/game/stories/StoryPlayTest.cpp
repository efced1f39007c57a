/*
 * Plays stories in the running scenes: GoOn deals with any dialogue or popup in front, Act plays
 * the board when there is none, and Pass lets the time run. The first test follows the town's
 * quests in order, plays each story as it opens and weighs the energy used against the coins paid.
 * The other two shorten the play by clearing missions through the manager, to reach the end of a
 * story or a damaged save quickly. Helpers with fatal checks return only from themselves, so their
 * callers ask HasFatalFailure.
 */
#include "game/core/AppEventName.h"
#include "game/economy/Earn.h"
#include "game/economy/RewardBlockBox.h"
#include "tests/game/stories/StoryPlayer.h"

#include <fmt/ranges.h>

// Somebody plays the neighbours' stories, beside what the town asks for. With TELL he says what each part costs.
class StoryPlayTest : public StoryPlayer {
protected:
    void Play(const CharacterStoryQuestInfo& quest) {
        ASSERT_TRUE(Stories().ReceiveQuest(quest.id));
        Enter("InGameCharacterStory");
        ASSERT_THAT(log.errors, testing::IsEmpty());
        EXPECT_EQ(BlockResourceResolver::ResolvePlaceholders("CHAR_{CS_characterID}"),
                  Stories().GetChapterInfo(quest.chapterID)->FigureName());
        // One turn is one second of play, so a story that cannot be finished fails after 1200
        // turns instead of hanging.
        for (int seconds = 0; !Stories().IsQuestCleared(quest.id); ++seconds) {
            ASSERT_LT(seconds, 1200) << "it has no end";
            // Refilled below 10 so that want of energy does not stop him. The cost is therefore
            // taken from spent and forFree, not from the balance.
            if (Goods(UserGoodsKind::Energy) < 10) GoodsManager::Instance().AddGoods(UserGoodsKind::Energy, 50);
            if (!GoOn()) Act();
            Pass(1);
        }
    }
};

TEST_F(StoryPlayTest, AllOfThemComeToTheirEndsAsTheMonthGoesOn) {
    Random::Shared() = chance;
    step = 0.5;
    Start();
    auto& quests = QuestManager::Instance();
    // Asks the town's real progress, so that stories open in step with the jumps below.
    Features::isQuestCleared.SetForThisRun([&](auto& id) { return quests.IsQuestCleared(id); });
    std::map<std::string, std::pair<int, int>> costs; // energy of each story, and what it should take
    auto playWhatIsOpen = [&] {
        // One pass in table order: a story opened by one further down the table waits for the next
        // call.
        for (auto& quest : Stories().GetQuestInfos()) {
            if (Stories().IsQuestCleared(quest.id) || !quest.IsOpen()) continue;
            SCOPED_TRACE(quest.id);
            // Both counters run on through the whole test, so the difference gives the cost of
            // this story alone.
            const int before = spent + forFree;
            Play(quest);
            if (HasFatalFailure()) return;
            int coins = 0; // one for each energy
            for (auto& goods : quest.rewardsJson.goods)
                coins += goods.goodsType == UserGoodsKind::Coin ? goods.count : 0;
            for (auto& mission : quest.missionInfos)
                for (auto& goods : mission.rewardsJson.goods)
                    coins += goods.goodsType == UserGoodsKind::Coin ? goods.count : 0;
            costs[quest.chapterID].first += spent + forFree - before;
            costs[quest.chapterID].second += coins;
            if (Number("TELL", 0)) fmt::print("{}: {} energy of {}\n", quest.id, spent + forFree - before, coins);
        }
    };
    for (auto& quest : quests.GetQuestInfos()) {
        // The jump comes first, then the envelope, then the play, so a story that gets its last
        // condition in this turn is played in it.
        quests.JumpTo(quest.questID);
        // About one a day is found, and one a day comes with a wish.
        if (quest.questID.ends_with("_05") || quest.questID.ends_with("_09"))
            Earn({.stampBoxes = {Rewards::PostID}}, EarnPlacement::MAILBOX, [] { return true; });
        playWhatIsOpen();
        ASSERT_FALSE(HasFatalFailure());
    }
    quests.JumpTo(quests.GetDayInfos().back().dayID);
    // The town has no more quests to open stories with, so what is left waits for stamps or for
    // the story before it. The envelopes bring stamps by chance, hence so many.
    for (int envelopes = 0; envelopes < 200; ++envelopes) {
        Earn({.stampBoxes = {Rewards::PostID}}, EarnPlacement::MAILBOX, [] { return true; });
        playWhatIsOpen();
        ASSERT_FALSE(HasFatalFailure());
    }
    for (auto& quest : Stories().GetQuestInfos()) EXPECT_TRUE(Stories().IsQuestCleared(quest.id)) << quest.id;
    // Each takes what it pays for. In a single month one of them may be unlucky by a half, all together by a tenth.
    int all = 0, allPaid = 0;
    for (auto& [story, cost] : costs) {
        // A neighbour who pays 400 coins may take 200 to 600 energy; if all together pay 4000,
        // they may take 3600 to 4400.
        EXPECT_NEAR(cost.first, cost.second, cost.second * 0.5) << story;
        all += cost.first;
        allPaid += cost.second;
    }
    EXPECT_NEAR(all, allPaid, allPaid * 0.1);
}

TEST_F(StoryPlayTest, WhatIsHisComesAlongWhenAStoryEnds) {
    Start();
    ASSERT_TRUE(Stories().ReceiveQuest("OLIVE_1"));
    Enter("InGameCharacterStory");
    while (!Stories().IsReceivedQuestPlayed()) GoOn(), Pass(1);
    // Clears the missions without handing anything over, so that only the end of the story is left
    // for Wish.
    for (auto& mission : Stories().GetReceivedQuest()->missionInfos) ASSERT_TRUE(Stories().ClearMission(mission.id));
    SaveDataManager::Instance().SaveAll();
    Enter("InGameCharacterStory");
    for (auto id : {"COIN_01", "COIN_01", "BATTERY_01"}) Make(id);
    BlockFactory::CreateBlock("COIN_06", Map().FindEmptyGridPoints({0, 0}, 1)[0], BlockAddCause::None,
                              {DecoType::Hindrance});
    RewardBlockBox::GetInstance("CharacterStory").AddBlock("BREAD_04");
    Pass(1);
    // Taken after the blocks are laid out and before the wish, so the difference is what the end
    // brings.
    const int coins = Goods(UserGoodsKind::Coin), energy = Goods(UserGoodsKind::Energy);
    ASSERT_TRUE(Wish());
    // The closing talk has not been heard yet. Whatever the end pays must already be saved, and
    // must not be paid again after the start.
    StartAgain(); // at the first word of the end
    EXPECT_TRUE(Stories().IsQuestCleared("OLIVE_1"));
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 15 + 5 + 5);
    EXPECT_EQ(Goods(UserGoodsKind::Energy), energy + 5);
    EXPECT_THAT(RewardBlockBox::GetInstance("Main").GetBlockIDs(), testing::Contains("BREAD_04"));
}

// Another version's story, another device's progress, a board that nobody can read.
TEST_F(StoryPlayTest, WhatIsWrongWithOneCostsNothingElse) {
    auto& saves = SaveDataManager::Instance();
    Start(Saved({{"TOOL_01", {0, 0}}}));
    saves.SaveAll();
    // Kept to the end, where the town's board must still be the same text: no trouble with a story
    // may touch it.
    const auto town = saves.GetString(key);
    // The story in hand is unknown but the cleared one is good, and ALDER_1 has to survive the
    // loading.
    saves.SetString("CharacterStory", R"({"receivedQuestID": "GONE_1", "questClearList": ["ALDER_1"]})");
    Stories().Load();
    Enter("InGameCharacterStory");
    EXPECT_FALSE(std::exchange(log.errors, {}).empty());
    ASSERT_TRUE(UIManager::Instance()->IsOpenPopup()) << "he is told";
    UIManager::Instance()->ClosePopupAll();
    Steps(200);
    EXPECT_EQ(SceneManager::Instance()->CurrentScene(), "OutGame");
    EXPECT_TRUE(Stories().IsQuestCleared("ALDER_1"));

    ASSERT_TRUE(Stories().ReceiveQuest("MO_1"));
    Enter("InGameCharacterStory");
    Pass(2); // the server has another device's progress
    // The progress changes under an open board: the scene still shows MO_1 while the save now
    // names REED_1.
    saves.ReplaceAll({{key, *town}, {"CharacterStory", R"({"receivedQuestID": "REED_1"})"}}, 1);
    for (int i = 0; i < 10; ++i) {
        if (!GoOn()) Act();
        Pass(1);
    }
    EXPECT_FALSE(Stories().IsReceivedQuestPlayed()) << "he has heard Mo, not Reed";
    // Frees the hand, or OLIVE_1 could not be received next.
    Stories().GiveUpQuest();

    ASSERT_TRUE(Stories().ReceiveQuest("OLIVE_1"));
    Enter("InGameCharacterStory");
    // The size of the untouched board, to know a fresh one by later.
    const size_t blocks = Map().Blocks().size();
    while (!Stories().IsReceivedQuestPlayed()) GoOn(), Pass(1);
    ASSERT_TRUE(Stories().ClearMission("OLIVE_1_M1"));
    saves.SaveAll();
    // Leaves the story's scene before its board is spoiled, so that the next entry has to read the
    // bad text.
    Enter("InGame");
    saves.SetString("CharacterStory_Grid_MainInGame", "rubbish");
    Enter("InGameCharacterStory");
    EXPECT_FALSE(std::exchange(log.errors, {}).empty());
    EXPECT_EQ(Map().Blocks().size(), blocks) << "the board begins again, the story goes on";
    // The cleared mission is kept in the story's record, apart from the board, so losing the board
    // does not set it back to 0.
    EXPECT_EQ(Stories().GetReceivedQuest()->GetCurrentMissionIndex(), 1);
    EXPECT_EQ(saves.GetString(key), town);
}

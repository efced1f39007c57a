/*
 * Plays the quest story against a real board, from the first quest to the last, and checks its
 * saves and tables. A quest is received, its missions are cleared with blocks that leave the
 * board, then the quest itself is cleared; a finished day is cleared in the same way before the
 * next one opens. The tests lay blocks with Give or Start, take these steps and compare board,
 * goods and history, at times after StartAgain, which leaves only what was saved. Others watch the
 * window that shows the missions during the game.
 */
#include "game/town/quests/QuestManager.h"

#include "engine/ui/Button.h"
#include "game/blocks/components/GiftBlockComponents.h"
#include "game/blocks/components/SaleBlockComponent.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/LocalizationManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/town/quests/InGameHintTownModule.h"
#include "game/town/quests/InGameQuestWindow.h"
#include "game/town/workshops/BlockChangerManager.h"
#include "game/town/workshops/BlockCreaterManager.h"
#include "game/tutorial/TutorialPlayer.h"
#include "tests/game/board/BoardTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class QuestTest : public BoardTest {
protected:
    static QuestManager& Quests() { return QuestManager::Instance(); }

    // As the town does when the player comes home.
    static void ReceiveAll() {
        // The day goes first: the first quest of the next day has this dayID as its condition and
        // can't be received before.
        if (auto day = Quests().GetFinishedDay()) Quests().ClearQuest(day->dayID);
        for (auto quest : Quests().GetReceivableQuests()) EXPECT_TRUE(Quests().ReceiveQuest(quest->questID));
    }
    // On the nearest free cell.
    static void Give(const std::string& id) {
        if (id.empty()) return;
        auto cells = Map().FindEmptyGridPoints({0, 9}, 1);
        // A failed ASSERT leaves only Give, and not the test that called it.
        ASSERT_FALSE(cells.empty());
        ASSERT_TRUE(BlockFactory::CreateBlock(id, cells[0], BlockAddCause::None)) << id;
    }
};

// What even an unlucky player has for his quests.
class Supplies {
public:
    // Counted in blocks of the lowest level, of which it takes two for each one of the next.
    static int Count(const BlockInfo& block) { return 1 << std::max(0, block.level - 1); }
    // Kept by group and in blocks of level 1: one of level 3 adds 4 and may later go as two of
    // level 2. An id without a block adds nothing.
    void Add(const std::string& id) {
        if (auto block = BlockInfoManager::Instance().GetBlockInfo(id)) counts[block->groupID] += Count(*block);
    }

    // Asks the workshops first, then looks for a producer among the supplies, and only then draws
    // on the supplies themselves. The first two bring any number of the block, save for the
    // materials of a recipe.
    bool Take(const std::string& id) {
        const auto info = BlockInfoManager::Instance().GetBlockInfo(id);
        if (!info) return false;
        auto& wanted = *info;
        // True if the supplies amount to one such producer and it makes a block of the wanted
        // group at some level, since lower ones merge upwards. The "_0" after the group's name
        // keeps out groups whose names merely begin alike. The producer isn't used up.
        auto makesIt = [&](const BlockInfo& producer) {
            auto info = producer.FindComponentInfo<CreateBlockInfo>();
            return info && counts[producer.groupID] >= Count(producer) &&
                   std::ranges::any_of(info->jsonCreateBlockInfos,
                                       [&](auto& made) { return made.first.starts_with(wanted.groupID + "_0"); });
        };
        if (IsMadeInWorkshop(id)) return true;
        if (std::ranges::any_of(BlockInfoManager::Instance().GetBlockInfos(), makesIt)) return true;
        // Coming out at exactly 0 is still enough: 4 in stock pay for one of level 3.
        return (counts[wanted.groupID] -= Count(wanted)) >= 0;
    }

private:
    // By one that makes it by itself, or from things that the player can have.
    bool IsMadeInWorkshop(const std::string& id) {
        for (auto& creater : BlockCreaterManager::Instance().GetBlockCreaterInfos())
            if (creater.IsOpen() && creater.createBlockID == id) return true;
        // The first open recipe that fits decides. Its materials go through Take in turn, so they
        // may come from workshops too; the second is not touched if the first can't be had.
        auto& changers = BlockChangerManager::Instance();
        for (auto changer : changers.GetOpenChangers())
            for (auto recipe : changers.GetRecipeInfos(*changer))
                if (recipe->changeBlockID == id && recipe->IsUnlocked())
                    return Take(recipe->materialBlockID1) && Take(recipe->materialBlockID2);
        return false;
    }

    std::map<std::string, int> counts; // by group
};

TEST_F(QuestTest, AllQuestsCanBeFinishedOneAfterTheOther) {
    Start(Saved({}));
    Supplies supplies;
    // These blocks count as supplies but aren't laid on the board, which has to be empty after
    // each quest. Sealed ones are left out.
    for (auto& block : SavedBoard::Read(SavedBoard::StartText("MainInGame")).blocks)
        if (!block.Components.Data.contains("SealDecoBlockComponent")) supplies.Add(block.BlockID);

    while (!Quests().IsAllQuestCleared()) {
        ReceiveAll();
        auto quest = Quests().GetCurrentQuest();
        ASSERT_TRUE(quest);
        SCOPED_TRACE(quest->questID);
        for (auto& mission : quest->missionInfos) {
            EXPECT_FALSE(Quests().ClearQuest(quest->questID)) << "something is left to do";
            for (auto& id : {mission.conditionFirstBlockID, mission.conditionSecondBlockID}) {
                if (id.empty()) continue;
                // Asked before each block, so a mission for two is also refused with only the
                // first one there.
                EXPECT_FALSE(Quests().ClearMission(mission.missionID));
                EXPECT_TRUE(supplies.Take(id)) << "nothing makes " << id;
                Give(id);
            }
            EXPECT_TRUE(Quests().ClearMission(mission.missionID));
            // A mission can't be cleared, and so can't pay, a second time.
            EXPECT_FALSE(Quests().ClearMission(mission.missionID));
        }
        // Only what the missions asked for was laid, and it is all taken.
        EXPECT_THAT(Map().Blocks(), IsEmpty());
        EXPECT_TRUE(Quests().ClearQuest(quest->questID));
        for (auto& id : quest->jsonRewards.blockIDs) supplies.Add(id);
        Steps(1);
    }
    ReceiveAll();
    EXPECT_FALSE(Quests().GetCurrentQuest());
    EXPECT_EQ(Quests().GetCurrentDayNumber(), 22);
}

TEST_F(QuestTest, BlocksAndRewardsChangeHandsInOneStep) {
    Start(Saved({{"OXYGEN_02", {0, 0}}, {"OXYGEN_03", {1, 0}}}));
    ReceiveAll();
    const auto& [quest, coins] = std::pair(Quests().GetCurrentQuest(), Goods(UserGoodsKind::Coin));
    EXPECT_FALSE(Quests().ClearMission("M_001_02_1")) << "it isn't asked for yet";
    std::vector<std::string> told;
    Quests().onMissionClear.Add(nullptr, [&](auto& id) { told.push_back(id); });
    Quests().onQuestClear.Add(nullptr, [&](auto& id) { told.push_back(id); });
    EXPECT_TRUE(Quests().ClearMission("M_001_01_1"));
    // Nothing runs between clearing and starting anew, so block, mission and coins must all have
    // been saved within that call.
    StartAgain();
    // One cell must be empty for the joined text to be this single id: OXYGEN_02 is gone and the
    // other block untouched.
    EXPECT_EQ(At({0, 0}) + At({1, 0}), "OXYGEN_03");
    EXPECT_TRUE(Quests().IsMissionCleared("M_001_01_1"));
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 10);

    EXPECT_TRUE(Quests().ClearMission("M_001_01_2"));
    EXPECT_TRUE(Quests().ClearQuest("Q_001_01"));
    StartAgain();
    EXPECT_TRUE(Quests().IsQuestCleared("Q_001_01"));
    EXPECT_THAT(RewardBlockBox::GetInstance("Main").GetBlockIDs(), ElementsAre("GARDEN_BOX_01"));
}

// At the end of a day somebody taps at once on everything that has to do with quests, in both scenes, and the game is
// killed meanwhile.
TEST_F(QuestTest, HastyFingersGetEverythingOnce) {
    Random chance(Seed());
    // The numbers in the ids have a fixed width, so comparing them as text follows the story. The
    // span crosses the end of a day.
    const std::string first = "Q_001_23", last = "Q_002_01";
    Quests().Load();
    Quests().JumpTo(first);
    Quests().Save();
    std::multiset<std::string> had;
    Blocks blocks;
    for (auto& quest : Quests().GetQuestInfos())
        for (auto& mission : quest.missionInfos)
            for (auto& id : {mission.conditionFirstBlockID, mission.conditionSecondBlockID})
                if (!id.empty() && quest.questID >= first && quest.questID <= last) {
                    // Fills rows of seven: the ninth block, with 8 before it, lands in {1, 1}.
                    blocks.push_back({id, {int(blocks.size()) % 7, int(blocks.size()) / 7}});
                    had.insert(id);
                }
    Start(Saved(blocks));
    SaveDataManager::Instance().SaveAll();

    // What is gone from the board has been paid for, and the other way round.
    auto check = [&] {
        // The 100 is the amount expected before any reward; the rest is added up from what is
        // cleared.
        int coins = 100;
        auto left = had;
        auto addCoins = [&](const Rewards& rewards) {
            for (auto& [kind, count] : rewards.goods) coins += kind == UserGoodsKind::Coin ? count : 0;
        };
        for (auto& quest : Quests().GetQuestInfos()) {
            // JumpTo passed over these, and they neither paid nor took a block.
            if (quest.questID < first) continue;
            const bool isCleared = Quests().IsQuestCleared(quest.questID);
            if (isCleared) addCoins(quest.jsonRewards);
            for (auto& mission : quest.missionInfos) {
                // A cleared quest stands for all its missions, whose own entries may be gone by
                // then.
                if (!isCleared && !Quests().IsMissionCleared(mission.missionID)) continue;
                addCoins(mission.jsonRewards);
                // Erasing by iterator takes out one copy; erasing by value would drop all equal
                // ids.
                for (auto& id : {mission.conditionFirstBlockID, mission.conditionSecondBlockID})
                    if (!id.empty()) left.erase(left.find(id));
            }
        }
        EXPECT_EQ(Goods(UserGoodsKind::Coin), coins);
        for (auto& id : std::set(had.begin(), had.end()))
            EXPECT_EQ(BlockCountHelper::CountUsableBlocks(id), int(left.count(id))) << id;
    };
    for (int i = 0; !Quests().IsQuestCleared(last) && !HasFailure(); ++i) {
        ASSERT_LT(i, 5000);
        std::vector<Vec2> places; // first what leads on
        for (auto part : {"UIMissionItem_InGame", "Finish", "UIPopupQuest", "Neighbour", "GoInGame", "Skip"})
            for (auto button : world->root.AllBelow<Button>())
                if (button->object->Path().find(part) != std::string::npos)
                    places.push_back(Camera::MainView() * button->object->WorldCentre());
        if (places.empty()) GameManager::GetManager()->GoOutGame(); // nobody has asked for anything yet
        // Press and release use the same places, though the steps between them may have moved or
        // removed the button.
        for (auto phase : {Phase::Down, Phase::Up}) {
            // Finger 0 stays on the first place so that the story moves on, while the others
            // wander with i: with five places and i = 3 they go to 0, 3 and 1.
            for (int finger = 0; finger < 3 && !places.empty(); ++finger)
                Touch(phase, places[size_t(finger * i) % places.size()], finger);
            Steps(chance.Range(1, 12));
        }
        if (SceneManager::Instance()->IsSceneLoading()) continue;
        check();
        // About one round in forty goes on to start the game anew, and the saved state must then
        // balance as the running one did.
        if (chance.Range(0, 40) > 0) continue;
        StartAgain();
        check();
    }
}

TEST_F(QuestTest, TheSameBlockTwiceTakesTwo) {
    Start(Saved({{"TOOL_01", {0, 0}}}));
    const MissionInfo mission{"", "TOOL_01", "TOOL_01", {}};
    // One block can serve only one of the two wishes, so the first is met and the second isn't.
    EXPECT_EQ(Quests().HasBlocks(mission), std::pair(true, false));
    Give("TOOL_01");
    EXPECT_TRUE(Quests().IsClearReady(mission));
}

TEST_F(QuestTest, WhatCountsOnTheBoardCountsAtHome) {
    Start(Saved({}));
    auto& kinds = BlockInfoManager::Instance().GetBlockInfos();
    // The stride of 5 spreads the 60 blocks over the list of kinds. Every third gets a seal: the
    // bool below is the vector's length, 1 or 0.
    for (size_t i = 0; i < 60; ++i) {
        const std::vector sealed(i % 3 == 0, DecoType::Seal); // these don't count yet
        BlockFactory::CreateBlock(kinds[i * 5 % kinds.size()].blockID, {int(i) % 7, int(i) / 7}, BlockAddCause::None,
                                  sealed);
    }
    auto count = [&] {
        std::map<std::string, int> counts;
        for (auto& kind : kinds) counts[kind.blockID] = BlockCountHelper::CountUsableBlocks(kind.blockID);
        return counts;
    };
    const auto onBoard = count();
    GameManager::GetManager()->GoOutGame();
    for (int i = 0; i < 600 && !GameManager::GetManager()->IsHome(); ++i) Steps(1);
    EXPECT_EQ(count(), onBoard);
}

// A race takes the story's place on the washing line, with new wishes for old ones, and an event pays for each.
struct Race : MissionGiver {
    std::vector<MissionInfo> missions{{"R_01", "TOOL_01", "", {}}, {"R_02", "TOOL_02", "TOOL_02", {}}};
    size_t done = 0;
    // Each mission is offered twice: done 0 and 1 give R_01, 2 and 3 give R_02. It may be asked
    // only while done is below 4.
    std::vector<const MissionInfo*> GetOpenMissions() const override { return {&missions[done / 2]}; }
    void SetCleared(const MissionInfo&) override { ++done; }
};

TEST_F(QuestTest, TheWashingLineFollowsWhoeverHasHisTurn) {
    Race race;
    bool isOn = false;
    int points = 0;
    // Reads isOn at each call, so the race can begin while the game is running; without a guest
    // the story has its turn.
    MissionGiver::guest.SetForThisRun([&] { return isOn ? &race : nullptr; });
    MissionGiver::points.AddForThisRun([&](auto&) {
        return std::vector{MissionPoints{"Star", 3, [&] { points += 3; }, [] { return Vec2(); }}};
    });
    auto line = [this] { return world->root.GetBelow<InGameQuestWindow>(); };
    auto notes = [&] {
        std::vector<std::string> ids;
        for (auto item : line()->object->AllBelow<UIMissionItem>()) ids.push_back(item->Mission().missionID);
        return ids;
    };
    Start(Saved({{"TOOL_01", {0, 0}}}));
    ReceiveAll();
    WantedBlocks::changed();
    Steps(60);
    EXPECT_THAT(notes(), ElementsAre("M_001_01_1", "M_001_01_2"));

    isOn = true;
    Enter("InGame");
    Steps(60);
    EXPECT_THAT(notes(), ElementsAre("R_01"));
    EXPECT_FALSE(line()->Neighbour().Active());
    EXPECT_THAT(WantedBlocks::wishes("Main"), ElementsAre("TOOL_01"));
    // The first tap leaves R_01 on the line, as the race offers it twice; the second brings R_02.
    for (int times : {1, 2}) {
        line()->WaitsForTap()->GetBelow<Button>()->click();
        EXPECT_EQ(points, 3 * times);
        EXPECT_EQ(At({0, 0}), "");
        Steps(60);
        EXPECT_THAT(notes(), ElementsAre(times == 1 ? "R_01" : "R_02"));
        // A new block for the second tap on R_01. After that the board has none of the two TOOL_02
        // that R_02 wants, so nothing waits for a tap.
        if (times == 1) BlockFactory::CreateBlock("TOOL_01", {0, 0}, BlockAddCause::None);
        Steps(2);
    }
    EXPECT_FALSE(line()->WaitsForTap());
}

TEST_F(QuestTest, AGrantedWishGoesBesideTheNeighbourWhosePraiseCoversThatPlace) {
    Start(Saved({}));
    ReceiveAll();
    int column = 0;
    for (auto& id : MissionGiver::Current().GetWantedBlocks())
        BlockFactory::CreateBlock(id, {column++, 0}, BlockAddCause::None);
    Steps(60);
    auto notes = [this] { return world->root.GetBelow<InGameQuestWindow>()->object->AllBelow<UIMissionItem>(); };
    auto second = notes().at(1);
    second->object->GetBelow<Button>()->click();
    Steps(3);
    // The list starts beside the neighbour, so the granted note has moved from the second place to
    // the first.
    EXPECT_EQ(notes().at(0), second);
}

// A gift doesn't count before it is open, nor does what has just been sold.
TEST_F(QuestTest, WishesHearWhatCounts) {
    Start(Saved({}));
    ReceiveAll();
    WantedBlocks::changed();
    Steps(60);
    // The comma runs two steps first, so that the window has taken up the change before it is
    // asked.
    auto waits = [&] { return Steps(2), world->root.GetBelow<InGameQuestWindow>()->WaitsForTap(); };
    Block& gift = *BlockFactory::CreateBlock("OXYGEN_02", {0, 0}, BlockAddCause::None, {DecoType::Gift});
    gift.object->Get<GiftDecoBlockComponent>()->SetGiftDecoInfo({CountdownTimer(90), 1, false});
    EXPECT_FALSE(waits());
    // Opens the gift; the block itself stays and counts from now on.
    gift.object->Get<GiftDecoBlockComponent>()->DestroyNow();
    EXPECT_TRUE(waits());
    gift.object->Get<SaleBlockComponent>()->Sell();
    EXPECT_FALSE(waits());
}

TEST_F(QuestTest, AHandShowsWhatOnlyTheTownMakes) {
    Start(Saved({{"FURNITURE_06", {0, 0}}}));
    Quests().JumpTo("Q_005_07");
    Enter("InGame");
    Steps(60);
    auto& hint = *world->root.GetBelow<InGameHintTownModule>();
    EXPECT_TRUE(hint.CanPlay()) << "the smithy makes hinges";
    // No step runs before the next check, so CanPlay has to take the box into account at the
    // moment it is called.
    RewardBlockBox::GetInstance("Main").AddBlock("SMITHY_HINGE");
    EXPECT_FALSE(hint.CanPlay()) << "he has fetched one";
    RewardBlockBox::GetInstance("Main").TakeBlock();
    EXPECT_TRUE(hint.CanPlay());
    BlockFactory::CreateBlock("SMITHY_HINGE", {3, 3}, BlockAddCause::None);
    Steps(2);
    EXPECT_FALSE(hint.CanPlay());
}

TEST_F(QuestTest, ALessonEndsWhenAnotherPhonesStoryTakesOver) {
    TutorialManager::isTeaching.SetForThisRun([] { return true; });
    // In these texts state 0 marks a quest as received and state 1 as cleared.
    const std::string history = "Main_QuestHistorySaveData", received = R"("1":{"questID":"Q_001_01","state":0})";
    SaveDataManager::Instance().SetString(history, R"({"questHistory":{)" + received + R"(},"version":2})");
    Start(Saved({{"OXYGEN_01", {3, 4}}, {"OXYGEN_01", {4, 4}}}));
    Steps(100);
    ASSERT_TRUE(TutorialPlayer::IsPlaying());
    const std::string cleared = received + R"(,"2":{"questID":"Q_001_01","state":1})"; // and nobody has asked since
    // Changes the save under the running game, which has to notice by itself that the quest is
    // cleared.
    SaveDataManager::Instance().ReplaceAll({{history, R"({"questHistory":{)" + cleared + R"(},"version":2})"}}, 40);
    Steps(100);
    EXPECT_FALSE(TutorialPlayer::IsPlaying());
}

// The history of an earlier game, its cleared missions, and what they are now.
struct OldSave {
    // The first two are what is saved before Load, the last two what Save must write after it.
    const char *history, *missions, *now, *missionsNow;
};

TEST_F(QuestTest, EarlierHistoriesAreBroughtUpToDate) {
    // In the second case a cleared mission stands in the history: it moves to the list of
    // missions, and an id that is unknown goes. The third is of version 2 already and comes out as
    // it went in.
    for (
        auto& [history, missions, now, missionsNow] : {
            // Entries go by the number in their key, 10 after 2, and get new numbers without gaps.
            // The end of day D_001, which is absent here, is put between its last quest and the
            // next day's first; the mission of a cleared quest is dropped.
            OldSave{
                R"({"questHistory":{"1":{"questID":"Q_001_23","state":0},"2":{"questID":"Q_001_23","state":1},"10":{"questID":"Q_002_01","state":0}},"version":0})",
                R"(["M_001_23_1"])",
                R"({"questHistory":{"1":{"questID":"Q_001_23","state":0},"2":{"questID":"Q_001_23","state":1},"3":{"questID":"D_001","state":1},"4":{"questID":"Q_002_01","state":0}},"version":2})",
                "[]"},
            OldSave{
                R"({"questHistory":{"1":{"questID":"Q_001_01","state":0},"2":{"questID":"M_001_01_2","state":1},"3":{"questID":"GONE","state":1}},"version":1})",
                "[]", R"({"questHistory":{"1":{"questID":"Q_001_01","state":0}},"version":2})", R"(["M_001_01_2"])"},
            OldSave{R"({"questHistory":{"1":{"questID":"Q_001_01","state":0}},"version":2})", R"(["M_001_01_1"])",
                    R"({"questHistory":{"1":{"questID":"Q_001_01","state":0}},"version":2})", R"(["M_001_01_1"])"},
        }) {
        auto& saves = SaveDataManager::Instance();
        saves.SetString("Main_QuestHistorySaveData", history);
        saves.SetString("Main_MissionHistorySaveData", missions);
        Quests().Load();
        Quests().Save();
        EXPECT_EQ(saves.GetString("Main_QuestHistorySaveData"), now);
        EXPECT_EQ(saves.GetString("Main_MissionHistorySaveData"), missionsNow);
    }
}

TEST_F(QuestTest, ALostEntryEndsNoStory) {
    Quests().Load();
    Quests().JumpTo("Q_002_01");
    Quests().Save();
    auto& saves = SaveDataManager::Instance();
    std::string text = *saves.GetString("Main_QuestHistorySaveData");
    // One entry is no object any more and one has no id, while the text remains valid JSON.
    for (auto& [lost, left] : std::map<std::string, std::string>{{R"({"questID":"D_001","state":1})", "7"},
                                                                 {R"({"questID":"Q_001_05","state":0})", "{}"}}) {
        ASSERT_NE(text.find(lost), text.npos);
        text.replace(text.find(lost), lost.size(), left);
    }
    saves.SetString("Main_QuestHistorySaveData", text);
    Quests().Load();
    log.errors.clear();
    // Its entry for receiving is lost, but the one for clearing remains and is enough.
    EXPECT_TRUE(Quests().IsQuestReceived("Q_001_05")) << "he has done it";
    // The entry without an id must not pass for a quest.
    EXPECT_FALSE(Quests().IsQuestReceived(""));
    ReceiveAll();
    ASSERT_TRUE(Quests().GetCurrentQuest());
    EXPECT_EQ(Quests().GetCurrentQuest()->questID, "Q_002_01");

    // Nor does a history that is cut off, or gone.
    Quests().JumpTo("Q_003_02");
    Quests().Save();
    text = *saves.GetString("Main_QuestHistorySaveData");
    // Cutting off 9 characters only reaches into the version at the end, so all entries are still
    // there. With half the text or none of it he falls back to the first quest of his day, and no
    // farther.
    for (auto& [left, now] : std::map<std::string, std::string>{{text.substr(0, text.size() - 9), "Q_003_02"},
                                                                {text.substr(0, text.size() / 2), "Q_003_01"},
                                                                {"?", "Q_003_01"}}) {
        saves.SetString("Main_QuestHistorySaveData", left);
        Quests().Load();
        log.errors.clear();
        ReceiveAll();
        ASSERT_TRUE(Quests().GetCurrentQuest());
        EXPECT_EQ(Quests().GetCurrentQuest()->questID, now);
    }
}

// It comes first, and leaves what the player has brought for the one he was at.
TEST_F(QuestTest, ANewQuestInAnEarlierDayCostsNothing) {
    Quests().Load();
    Quests().JumpTo("Q_002_01");
    Quests().Save();
    auto& saves = SaveDataManager::Instance();
    const std::string history = "Main_QuestHistorySaveData", brought = R"(["M_002_01_1"])";
    Json json = Json::parse(*saves.GetString(history));
    auto& entries = json["questHistory"];
    // Takes out both entries of the quest, received and cleared. erase returns the next entry, so
    // only the other branch steps on.
    for (auto entry = entries.begin(); entry != entries.end();) // it wasn't there yet
        entry = entry.value()["questID"] == "Q_001_05" ? entries.erase(entry) : std::next(entry);
    Start(Saved({}));
    saves.SetString(history, json.dump());
    saves.SetString("Main_MissionHistorySaveData", brought);
    Quests().Load();
    ReceiveAll();
    ASSERT_EQ(Quests().GetCurrentQuest()->questID, "Q_001_05");
    for (auto& mission : Quests().GetCurrentQuest()->missionInfos) {
        Give(mission.conditionFirstBlockID);
        Give(mission.conditionSecondBlockID);
        EXPECT_TRUE(Quests().ClearMission(mission.missionID));
    }
    EXPECT_TRUE(Quests().ClearQuest("Q_001_05"));
    EXPECT_EQ(Quests().GetCurrentQuest()->questID, "Q_002_01");
    // Clearing a quest drops the missions of that quest alone, so this one is kept.
    EXPECT_EQ(saves.GetString("Main_MissionHistorySaveData"), brought);
}

// What the tables and texts of the story promise each other, and the places where they are shown.
TEST_F(QuestTest, TheStoryIsWhole) {
    BlockInfoManager::Instance().LoadTables({"BlockInfoExcel.Main"});
    LocalizationManager::Instance().LoadTextTables({"Common", "Quest"});
    // Keyed by the limit of letters, which stands for the kind of text: the same words may serve
    // as a quest's title and a mission's, but not for two quests.
    std::set<std::pair<size_t, std::string>> known; // nothing of a kind is said twice
    auto fits = [&](const std::string& key, size_t letters) {
        auto [found, text] = LocalizationManager::Instance().TryGetText(key);
        EXPECT_TRUE(found) << "no text " << key;
        EXPECT_LE(text.size(), letters) << key;
        EXPECT_TRUE(known.emplace(letters, text).second) << key << " has been said before";
    };
    std::map<std::string, int> steps; // of what stands in the town
    std::string before;
    // Runs through the table of quests alongside the days, so both must list them in the same
    // order.
    auto quest = Quests().GetQuestInfos().begin();
    for (auto& day : Quests().GetDayInfos()) {
        fits(day.dayID + "_title", 26);
        fits(day.LeafKey(), 26);
        for (auto& id : day.questIDs) {
            SCOPED_TRACE(id);
            ASSERT_EQ(quest->questID, id);
            EXPECT_EQ(quest->dayID, day.dayID);
            // exchange gives the id before and keeps this one for the next round; the very first
            // quest has no condition.
            EXPECT_EQ(quest->conditionQuestID, std::exchange(before, id)) << "there is one quest at a time";
            // Only looked up and not passed to fits, as a neighbour may come with several quests.
            EXPECT_TRUE(LocalizationManager::Instance().TryGetText(quest->NameKey()).first) << quest->characterID;
            fits(quest->TitleKey(), 24);
            fits(quest->InfoKey(), 90);
            fits(quest->characterTextKey, 70);
            EXPECT_FALSE(quest->missionInfos.empty());
            for (auto& mission : quest->missionInfos) {
                fits(mission.TitleKey(), 22);
                for (auto& id : {mission.conditionFirstBlockID, mission.conditionSecondBlockID})
                    EXPECT_TRUE(id.empty() || BlockInfoManager::Instance().GetBlockInfo(id)) << "no block " << id;
            }

            auto timeline = Quests().GetTimelineInfo(quest->clearTimelineID);
            ASSERT_TRUE(timeline) << "nothing becomes of it";
            // Each timeline takes an object one step further: 1 the first time it appears, then 2,
            // with none left out.
            for (auto& [object, step] : timeline->jsonStepInfos) EXPECT_EQ(step, ++steps[object]) << object;
            ++quest;
        }
        // The next day waits for this day to be cleared, not just for its last quest.
        before = day.dayID;
    }
    EXPECT_EQ(quest, Quests().GetQuestInfos().end());
}

} // namespace

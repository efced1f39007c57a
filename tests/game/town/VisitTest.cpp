/*
 * Plays whole visits to the town: a test typically puts the story at a quest, loads the scene and
 * lets frames pass until a film, a popup or a step of the schedule is there. The quests, the saves
 * and the scenes are shared singletons, so the story is set before the scene is loaded. After
 * Restart a test either begins anew with Start, or loads the scene alone to see what the saves
 * have kept. Many checks are about the order of the steps, or about films that are skipped, cut
 * off or repeated.
 */
#include "engine/animation/CameraRig.h"
#include "engine/animation/Library.h"
#include "engine/animation/TimeLine.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/StringValueStore.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/VisitSteps.h"
#include "game/economy/GoodsManager.h"
#include "game/events/notices/UIPopupDailyMission.h"
#include "game/server/Protocol.h"
#include "game/settings/OtherGames.h"
#include "game/stories/album/OutGameReplayManager.h"
#include "game/town/GoodsOrders.h"
#include "game/town/OtherGameNotice.h"
#include "game/town/OutGameManager.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/TownLand.h"
#include "game/town/films/FilmActor.h"
#include "game/town/films/FilmStage.h"
#include "game/town/films/TimelinePlayer.h"
#include "game/town/homes/AnimalObject.h"
#include "game/town/homes/HouseObject.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/quests/UIOutGameObjectQuestMark.h"
#include "game/town/quests/UIPopupDayComplete.h"
#include "game/town/quests/UIPopupQuestInfo.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/TargetAndUIPositionSync.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"
#include "game/ui/Unasked.h"
#include "tests/game/core/GameTest.h"

namespace {

class VisitTest : public GameTest {
protected:
    // The player comes home, at this point of the story.
    void Start(const std::string& quest) {
        QuestManager::Instance().Load();
        QuestManager::Instance().JumpTo(quest);
        QuestManager::Instance().Save();
        SceneManager::Instance()->SceneLoad("OutGame");
        Frames(0.1);
    }
    // In place of the true one, until this run ends.
    static void SetStep(const char* name, std::function<Routine()> step) {
        // at() throws for a name that isn't known, so a misspelt step ends the test and adds
        // nothing to the list. The true step goes into the closure and is put back at the end of
        // the run, not of the calling block.
        auto& current = VisitSteps::known.at(name);
        Run::AtEnd([&current, before = std::exchange(current, std::move(step))] { current = before; });
    }
    // What the server has said last time.
    static void Configure(const std::string& name, const Json& values) {
        AppConfigData config;
        config.Data[name] = values.dump();
        LocalPreferences::Instance().SetString("APP_CONFIG_AOS", ToText(config));
    }
    // In long frames, so that a whole story takes a moment.
    template <class Condition>
    bool Wait(double seconds, Condition condition) {
        // Seconds are those of the game: 5 of them are about fifty frames. The condition is asked
        // before each frame and once more at the end, so one that also does something, such as
        // skipping a film, does it again on the way out. A condition that holds at once lets no
        // frame pass.
        for (; seconds > 0 && !condition(); seconds -= 0.1) {
            FinishBackgroundWork();
            world->Frame(0.1);
        }
        return condition();
    }
    static UIManager& Ui() { return *UIManager::Instance(); }
    static TimelinePlayer& Films() { return *TimelinePlayer::Instance(); }
    static std::string Step() { return GameManager::GetManager()->Scheduler().RunningStep(); }
};

TEST_F(VisitTest, EveryFilmPlaysToItsEnd) {
    Start("Q_001_05");
    Wait(5, [] { return Step() == "none" || Ui().IsOpenPopup(); });
    for (auto& name : Library<Cutscene>::Names("cutscenes")) {
        // The day is cut out of the name: "Q_004_01_receive" gives "004" and so "D_004". A name of
        // fewer than two characters would make substr throw.
        const std::string dayID = "D_" + name.substr(2, 3);
        if (!QuestManager::Instance().GetDayInfo(dayID)) continue; // it isn't played in the town
        SCOPED_TRACE(name);
        QuestManager::Instance().JumpTo(dayID);
        TownLand::Instance()->SetLand();
        Films().StartRoutine(Films().Play(name));
        EXPECT_TRUE(Films().IsPlaying());
        // A film gets 20 seconds beyond its own length, and whatever is said in it is tapped on
        // once a frame, as no player is there to do so.
        EXPECT_TRUE(Wait(Cutscene::Find(name).duration + 20, [] {
            if (auto dialogue = UIDialog::Current()) dialogue->Next();
            return !Films().IsPlaying();
        }));
        Frames(0.1);
        EXPECT_THAT(world->root.AllBelow<FilmActor>(), testing::IsEmpty());
        EXPECT_THAT(log.errors, testing::IsEmpty());
    }
}

// The town keeps what stands still as it was drawn.
TEST_F(VisitTest, MereThingsAreSeenOnTheirWay) {
    Start("Q_001_05");
    auto stage = world->root.GetBelow<FilmStage>(true);
    SceneObject& bus = *stage->Actor("Bus").object;
    stage->Actor("Bus").Do("run 900 0");
    for (int i = 0; i < 5; ++i) {
        // If the count stood still while the bus moves, the town would go on showing the picture
        // it has kept.
        const uint32_t before = bus.Changes();
        Frames(0.02);
        EXPECT_NE(bus.Changes(), before);
    }
    stage->Clear();
}

TEST_F(VisitTest, ASkippedFilmLeavesTheTownAsTheStorySays) {
    Start("Q_001_23");
    Wait(5, [] { return Ui().IsOpenPopup(); });
    Ui().ClosePopupAll();
    Films().StartRoutine(Films().Play("nothing of that name"));
    EXPECT_FALSE(Films().IsPlaying());

    Films().StartRoutine(Films().Play("D_001_clear"));
    Frames(2);
    EXPECT_FALSE(Ui().GetSafeArea()->Active());
    // The second call comes while the film is already being skipped. It must do no harm, nor be
    // kept for the next film, which is started below.
    Films().Skip();
    Films().Skip();
    Frames(1);
    EXPECT_FALSE(Films().IsPlaying());
    EXPECT_TRUE(Ui().GetSafeArea()->Active());
    EXPECT_GT(Camera::Main()->object->Get<CameraRig>()->blend, 0);
    EXPECT_TRUE(OutGameObjectRegistry::Instance().Find("CHAR_REED")) << "he is at home again";

    // The next one isn't skipped with it.
    Films().StartRoutine(Films().Play("Q_001_21_clear"));
    Frames(0.5);
    EXPECT_TRUE(Films().IsPlaying());
}

TEST_F(VisitTest, AnotherDaysTownStaysThatThroughItsFilms) {
    Start("Q_005_01");
    Wait(5, [] { return Ui().IsOpenPopup() || Step() == "none"; });
    // How many graphics are below a thing serves as the measure of its step. This works for things
    // that show more or fewer parts from step to step, not for ones that merely move.
    auto step = [](const char* thing) {
        return OutGameObjectRegistry::Instance().Find(thing)->object->AllBelow<Graphic>().size();
    };
    const size_t today = step("EdensHouse");
    // With {} the town is set back to before what the story has told, without an argument to where
    // the story stands now. The two have to differ here, or the comparisons below would prove
    // nothing.
    TownLand::Instance()->SetLand({});
    const size_t before = step("EdensHouse"), mist = step("CraftLaneMist");
    EXPECT_NE(before, today);
    Films().StartRoutine(Films().Play("Q_001_01_clear"));
    Frames(0.1);
    Films().Skip();
    EXPECT_TRUE(Wait(2, [] { return !Films().IsPlaying(); }));
    EXPECT_TRUE(Films().WasSkipped());
    EXPECT_NE(step("EdensHouse"), before) << "what he has seen happen has happened";
    EXPECT_NE(step("EdensHouse"), today);

    Films().StartRoutine(Films().Play("Q_004_01_receive"));
    EXPECT_TRUE(Wait(20, [] { return !Films().IsPlaying(); }));
    EXPECT_LT(step("CraftLaneMist"), mist);
    TownLand::Instance()->SetLand({});
    EXPECT_EQ(step("CraftLaneMist"), mist) << "he wants to see it again";
    TownLand::Instance()->SetLand();
    EXPECT_EQ(step("EdensHouse"), today);
}

TEST_F(VisitTest, TheDiaryShowsTheHousesOfItsDay) {
    Start("Q_022_11");
    auto stands = [](HouseKind kind, const char* house) {
        auto plot = TownLand::Instance() ? HouseObject::Find(kind) : nullptr;
        return plot && plot->Shows(house);
    };
    EXPECT_TRUE(Wait(5, [&] { return stands(HouseKind::CAT, "CAT_CASTLE"); }));
    // Has to be set before the scene is loaded, since it names the quest whose day the diary
    // shows.
    OutGameReplayManager::questID = "Q_005_01";
    SceneManager::Instance()->SceneLoad("OutGameReplay");
    EXPECT_TRUE(Wait(5, [&] { return stands(HouseKind::CAT, "CAT_BASKET"); }));
    EXPECT_FALSE(stands(HouseKind::SEASON, "SEASON_GINGERBREAD"));
}

// Also if the player has just been given a house somewhere else.
TEST_F(VisitTest, WhoeverAsksIsInViewWhenHisWishOpens) {
    for (auto quest : {"Q_004_01", "Q_008_01", "Q_016_01", "Q_021_04"}) {
        SCOPED_TRACE(quest);
        Restart();
        OutGameManager::isQuestPopupOpen = true;
        Start(quest);
        ASSERT_TRUE(Wait(20, [] { return Ui().FindPopup<UIPopupQuestInfo>(); }));
        auto asker = OutGameObjectRegistry::Instance().Find(QuestManager::Instance().GetCurrentQuest()->characterID);
        const Vec2 way = asker->UIRoot().WorldPosition() - Camera::Main()->object->WorldPosition();
        EXPECT_LT(way.Length(), 2);
    }
}

// Whoever skips the film of a quest or of a day, or is cut off in the middle, has the reward once, and a town that is
// as the story's history says.
TEST_F(VisitTest, FilmsCanBeSkippedAndCutOffAtAnyMoment) {
    std::map<size_t, std::map<std::string, size_t>> towns; // how much there is to see of everything, by the history
    auto check = [&] {
        ASSERT_TRUE(Wait(2, [] {
            Films().Skip();
            return !Films().IsPlaying();
        }));
        auto& town = towns[QuestManager::Instance().GetHistoryTimelines().size()];
        for (auto thing : OutGameObjectRegistry::Instance().GetActiveObjects()) {
            if (thing->object->GetBelow<HouseObject>()) continue; // what stands there is up to the player
            const size_t seen = thing->object->AllBelow<Graphic>().size();
            // emplace keeps the number that is already there: the first visit sets it, and a later
            // one is compared with it. With 4 seen first and 5 afterwards, 4 is expected and the
            // check fails.
            EXPECT_EQ(town.emplace(thing->OutGameObjectID(), seen).first->second, seen) << thing->OutGameObjectID();
        }
    };
    auto coins = [] { return Goods(UserGoodsKind::Coin); };
    Random chance(Seed());
    for (int i = 0; i < 8; ++i) {
        SCOPED_TRACE(i);
        Restart();
        const bool isQuest = i % 2;
        Start(isQuest ? "Q_010_10" : "D_010");
        // For a day nothing is added to this, so its film must not change the coins; for a quest
        // the coins among its rewards come on top, once.
        int64_t expected = coins();
        if (isQuest) {
            auto& quest = *QuestManager::Instance().GetCurrentQuest();
            for (auto& goods : quest.jsonRewards.goods)
                if (goods.goodsType == UserGoodsKind::Coin) expected += goods.count;
            SaveDataManager::Instance().SetString("Main_MissionHistorySaveData", R"(["M_010_10_1", "M_010_10_2"])");
            QuestManager::Instance().Load();
            const Earned won = QuestManager::Instance().ClearQuest(quest.questID);
            ASSERT_TRUE(won);
            GameManager::GetManager<OutGameManager>()->QuestClear(quest, won);
        }
        ASSERT_TRUE(Wait(15, [] { return Films().IsPlaying(); })) << "once his new houses stand there";
        // A moment from 0 to 25 seconds; the point after the 10 keeps the tenths, so 37 gives 3.7
        // and not 3. Whether the film is over by then doesn't matter.
        Wait(chance.Range(0, 250) / 10., [] { return !Films().IsPlaying(); });
        // Visits 0, 1, 4 and 5 skip to the end before the restart, while 2, 3, 6 and 7 are cut off
        // where they are. Even ones are days and odd ones quests, so both kinds meet both fates.
        if (i % 4 < 2) check();
        // Start isn't used after this, as its jump would overwrite the story that the saves have
        // to bring back.
        Restart();
        SceneManager::Instance()->SceneLoad("OutGame");
        Frames(0.1);
        EXPECT_EQ(coins(), expected);
        check();
    }
}

// He has just tapped the cat's house when a film takes it away.
TEST_F(VisitTest, TheCatsHouseGoesOnAfterAFilm) {
    Start("Q_012_05");
    Wait(5, [] { return Ui().IsOpenPopup(); });
    Ui().ClosePopupAll();
    Ref<HouseObject> house = HouseObject::Find(HouseKind::CAT);
    house->OnClick();
    Frames(0.3);
    EXPECT_TRUE(house->object->FindActive("Eye"));
    Films().StartRoutine(Films().Play("D_012_clear"));
    Frames(1);
    EXPECT_FALSE(house->object->ActiveInTree());
    Films().Skip();
    EXPECT_TRUE(Wait(2, [] { return !Films().IsPlaying(); }));
    EXPECT_FALSE(house->object->FindActive("Eye")) << "the player sees the town again";
    // The pass changes after the film, so the cushion shows that the house still looks after
    // itself once it has been hidden and shown again.
    AnimalObject::passStatus.SetForThisRun([] { return PassCatStatus::PURCHASE_PASS; });
    Frames(1.1);
    EXPECT_TRUE(house->object->FindActive("Pos")->Child(0)->ChildCount()) << "her cushion comes";
}

// It takes her a while. Steps that show nothing for so long don't hold up the others.
TEST_F(VisitTest, NothingElseComesWhileTheCatTriesANewHouse) {
    Start("Q_022_09");
    ASSERT_TRUE(Wait(20, [] { return Step() == "BaseHouses"; }));
    EXPECT_TRUE(Wait(5, [] { return HouseObject::Find(HouseKind::CAT)->Shows("CAT_CASTLE"); }));
    EXPECT_FALSE(Unasked::IsFree());
}

TEST_F(VisitTest, TheCatThinksOneThoughtAfterTheOther) {
    Start("Q_012_05");
    Wait(5, [] { return Ui().IsOpenPopup(); });
    Ui().ClosePopupAll();
    auto thought = [] { return OutGameObjectUIRoot::Instance()->object->FindActive("Thought"); };
    ASSERT_TRUE(Wait(60, thought));
    Wait(1, [] { return false; });
    AnimalObject::Find(AnimalKind::CAT)->ThinkOfHouses();
    const Ref house = thought();
    // Five seconds have to pass with the thought still there, and it has to be gone within two
    // more. Had it shared the time of the one before, which was a second old already, it would go
    // too soon.
    EXPECT_FALSE(Wait(5, [&] { return !house; })) << "the one before took it along";
    EXPECT_TRUE(Wait(2, [&] { return !house; }));
}

TEST_F(VisitTest, EverybodyLiftsHisOwnBan) {
    Start("Q_001_05");
    auto cover = Ui().object->Find("InputBan");
    {
        // A ban lasts as long as its object. The brief one ends at its brace while the lasting one
        // still stands, so the cover must stay; a plain switch would have lifted it there.
        InputBan lasting;
        { InputBan brief; }
        EXPECT_TRUE(cover->Active());
    }
    EXPECT_FALSE(cover->Active());
}

// Whoever comes home after the last wish of a day sees its end, and is then asked for the next one, but sold nothing. A
// step that fails holds up nobody.
TEST_F(VisitTest, NewsComeInTheirOrder) {
    std::string asked;
    SetStep("Ranking", [&asked]() -> Routine {
        asked = QuestManager::Instance().GetCurrentQuest()->questID;
        throw std::runtime_error("no league today");
        // Never reached, but it makes the lambda a coroutine, so that the throw happens inside a
        // routine and not in a plain call.
        co_return;
    });
    Unasked::isWanted.SetForThisRun([] { return true; });
    SystemUserSetting::Instance().SetReviewComplete(true); // or he'd be asked for a word first
    Start("D_001");
    EXPECT_TRUE(Wait(5, [] { return Films().IsPlaying(); }));
    EXPECT_TRUE(QuestManager::Instance().IsQuestCleared("D_001")) << "so that nobody sees it twice";
    EXPECT_TRUE(Wait(30, [] { return Ui().FindPopup<UIPopupDayComplete>(); }));
    // Ranking hasn't run yet when the end of the day is on show. By the time it does, the next
    // wish must be the current one, which the check for Q_002_01 sees.
    EXPECT_EQ(asked, "");
    EXPECT_TRUE(Wait(15, [] { return Ui().FindPopup<UIPopupQuestInfo>(); })) << "no offer comes first";
    EXPECT_EQ(asked, "Q_002_01");
    EXPECT_THAT(log.errors, testing::ElementsAre(testing::HasSubstr("no league today")));
    log.errors.clear();
}

static void ComeHomeWithAll() {
    // These are the missions of Q_010_10, so the caller has to have put the story there. Load
    // reads them back before the scene is loaded.
    SaveDataManager::Instance().SetString("Main_MissionHistorySaveData", R"(["M_010_10_1", "M_010_10_2"])");
    QuestManager::Instance().Load();
    SceneManager::Instance()->SceneLoad("OutGame");
}

TEST_F(VisitTest, WhoSaidOnTheBoardThatHeIsDoneNeedntSayItAgain) {
    Start("Q_010_10");
    OutGameManager::isQuestPopupOpen = true; // the neighbour's sign leads to the wishes
    ComeHomeWithAll();
    EXPECT_TRUE(Wait(15, [] { return Films().IsPlaying(); }));
    EXPECT_TRUE(QuestManager::Instance().IsQuestCleared("Q_010_10"));
}

TEST_F(VisitTest, WhoHasAllThatWasWishedForHandsItInFirst) {
    Unasked::isWanted.SetForThisRun([] { return true; });
    Start("Q_010_10");
    ComeHomeWithAll();
    Frames(0.1);
    EXPECT_TRUE(Wait(15, [] { return Ui().IsOpenPopup(); }));
    EXPECT_TRUE(Ui().FindPopup<UIPopupQuestInfo>()) << "the day's calendar can wait";
    Ui().ClosePopupAll();
    EXPECT_TRUE(Wait(15, [] { return Ui().IsOpenPopup(); }));
    EXPECT_FALSE(Ui().FindPopup<UIPopupQuestInfo>()) << "he has seen it";

    // Quick fingers open it by themselves, and what comes of it isn't interrupted.
    SceneManager::Instance()->SceneLoad("OutGame");
    // The frames let the loading begin; asked too early, IsSceneLoading might still be false and
    // the wait would end at once.
    Frames(0.1);
    ASSERT_TRUE(Wait(15, [] { return !SceneManager::Instance()->IsSceneLoading(); }));
    GameManager::GetManager<OutGameManager>()->OpenPopupQuestInfo();
    Frames(3);
    // The player was quicker than the schedule, which has had three seconds to open the same
    // popup; there must still be one.
    EXPECT_EQ(Ui().object->AllBelow<UIPopupQuestInfo>().size(), 1u);
    Ui().FindPopup<UIPopupQuestInfo>()->object->Find("Panel/Body/Quest/Finish/Button")->Get<Button>()->click();
    // Stops at whichever comes first, so the next line shows that the film came before the daily
    // missions.
    EXPECT_TRUE(Wait(15, [] { return Films().IsPlaying() || Ui().FindPopup<UIPopupDailyMission>(); }));
    EXPECT_TRUE(Films().IsPlaying());
}

// Such as the race: there would be no place for the story's wishes on the washing line.
TEST_F(VisitTest, NobodyNewAsksWhileAGuestHasHisTurn) {
    bool isOn = true;
    // isOn is captured by reference, so clearing it below ends the guest's turn in the middle of
    // the visit. Until then the popup opens without a current quest.
    MissionGiver::guest.SetForThisRun([&]() -> MissionGiver* { return isOn ? &QuestManager::Instance() : nullptr; });
    SceneManager::Instance()->SceneLoad("OutGame");
    EXPECT_TRUE(Wait(15, [] { return Ui().FindPopup<UIPopupQuestInfo>(); }));
    EXPECT_FALSE(QuestManager::Instance().GetCurrentQuest());
    isOn = false;
    Ui().ClosePopupAll();
    GameManager::GetManager<OutGameManager>()->SceneStartScheduleCheck();
    EXPECT_TRUE(Wait(15, [] { return QuestManager::Instance().GetCurrentQuest() != nullptr; }));
}

TEST_F(VisitTest, EveryStepHasItsPlaceOnce) {
    auto all = VisitSteps::arrival;
    // The two lists are joined and compared with the known names in any order: a step in both
    // lists would be there twice, one in neither would be missing, and both fail.
    all.insert(all.end(), VisitSteps::news.begin(), VisitSteps::news.end());
    std::vector<std::string> known;
    for (auto& [name, step] : VisitSteps::known) known.push_back(name);
    EXPECT_THAT(all, testing::UnorderedElementsAreArray(known));
}

TEST_F(VisitTest, NobodyWaitsForAStepThatWaitsForTheServer) {
    Start("Q_001_03");
    for (auto name : {"Mail", "Ranking"}) { // behind the cover, and when the town can be seen
        // The steps stay replaced until the run ends, so in the second round Mail still hangs
        // while Ranking does too.
        SetStep(name, []() -> Routine { co_await Until([] { return false; }); });
        GameManager::GetManager()->GoOutGame();
        Frames(1.5);
        EXPECT_TRUE(Wait(20, [] { return Ui().FindPopup<UIPopupQuestInfo>(); })) << name;
    }
}

TEST_F(VisitTest, ADaysFilmThatWasCutShortComesAgain) {
    auto seesTheDayEnd = [&] {
        // A film alone isn't enough: it counts if the step running at that moment is the one for
        // the day's end.
        Wait(15, [] { return Films().IsPlaying() || Step() == "none"; });
        return Step() == "DayClear";
    };
    auto comeAgain = [&] {
        Restart();
        SceneManager::Instance()->SceneLoad("OutGame");
        Frames(0.1);
    };
    // The first visit is cut off once the film has begun, so the second sees it again. That one is
    // skipped as far as the day's popup, and from then on the third must not show it.
    for (auto day : {"D_001", "D_022"}) {
        SCOPED_TRACE(day);
        Restart();
        Start(day);
        EXPECT_TRUE(seesTheDayEnd());
        comeAgain();
        EXPECT_TRUE(seesTheDayEnd());
        Frames(0.5);
        Films().Skip();
        EXPECT_TRUE(Wait(5, [] { return Ui().FindPopup<UIPopupDayComplete>(); }));
        comeAgain();
        EXPECT_FALSE(seesTheDayEnd());
    }
}

TEST_F(VisitTest, NewVersionsAreOfferedOnceAndThoseTooOldGoNoFurther) {
    auto start = [&](const std::string& version, const std::string& forceVersion) {
        Restart();
        Configure("AppInfo", {{"version", version}, {"forceVersion", forceVersion}});
        SystemUserSetting::Instance().Load();
        Start("Q_002_05");
        Wait(10, [] { return Step() == "none" || Ui().FindPopup<UIPopupSystem>(); });
        return Step();
    };
    // 0.1.0 brings no offer, 99.1 is offered once although the game restarts in between, and with
    // 99.1 as forceVersion too the question comes again in spite of that.
    EXPECT_EQ(start("0.1.0", "0.0.1"), "none");
    EXPECT_EQ(start("99.1", "0.0.1"), "AppUpdate");
    EXPECT_EQ(start("99.1", "0.0.1"), "none") << "he knows";
    EXPECT_EQ(start("99.1", "99.1"), "AppUpdate");
    Ui().ClosePopupAll();
    EXPECT_TRUE(Wait(5, [] { return Ui().FindPopup<UIPopupSystem>(); })) << "there is no way past it";
}

TEST_F(VisitTest, OtherGamesAreNewUntilThePlayerHasLooked) {
    auto isNew = [&](int newest) {
        Restart();
        Configure("AppEtcInfo", {{"OtherGamePopup", true}, {"NewIndex", newest}});
        Start("Q_005_01");
        Wait(5, [] { return Step() == "none"; });
        SceneObject& notice = *world->root.AllBelow<OtherGameNotice>().at(0)->object;
        const bool result = notice.Find("New")->Active();
        notice.Get<Button>()->click();
        EXPECT_TRUE(Ui().FindPopup<UIPopupOtherGame>());
        EXPECT_FALSE(notice.Find("New")->Active());
        SceneObject& wish = *world->root.AllBelow<UIOutGameObjectQuestMark>().at(0)->object;
        auto place = [](SceneObject& mark) { return mark.Get<TargetAndUIPositionSync>()->Target(); };
        // Both targets are put in one place, so the two marks would cover each other; more than
        // the notice's own width has to lie between them afterwards.
        place(wish)->SetWorldPosition(place(notice)->WorldPosition());
        Frames(0.1);
        EXPECT_GT(std::abs(notice.position.x - wish.position.x), notice.RectSize().x) << "it steps aside";
        LocalPreferences::Instance().Commit();
        return result;
    };
    EXPECT_TRUE(isNew(1));
    EXPECT_FALSE(isNew(1));
    EXPECT_TRUE(isNew(2));
    // An index that isn't a number: 3 would be newer than the 2 seen last, but with nothing to
    // compare it with, nothing is announced as new.
    StringValueStore::Instance().SetString("OtherGameIndex", "two");
    LocalPreferences::Instance().Commit();
    EXPECT_FALSE(isNew(3));
}

TEST_F(VisitTest, TheMakersGiveGoodsAndTakeNoMoreThanThereIs) {
    auto& goods = GoodsManager::Instance();
    goods.SetGoods(UserGoodsKind::Energy, 10);
    goods.SetGoods(UserGoodsKind::Coin, 10);
    goods.SetGoods(UserGoodsKind::Memo, 10);
    auto order = [](UserGoodsKind kind, int count) { return GameRewardItem{int(kind), int(kind), "", count}; };
    for (int i = 0; i < 2; i++) // the server says it again
        GoodsOrders::Apply(
            {order(UserGoodsKind::Energy, 5), order(UserGoodsKind::Coin, -30), order(UserGoodsKind::Memo, 5)});
    // The second time changes nothing, so Energy is 10 + 5 and not 20. Coins stop at 0 where 10 -
    // 30 would be -20, and Memo is a kind that isn't given this way.
    EXPECT_EQ(goods.GetGoods(UserGoodsKind::Energy), 15);
    EXPECT_EQ(goods.GetGoods(UserGoodsKind::Coin), 0);
    EXPECT_EQ(goods.GetGoods(UserGoodsKind::Memo), 10);
}

} // namespace

/*
 * Plays the weekly race against a test server that can be slow, fail, drop answers or forget a
 * player, and checks that notes and prizes count exactly once. Notes go from the goods into a
 * saved list of named entries, and from there to the server, which remembers the names it has
 * counted. The first tests share one folder between phone and server and replace or reopen the
 * phone's part. The later ones do without the server: they write a race into the save and start a
 * board on it.
 */
#include "engine/base/Random.h"
#include "game/core/IntroGameManager.h"
#include "game/events/race/RankingManager.h"
#include "game/platform/RewardVideo.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/quests/UIMissionItem.h"
#include "tests/game/board/BoardTest.h"
#include "tests/game/server/ServerTest.h"

namespace {

// Somebody who knows the end of the story, on a Monday after noon.
class RaceTest : public ServerTest {
protected:
    RaceTest() {
        now = DateTime::Of(2026, 3, 2, 13, 0, 0, DateTime::Kind::Utc);
        Play();
    }
    // Has to follow every Reopen before the race goes on. The modules are loaded before the jump
    // to the end of the story, and the events are looked at last, when the login and the loaded
    // race are there.
    void Play() {
        Login();
        for (ISaveLoad* module :
             std::initializer_list<ISaveLoad*>{&QuestManager::Instance(), &GoodsManager::Instance(), &Race()})
            module->Load();
        QuestManager::Instance().JumpTo("the end");
        scene->StartRoutine(RankingManager::KeepInTouch());
        Frames(2);
        LiveEvent::LookAtAll();
    }
    void Join() {
        // A failed ASSERT leaves just this helper, not the test that called it.
        ASSERT_TRUE(Race().IsOn());
        EXPECT_TRUE(Wait(Network().SetNickName(Race().RankingInfo().round, "Poppy", 3)));
        Race().Join("Poppy", 3);
        Frames(3);
    }
    static RankingManager& Race() { return RankingManager::Instance(); }
    static void Gain(int notes) { GoodsManager::Instance().AddGoods(UserGoodsKind::Memo, notes); }
    // What the phone has saved, without the server's own.
    std::map<std::filesystem::path, std::string> Saved() const {
        std::map<std::filesystem::path, std::string> saved;
        // The server keeps its database in the same folder. It is left out because a second phone
        // has its own save but talks to the same server.
        for (auto& file : std::filesystem::directory_iterator(folder))
            if (!file.path().filename().string().starts_with("server")) saved[file] = Content::ReadText(file);
        return saved;
    }
    // Another phone on the same account.
    void GoOnFrom(const std::map<std::filesystem::path, std::string>& saved) {
        Restart();
        // The files are written between Restart and Open, so the new phone reads them as its own.
        // The stream is closed at the end of each round, so the text is on disk by then.
        for (auto& [file, text] : saved) std::ofstream(file) << text;
        Open();
        Play();
    }
    void Turn(double days) {
        // The first look notices the new time, the frames give the server time to answer, and the
        // second look uses the answer. Days may be negative or a fraction: 6.95 from the start is
        // Monday 9 March, 11:48, when the race is over.
        now += TimeSpan::FromDays(days);
        LiveEvent::LookAtAll();
        Frames(40);
        LiveEvent::LookAtAll();
    }
    int Total() {
        // Takes away the faults and waits long enough for unsent notes to be sent again. The
        // number comes from the server, not from the phone.
        Rules("{}");
        if (!Network().IsOnline()) Login();
        Frames(65);
        return Wait(Network().GetRankBoardGroup(Race().RankingInfo().round, false)).notify->UserRank->Total;
    }
};

// The request, its answer, the game or the server get lost. WILD=1000 build/unit --gtest_filter=Race* does it for
// longer.
TEST_F(RaceTest, EachNoteCountsOnceWhateverGetsLost) {
    Join();
    Random chance{Seed()};
    int sum = 0;
    // Stops at the first failure, so that the trace names the round that caused it.
    for (int i = Number("WILD", 30); i > 0 && !HasFailure(); --i) {
        // 0 to 2 choose a fault, 4 kills the game, and the other numbers let the round pass
        // undisturbed.
        const int notes = chance.Range(1, 20), what = chance.Range(0, 6);
        SCOPED_TRACE(fmt::format("{}, {} to go", what, i));
        Gain(notes);
        sum += notes;
        const char* faults[] = {R"("status": 503)", R"("lost": true)", R"("body": "rubbish")"};
        // Doubled braces become single ones. With 1 the text is {"faults": {"": {"lost": true,
        // "times": 2}}}.
        if (what < 3) Rules(fmt::format(R"({{"faults": {{"": {{{}, "times": 2}}}}}})", faults[what]));
        // Saved before anything can go wrong, so the notes belong to the sum even if the game is
        // killed before they are sent.
        SaveDataManager::Instance().SaveAll();
        // Waits between 0 and 4 in tenths, so that a kill can come before, during or after a
        // request.
        Frames(float(chance.Range(0, 40)) / 10);
        if (what == 4) Reopen(), Play();
    }
    EXPECT_EQ(Total(), sum);
    EXPECT_EQ(Race().TotalPoint(), sum);
}

// Both play on one account, while the server fails at random and each puts the other one out at any moment.
TEST_F(RaceTest, TwoPhonesCountEachNoteOnce) {
    Join();
    ASSERT_TRUE(Sync());
    // Both phones start from this one synced state, each in its own folder, and drift apart from
    // there.
    const auto both = Saved();
    for (std::string each : {"old", "new"}) {
        std::filesystem::create_directories(folder / each);
        for (auto& [file, text] : both) std::ofstream(folder / each / file.filename()) << text;
    }
    Random chance{Seed()};
    std::string phone = "old";
    auto take = [&](const std::string& which) {
        Take(phone = which);
        Play();
    };
    take(phone);
    // A reference to the function, not to the manager, so each saves() asks for the instance anew
    // after the phones have changed places.
    auto& saves = SaveDataManager::Instance;
    std::map<std::string, int> gained; // the notes of each name
    for (int i = Number("WILD", 30); i > 0 && !HasFailure(); --i) {
        const int what = chance.Range(0, 9);
        SCOPED_TRACE(fmt::format("{} phone, {}, {} to go", phone, what, i));
        const int notes = chance.Range(1, 20);
        // Notes, the race's list and the witness are saved as one. If a save holds a name in
        // Witness, it also holds the notes of that name, and the two can't part when one phone
        // takes over the state of the other.
        saves().SaveTogether([&] {
            Gain(notes);
            Race().Save();
            const Json unsent = ParseJson(saves().GetString("RankingPoints").value());
            const std::string name = unsent.back().at("name");
            // Sets the number and doesn't add to it, so it relies on each Gain getting an entry
            // with a new name at the end of the list.
            gained[name] = notes;
            saves().SetString("Witness", saves().GetString("Witness").value_or("") + name + " ");
        });
        const char* faults[] = {R"("status": 503)", R"("lost": true)", R"("body": "rubbish")"};
        if (what < 3) Rules(fmt::format(R"({{"faults": {{"": {{{}, "times": 2}}}}}})", faults[what]));
        if (what == 3) saves().SaveAllAndSync();
        // Makes the server forget this phone's access, as if the other one had just logged in.
        if (what == 4) Database(folder / "server.sqlite").Run("UPDATE accounts SET access = 'of the other one'");
        Frames(float(chance.Range(0, 40)) / 10);
        AnswerAll(chance);
        // 7 and above change phones. If the race is not running afterwards, the same phone is
        // started once more so that the next round has something to gain for.
        if (what > 6) take(phone == "old" ? "new" : "old");
        if (!Race().IsPlaying()) take(phone);
    }
    const int total = Total();
    int sum = 0;
    std::set<std::string> counted;
    for (auto& row : Database(folder / "server.sqlite").Run("SELECT name FROM counted_points")) {
        counted.insert(row[0]);
        // Adds up what the server says it has counted. A name that was never handed out would
        // throw here, and one counted twice would make the total too large.
        sum += gained.at(row[0]);
    }
    EXPECT_EQ(total, sum);
    EXPECT_EQ(Race().TotalPoint(), sum);
    std::istringstream kept(saves().GetString("Witness").value());
    // Names that were given up together with a phone's state are missing in the witness. Those
    // still in it must have reached the server.
    for (std::string name; kept >> name;) EXPECT_TRUE(counted.contains(name)) << name << " got lost";
}

TEST_F(RaceTest, ItsPrizeComesOnceAndWaitsForTheServer) {
    Join();
    Gain(30);
    Frames(3);
    BeLate(100);
    now += TimeSpan::FromDays(6.95);
    LiveEvent::LookAtAll();
    EXPECT_FALSE(Race().IsPlaying());
    EXPECT_EQ(Goods(UserGoodsKind::Energy), 130) << "his own shelf needs nobody";
    Frames(20);
    // The server is too late with its answer, so there is no result yet, although the energy from
    // his own shelf has been paid.
    EXPECT_EQ(Race().Result(), nullptr);
    SaveDataManager::Instance().SaveAll();
    Reopen();
    BeLate(0);
    now += TimeSpan::FromDays(30);
    Play();
    Frames(5);
    ASSERT_NE(Race().Result(), nullptr);
    EXPECT_EQ(Race().Result()->total, 30);
    EXPECT_EQ(Race().Result()->shelf.size(), 2u) << "he sees what he got of it";
    EXPECT_GT(Race().Result()->place, 3);
    std::string told;
    AppEventLog::sent.Add(scene, [&](auto& event, auto&, auto& prize) {
        if (event == "RankingEnd") told = ToText(Json(prize));
    });
    // The event reports the rank counted from 0, the result counts places from 1: twelfth place is
    // told as 11.
    const std::string place = std::to_string(Race().Result()->place - 1);
    EXPECT_TRUE(Race().RecieveReward());
    EXPECT_EQ(told, R"({"Energy":"40","rank":")" + place + R"("})");
    EXPECT_FALSE(Race().RecieveReward());
    Reopen();
    Play();
    EXPECT_FALSE(Race().RecieveReward());
    EXPECT_EQ(Race().BestPoint(), 30);
    // 36.95 days have passed, so this goes back to 3.95 days after the start, into the week whose
    // prize has been fetched.
    Turn(-33);
    EXPECT_FALSE(Race().IsOn()) << "once is once, whatever the clock says";
}

TEST_F(RaceTest, AFilmForOtherWishesHoldsUntilTheyAreThere) {
    RewardVideo::sign.SetForThisRun([] { return "Film"; });
    Join();
    Race().PayReset();
    Turn(6.95); // it ended during the film
    // The race is over, so there are no wishes to change. The call must not use up the film that
    // was watched; it is kept for the next race.
    Race().ResetMission();
    EXPECT_EQ(Race().ResetsLeft(), 3);
    // 3.6 hours later it is 15:24 on Monday and the next race can be joined.
    Turn(0.15);
    Join();
    EXPECT_FALSE(Race().NeedsFilm());
    const auto before = Race().RankingInfo().missions;
    Race().ResetMission();
    EXPECT_NE(Race().RankingInfo().missions, before);
    EXPECT_TRUE(Race().NeedsFilm());
}

// Notes on the board count, too, and the title doesn't know of them.
TEST_F(RaceTest, ItDoesntEndBeforeThePlayerIsInTheTown) {
    Join();
    SaveDataManager::Instance().SaveAll();
    now += TimeSpan::FromDays(6.95);
    Reopen();
    // Only the title runs here, without Play. The time is up, but the race must wait until the
    // game has been entered.
    world->root.AddChild("title").Add<IntroGameManager>();
    Frames(3);
    EXPECT_TRUE(Race().IsPlaying());
    Reopen();
    Play();
    EXPECT_FALSE(Race().IsPlaying());
}

TEST_F(RaceTest, AnotherPhoneGoesOnFromWhatWasSavedBefore) {
    Join();
    Gain(5);
    SaveDataManager::Instance().SaveAll();
    const auto saved = Saved();
    Gain(7);
    Frames(5);
    GoOnFrom(saved);
    Gain(3);
    // The old save holds the 5 as unsent, so they may reach the server twice, and it knows nothing
    // of the 7. The names keep the 5 from counting again, and the 7 are already on the server.
    EXPECT_EQ(Total(), 5 + 7 + 3);
}

TEST_F(RaceTest, TwoPhonesGetOnePrize) {
    Join();
    Gain(50);
    Frames(3);
    Turn(6.95);
    ASSERT_NE(Race().Result(), nullptr);
    ASSERT_TRUE(Sync());
    const auto first = Saved();
    GoOnFrom(first);
    Touch();
    EXPECT_TRUE(Race().RecieveReward());
    ASSERT_TRUE(Sync());
    const int energy = Goods(UserGoodsKind::Energy);
    // Goes back to the save in which the prize still waits, while the server has the newer one in
    // which it was fetched.
    GoOnFrom(first);
    Frames(5);
    Random chance(1);
    AnswerAll(chance); // the other phone has come further
    Play();
    EXPECT_EQ(Race().Result(), nullptr);
    EXPECT_FALSE(Race().RecieveReward());
    EXPECT_EQ(Goods(UserGoodsKind::Energy), energy);
}

TEST_F(RaceTest, AClockThatWasAheadCostsNothing) {
    Join();
    Gain(50);
    Frames(3);
    // Just over, a full week and more than a year ahead: when the clock is back, the race must run
    // on without a result, even after a restart.
    for (double days : {6.95, 7., 400.}) {
        Turn(days);
        EXPECT_FALSE(Race().IsPlaying());
        Turn(-days);
        Reopen();
        Play();
        Turn(0);
        EXPECT_TRUE(Race().IsPlaying()) << days;
        EXPECT_EQ(Race().Result(), nullptr);
    }
    EXPECT_EQ(Total(), 50);
}

TEST_F(RaceTest, AServerThatHasLostHimCostsNothing) {
    Join();
    Gain(50);
    Frames(3);
    auto lose = [this] {
        // Removes both the player and the names of his counted notes, so the server would accept
        // the same notes again.
        for (std::string table : {"racers", "counted_points"})
            Database(folder / "server.sqlite").Run("DELETE FROM " + table);
    };
    auto lookAtOthers = [] { Race().Open()->Close(); };
    lose();
    lookAtOthers();
    Frames(5);
    EXPECT_EQ(Total(), 50);
    lose();
    // His new entry is made but the answer gets lost. The first look therefore ends in a message,
    // which is closed, and the second one has to find him entered without counting double.
    Rules(R"({"faults": {"RankBoardSetUser": {"lost": true, "times": 1}}})");
    lookAtOthers();
    Frames(5);
    UIManager::Instance()->FindPopup<UIPopupSystem>()->Close();
    lookAtOthers();
    Frames(5);
    EXPECT_EQ(Race().TotalPoint(), 50);
    EXPECT_EQ(Total(), 50);
    // This time nobody looks at the others before the race ends, so the end itself has to bring
    // him back into the list.
    lose();
    Turn(6.95);
    ASSERT_NE(Race().Result(), nullptr);
    EXPECT_EQ(Race().Result()->list.size(), 30u);
    EXPECT_EQ(Race().Result()->list.at(Race().Result()->place - 1).Name, "Poppy");
}

static void SaveRace(DateTime start, DateTime end) {
    auto& saves = SaveDataManager::Instance();
    // Both saved texts must agree on round 9 and on the end. It has to be called before the board
    // starts, since the race is read from the save.
    saves.SetString("RankingBoardInfo",
                    ToText(ApiRankBoardInfoNotify{.Round = 9, .StartDate = start.ticks, .EndDate = end.ticks}));
    CRankingInfo race;
    // Sets the race's id and the occasion's id in one go, so that the two are the same.
    race.current = Occasion{race.id = "9", end};
    race.round = 9;
    race.isPlaying = true;
    race.isStepTaken.resize(7);
    race.missions = {"R_01"};
    saves.SetString("RankingInfo", ToText(race));
}

TEST_F(BoardTest, TheRaceEndsWhileAWishIsHandedIn) {
    const DateTime end = now.AddDays(1);
    SaveRace(now, end);
    Start(Saved({{"WATER_06", {0, 0}}, {"FLOWER_06", {1, 0}}, {"MEMO_04", {2, 0}}}));
    auto& manager = RankingManager::Instance();
    ASSERT_TRUE(manager.IsPlaying());
    // The time is up, but no event has looked at the clock yet, so the wish is still accepted.
    // After the look the next one is refused.
    now = end;
    EXPECT_TRUE(manager.ClearMission("R_01"));
    LiveEvent::LookAtAll();
    EXPECT_FALSE(manager.IsPlaying());
    EXPECT_FALSE(manager.ClearMission("R_02"));
    // The wish brings 3, and the MEMO_04 that still lies on the board is taken in for 20.
    EXPECT_EQ(manager.TotalPoint(), 20 + 3) << "all notes, wherever they are";
    EXPECT_EQ(At({2, 0}), "");
}

// He has seen himself in the twelfth place last.
TEST_F(BoardTest, HeSeesHimselfOvertake) {
    // From twelfth place he goes up to 7, down to 15, and up to the podium with 2, which is drawn
    // in another part of the popup.
    for (int place : {7, 15, 2}) {
        ApiRankBoardGroupNotify board;
        for (int no = 1; no <= 30; ++no)
            board.RankList.push_back({.No = no, .GameID = std::to_string(no), .Name = "X", .Total = 100 - no});
        board.UserRank = board.RankList.at(size_t(place - 1));
        SaveDataManager::Instance().SetString("RankingBoard", ToText(board));
        SaveRace(now, now.AddDays(1));
        Start(Saved({}));
        RankingManager::Instance().SetPreRankingNo(12);
        const auto popup = RankingManager::Instance().Open();
        const auto thirty = popup->object->Find("Panel/Roof/Pages/Thirty");
        auto mine = [&] { return thirty->Find("Mine/Lane/Place")->Get<Label>()->text; };
        auto his = [&] {
            // The lanes begin with fourth place, so place 7 is child 3. The podium branch names
            // Second because 2 is the one place tested there.
            return place > 3 ? thirty->Find("Lanes/Content/Lanes")->Child(place - 4)->Find("Team")
                             : thirty->Find("Podium/Places/Second/Runner");
        };
        Steps(5);
        EXPECT_EQ(mine(), "12");
        EXPECT_FALSE(his()->Active()) << "he isn't there yet";
        Steps(300);
        // Below the podium his own moving lane stays in front and the row beneath it stays hidden.
        // On the podium it is the other way round.
        EXPECT_EQ(his()->Active(), place <= 3);
        EXPECT_EQ(thirty->Find("Mine")->Active(), place > 3);
        EXPECT_TRUE(place <= 3 || mine() == std::to_string(place)) << mine();
        // The place he has now seen is kept, so the next opening starts from there.
        EXPECT_EQ(RankingManager::Instance().RankingInfo().preRankingNo, place);
        events.reset();
        Restart();
    }
}

// In June a wish brings the bear's ice as well.
TEST_F(BoardTest, AWishShowsAllThatItBrings) {
    now = DateTime::Of(2026, 6, 23, 9, 0, 0, DateTime::Kind::Utc);
    SaveRace(now, now.AddDays(1));
    Begin("Q_018_05", {});
    int slips = 0;
    const auto wish = world->root.GetBelow<UIMissionItem>();
    // Active is 0 or 1, so this counts the visible slips: one for the race and one for the ice.
    for (auto slip : wish->object->Find("Note/Points")->Children()) slips += slip->Active();
    EXPECT_EQ(slips, 2);
}

TEST_F(BoardTest, TheRaceEndsWhileTheBoardOpens) {
    // The race ended at this very moment, before anybody looked. The MEMO_04 on the board must
    // still bring its 20.
    SaveRace(now.AddDays(-1), now);
    Start(Saved({{"MEMO_04", {2, 0}}}));
    PassHours(0);
    EXPECT_EQ(RankingManager::Instance().TotalPoint(), 20);
}

} // namespace

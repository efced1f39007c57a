/*
 * Tests the network manager together with saves, popups and scenes against a server that runs
 * within the test. Rules gives this server faults by command, such as an error code or a lost
 * answer, BeLate delays it, and PlayElsewhere acts as the player's second phone. A test sets the
 * fault, starts a request, lets frames pass, and then reads or presses the popup that came up. The
 * state that has to survive is the account's id, the coins in the save and the save numbers, often
 * over a Reopen.
 */
#include "engine/base/Content.h"
#include "engine/base/Crypto.h"
#include "engine/ui/Label.h"
#include "game/core/Features.h"
#include "game/core/LocalPreferences.h"
#include "game/core/PlayTimer.h"
#include "game/core/SceneManager.h"
#include "game/core/TextHelper.h"
#include "game/core/UserInfoSaveData.h"
#include "game/server/AppConfig.h"
#include "game/server/ErrorReports.h"
#include "game/server/UIPopupInspection.h"
#include "game/ui/UIPopupSystem.h"
#include "server/Database.h"
#include "tests/game/server/ServerTest.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::IsEmpty;

REGISTER(QuietScene)

namespace {

class NetworkManagerTest : public ServerTest {
protected:
    // Null if no such popup is open. Text then gives an empty string, but Press goes straight to
    // the button, so it needs an open message.
    static SceneObject* Message() {
        auto popup = UIManager::Instance()->FindPopup<UIPopupSystem>();
        return popup ? popup->object : nullptr;
    }
    static std::string Text() { return Message() ? Message()->Find("Panel/Body/Text/Info")->Get<Label>()->text : ""; }
    void Press(const char* button) {
        Message()->Find(std::string("Panel/Body/Buttons/") + button)->Get<Button>()->click();
        // Half a second lets what the button has set off happen before the test goes on.
        Frames(0.5);
    }
    // Until they have gone through.
    static Routine SendPoints() {
        for (bool isSent = false; !isSent;) {
            // Sent with the same key "a" each time, so that repeating it can't count the points
            // twice.
            const auto points = co_await Network().SetAddPoint(1, 5, 0, "a");
            isSent = *points;
        }
    }

    bool isLearning = true;
    // Waits until isLearning is turned off. Queued in the scene's scheduler, it keeps the scene
    // busy for as long as a test wants.
    Routine Learn() {
        auto isOver = [this] { return !isLearning; };
        co_await Until(isOver);
    }

    // The same player's other phone, with an older version, goes on from what the server has, and saves these coins.
    void PlayElsewhere(int saveId, int coins) {
        Envelope envelope{AssetSingleton<ServerSettings>::Instance()};
        std::string access;
        // Goes straight to the server and past the network manager, so the phone under test learns
        // nothing of it.
        auto ask = [&](const auto& request) {
            auto body = envelope.SealRequest(
                {.token = access}, {.cmd = CommandOf(typeid(request)), .aver = "1.0", .data = ToText(request)});
            std::string answer;
            EXPECT_TRUE(
                envelope.OpenAnswer(local->server.Answer(body).body, [&](auto& data) { answer = data; }).success);
            return answer;
        };
        // Signing in with the same account takes the access away from the phone under test, whose
        // next request is then refused.
        access = FromText<ApiAccountLoginNotify>(
                     ask(ApiAccountLoginRequest{.GameID = Setting().GetGameId(), .TokenRefresh = Setting().GetToken()}))
                     .TokenAccess;
        // Sent without data, this request fetches what the server has. The same object then goes
        // back with the coins changed and the new save number, so the rest of the town stays as it
        // was.
        ApiAccountDataListUpdateRequest save{Setting().GetGameId()};
        save.Data = *FromText<ApiAccountDataListUpdateNotify>(ask(save)).Data;
        save.Data["Main_Goods"] = fmt::format(R"({{"Coin":{}}})", coins);
        save.SID = saveId;
        ask(save);
    }
};

TEST_F(NetworkManagerTest, ANewPlayerGetsAnAccountAndKeepsIt) {
    EXPECT_EQ(Login(), ErrorType::Successed);
    EXPECT_TRUE(Network().IsOnline() && Setting().isNewAccount);
    const std::string id = Setting().GetGameId();
    Reopen();
    EXPECT_EQ(Login(), ErrorType::Successed);
    EXPECT_EQ(Setting().GetGameId(), id);

    EXPECT_TRUE(Wait(Network().ApiAccountDelete()));
    Frames(1);
    // After a deletion the message asks for a restart, and the next login makes a new account.
    EXPECT_THAT(Text(), HasSubstr(TextHelper::GetText("restart_game")));
    EXPECT_EQ(Login(), ErrorType::Successed);
    EXPECT_NE(Setting().GetGameId(), id) << "somebody new has moved in";
}

TEST_F(NetworkManagerTest, NothingHereTellsWhoADeletedPlayerWas) {
    // The timer has to exist before the clock moves on an hour, so that there is play time for the
    // deletion to clear.
    PlayTimer::Instance();
    now += TimeSpan{TimeSpan::hour};
    Login();
    const std::string id = Setting().GetGameId();
    // From here on the id is spread over the places where it could stay behind: in the name of a
    // setting, in the replaced saves, in damaged copies and in the log of errors.
    LocalPreferences::Instance().SetString("PaidHere_" + id, "[]");
    SaveDataManager::Instance().ReplaceAll({{"a", "b"}}, 5); // keeps what was here
    LocalPreferences::Instance().SetString("a.damaged", id); // and what can't be read
    std::ofstream(folder / "preferences.damaged-1") << id;
    // The server refuses the log, so the message with the player's id stays on the device.
    Rules(R"({"faults": {"LogMessage": {"status": 503}}})");
    Network().SendLogMessage("Error", "something");
    auto files = [&] {
        // Names the files that still contain the id. The server's own files are left out, and
        // replaced.json counts whatever is in it, since it holds a whole town.
        std::set<std::string> names;
        for (auto& file : std::filesystem::directory_iterator(folder))
            if (const std::string name = file.path().filename(); file.is_regular_file() && !name.starts_with("server"))
                if (Content::ReadText(file).find(id) != std::string::npos || name == "replaced.json")
                    names.insert(name);
        return names;
    };
    // Makes sure the id was in several files, or finding none later would prove nothing.
    EXPECT_GE(files().size(), 3u);
    EXPECT_TRUE(Wait(Network().ApiAccountDelete()));
    Frames(1);
    EXPECT_LT(PlayTimer::Instance()->GetPlayTime().TotalMinutes(), 1);
    // The backup is replaced by later commits, so the old id needs a few of them to disappear. The
    // loop gives up after 100 commits, with 10 milliseconds between them.
    for (int commits = 0; commits < 100 && !files().empty(); ++commits) { // as he plays on the backup goes, too
        LocalPreferences::Instance().SetInt("commits", commits);
        LocalPreferences::Instance().Commit();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_THAT(files(), IsEmpty());
}

TEST_F(NetworkManagerTest, WhoBeganWithoutANetworkMayGiveUpHisTownAsWell) {
    // Nobody has signed in here, so there is no account to delete, yet the call must succeed and
    // lead to the title.
    const auto deleted = Network().ApiAccountDelete();
    Frames(0.5);
    EXPECT_TRUE(Wait(deleted));
    EXPECT_EQ(SceneManager::Instance()->CurrentScene(), SceneManager::title);
}

TEST_F(NetworkManagerTest, WhoHearsNothingOfHisDeletionMayAskAgain) {
    Login();
    // The server deletes the account but its answer is lost, which reaches the player as a 504.
    // Once is enough, as the second attempt must meet an account that is already gone and still
    // succeed.
    Rules(R"({"faults": {"AccountDelete": {"lost": true, "times": 1}}})");
    const auto deleted = Network().ApiAccountDelete();
    Frames(0.5);
    EXPECT_THAT(Text(), HasSubstr("(504)"));
    Press("Close");
    EXPECT_FALSE(Wait(deleted));
    const std::string id = Setting().GetGameId();
    EXPECT_TRUE(Wait(Network().ApiAccountDelete())) << "it went the first time";
    Frames(1);
    EXPECT_NE(Setting().GetGameId(), id);
}

TEST_F(NetworkManagerTest, WhoHasGivenHisTownBackElsewhereMayKeepThisOne) {
    for (bool keeps : {true, false}) {
        Login();
        const std::string id = Setting().GetGameId();
        GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 7);
        Sync();
        // For one login the server claims not to know the account. The account is still there, so
        // what is tested is the game's way through its questions.
        Rules(R"({"faults": {"AccountLogin": {"code": 2001, "times": 1}}})");
        EXPECT_EQ(Login(), ErrorType::NotExistsUser);
        Frames(0.5);
        EXPECT_EQ(Text(), TextHelper::GetText("networkerror_not_exist_ID"));
        Press("Close");
        Frames(0.5);
        EXPECT_EQ(Text(), TextHelper::GetText("begin_anew_ask")) << "nobody loses a town with one tap";
        // Close keeps the town and OK gives it up. Either way the next login gets a new account
        // id, so the coins alone show the difference.
        Press(keeps ? "Close" : "OK");
        Rules("{}");
        Frames(0.5);
        EXPECT_EQ(SceneManager::Instance()->CurrentScene(), SceneManager::title);
        EXPECT_EQ(Coins() == 7, keeps);
        Reopen();
        Login();
        EXPECT_NE(Setting().GetGameId(), id);
    }
}

TEST_F(NetworkManagerTest, ADamagedServerOnTheDeviceGivesWayToANewOne) {
    Login();
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 7);
    EXPECT_TRUE(Sync());
    // The server has to let go of its database before the file is overwritten.
    local.reset();
    // Opened for reading and writing, the file isn't emptied first: 20,000 bytes from position
    // 5,000 on are overwritten and the beginning stays.
    std::fstream(folder / "server.sqlite", std::ios::in | std::ios::out | std::ios::binary).seekp(5000)
        << std::string(20'000, 'x');
    std::filesystem::remove(folder / "server-key");
    AssetSingleton<ServerSettings>::Instance().address.clear();
    local = LocalServer::BringAlong();
    // The damage is reported once. Taking the error out of the log keeps it from counting later.
    EXPECT_EQ(std::exchange(log.errors, {}).size(), 1u);
    Reopen();
    EXPECT_EQ(Login(), ErrorType::Successed);
    EXPECT_TRUE(Sync());
    // The coins come from the save on the device, which the new server then accepts as that of a
    // new account.
    EXPECT_EQ(Coins(), 7);
}

TEST_F(NetworkManagerTest, WhomTheServerHasForgottenSignsInAgainByHimself) {
    Login();
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 7);
    EXPECT_TRUE(Sync());
    // The account is still there, but no access belongs to it any more.
    Database(folder / "server.sqlite").Run("UPDATE accounts SET access = NULL"); // a copy was put back
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 8);
    // This save is refused, but the refusal makes the game sign in again by itself and without a
    // message, so the one after it goes through.
    EXPECT_FALSE(Sync());
    Frames(0.5);
    EXPECT_TRUE(Network().IsOnline() && !Message());
    EXPECT_TRUE(Sync());
}

// The makers have put one up since the last version.
TEST_F(NetworkManagerTest, WhoComesFromHisOwnServerMovesIntoTheOneForEverybody) {
    Login();
    BeAnna();
    EXPECT_TRUE(Wait(Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna")));
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 7);
    EXPECT_TRUE(Sync());
    const std::string id = Setting().GetGameId();
    std::filesystem::create_directories(folder / "everybody's");
    // The port lies between 10,000 and 29,999 and follows from the process id, so that tests
    // running side by side rarely meet: process 45,123 gets 15,123.
    local = std::make_unique<LocalServer>(folder / "everybody's" / "server.sqlite", 10'000 + getpid() % 20'000);
    Reopen();
    EXPECT_EQ(Login(), ErrorType::Successed);
    EXPECT_NE(Setting().GetGameId(), id);
    EXPECT_EQ(Coins(), 7);
    EXPECT_TRUE(Sync() && !Message());
    Database file(folder / "everybody's" / "server.sqlite");
    // The link to the platform's account has moved along and points to the new id.
    EXPECT_EQ(file.Run("SELECT account FROM links")[0][0], Setting().GetGameId()) << "he is still signed in";
}

TEST_F(NetworkManagerTest, WhatHasComeFurtherElsewhereTakesOverWhole) {
    Login();
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 7);
    EXPECT_TRUE(Sync());
    PlayElsewhere(1000, 500);
    // A change here after the other phone has signed in: its save is refused, and until the
    // message is closed the 8 coins stay in place.
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 8);
    EXPECT_FALSE(Sync());
    EXPECT_THAT(Text(), HasSubstr(TextHelper::GetText("networkerror_auth")));
    EXPECT_FALSE(Network().IsOnline());
    EXPECT_EQ(Coins(), 8);
    Press("Close");
    Frames(0.5);
    EXPECT_EQ(SceneManager::Instance()->CurrentScene(), "IntroScene");

    Frames(5);
    EXPECT_EQ(Text(), TextHelper::GetText("datasync_complete")) << "the title signs him in";
    EXPECT_EQ(Coins(), 500);
    EXPECT_EQ(Setting().GetSaveId(), 1000);
    // The replaced town is kept as text within JSON, hence the escaped quotes.
    EXPECT_THAT(Content::ReadText(folder / "replaced.json"), HasSubstr("\\\"Coin\\\":8"))
        << "support can bring it back";
    Reopen();
    EXPECT_EQ(Coins(), 500) << "whatever comes of the message";

    // However often this one saves.
    PlayElsewhere(1001, 600);
    // Saving often must not make this town the newer one: nothing in it has changed, so the 600
    // coins from the server win without a question.
    for (int save = 0; save < 5; save++) SaveDataManager::Instance().SaveAll();
    Network().ApiAccountLogin();
    Frames(0.5);
    EXPECT_THAT(Text(), HasSubstr(TextHelper::GetText("datasync_complete")));
    Press("Close");
    EXPECT_EQ(Coins(), 600);
}

TEST_F(NetworkManagerTest, WhoHasGoneOnWithBothTownsChooses) {
    for (bool staysHere : {true, false}) {
        // Tells the two towns apart by their coins: exactly 500 means day 12, anything else day
        // 11.
        Features::dayNumberIn.SetForThisRun(
            [](auto& town) { return town.at("Main_Goods") == R"({"Coin":500})" ? 12 : 11; });
        Login();
        EXPECT_TRUE(Sync());
        // Counted from the current number, because the second round goes on with the account of
        // the first.
        PlayElsewhere(Setting().GetSaveId() + 1000, 500);
        // Together with the change of coins this means that the town here has been played as well.
        // Neither can simply replace the other, so the player is asked.
        Touch();
        GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 8);
        SaveDataManager::Instance().SaveAll();
        Network().ApiAccountLogin();
        Frames(0.5);
        EXPECT_THAT(Text(),
                    AllOf(HasSubstr("Here: day 11"), HasSubstr("> 8"), HasSubstr("There: day 12"), HasSubstr("> 500")));
        // Going back is no choice: the question must be there again for the press below.
        UIManager::Instance()->ClosePopup(); // by the back key
        Frames(0.5);
        Press(staysHere ? "Close" : "OK");
        Frames(0.5);
        EXPECT_EQ(Coins(), staysHere ? 8 : 500);
        // Whichever town loses is the one that is put aside, so a wrong choice can be undone.
        EXPECT_THAT(Content::ReadText(folder / "replaced.json"), HasSubstr(staysHere ? ":500" : ":8"));
        Reopen();
        EXPECT_EQ(Login(), ErrorType::Successed);
        EXPECT_TRUE(Sync());
        // The choice has reached the server, so the question doesn't come back with the next
        // login.
        EXPECT_FALSE(Message());
        EXPECT_EQ(Coins(), staysHere ? 8 : 500);
    }
}

TEST_F(NetworkManagerTest, ASceneEndsWithTheProgressWithWhichItBegan) {
    Login();
    PlayElsewhere(1000, 500);
    // As long as this routine runs the scene is busy and mustn't have its progress exchanged under
    // it.
    scene->Scheduler().Enqueue([this] { return Learn(); }, "a lesson");
    Network().ApiAccountLogin(); // the title hasn't waited for it
    Frames(0.3);
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 8);
    // The server already has the other town, so the save is refused, but quietly: the message
    // would break into the lesson.
    EXPECT_FALSE(Sync());
    EXPECT_TRUE(Coins() == 8 && !Message());
    isLearning = false;
    Frames(0.3);
    EXPECT_THAT(Text(), HasSubstr(TextHelper::GetText("datasync_complete")));
    // The message is there now, but the scene still works with its 8 coins. The 500 come with the
    // change to the title.
    EXPECT_EQ(Coins(), 8);
    Press("Close");
    Frames(0.5);
    EXPECT_EQ(SceneManager::Instance()->CurrentScene(), SceneManager::title);
    EXPECT_EQ(Coins(), 500);
    Frames(5);
    EXPECT_TRUE(Sync());
    EXPECT_EQ(Coins(), 500);
    EXPECT_FALSE(Message());
}

TEST_F(NetworkManagerTest, WhoHasLostHisAccessLeavesTheOtherDeviceInPeace) {
    Login();
    PlayElsewhere(1000, 500);
    scene->Scheduler().Enqueue([this] { return Learn(); }, "a lesson");
    // Were a refused save to sign in again by itself, it would throw out the other phone, which
    // would do the same in turn. So the game stays offline through several saves.
    for (int save = 0; save < 3; ++save) {
        GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, save);
        EXPECT_FALSE(Sync());
        EXPECT_FALSE(Network().IsOnline());
    }
}

TEST_F(NetworkManagerTest, WhoMeetsAMaintenanceReadsUntilWhenAndMayLookAgain) {
    // The test's day is the same, and the end at 10:00 is what the popup has to show.
    Rules(R"({"maintenance": {"Type": 0, "StartDate": "2026-03-02T08:00:00Z", "EndDate": "2026-03-02T10:00:00Z"}})");
    auto login = Network().ApiAccountLogin();
    // Expects the maintenance popup and presses one of its buttons. A missing popup ends just this
    // function and not the test.
    auto press = [&](const std::string& button) {
        Frames(0.5);
        auto popup = UIManager::Instance()->FindPopup<UIPopupInspection>();
        ASSERT_TRUE(popup);
        EXPECT_THAT(popup->object->Find("Panel/Body/Time/Text")->Get<Label>()->text, HasSubstr("10:00"));
        popup->object->Find("Panel/Body/Buttons/" + button)->Get<Button>()->click();
        Frames(0.5);
    };
    // The maintenance goes on, so the popup comes back and the login stays open. Once the rules
    // are cleared, the same login finishes with the second press.
    press("Repeat");
    EXPECT_FALSE(login.Done());
    Rules("{}");
    press("Repeat");
    EXPECT_EQ(Wait(login), ErrorType::Successed);
}

TEST_F(NetworkManagerTest, NobodyWaitsForTheServerOnHisWay) {
    for (const char* fault : {"", R"("status": 503)", R"("body": "rubbish")", R"("code": 1003)"}) {
        // Each of the four faults is combined with three delays, which makes 12 runs. Reopen gives
        // each a scene to leave.
        for (double late : {0., 3., 100.}) {
            SCOPED_TRACE(fmt::format("{} {}", fault, late));
            Reopen();
            EXPECT_EQ(Login(), ErrorType::Successed);
            if (*fault) Rules(fmt::format(R"({{"faults": {{"AccountDataListUpdate": {{{}}}}}}})", fault));
            BeLate(late);
            const int before = Setting().GetLastSaveId();
            // Something has to have changed, so that leaving the scene has something to save.
            SaveDataManager::Instance().SetString("a", std::to_string(Setting().GetSaveId()));
            scene->SaveAndGo("OutGame");
            Frames(0.9);
            // The scene is gone within 0.9 seconds, even with an answer that takes 3 or 100.
            EXPECT_FALSE(scene || Message());
            Frames(3);
            // The server's confirmation counts if it came without a fault within the 3.9 seconds
            // waited: a delay of 3 still makes it, one of 100 doesn't.
            EXPECT_EQ(Setting().GetLastSaveId() > before, !*fault && late < 100);
            Rules("{}");
        }
    }
}

TEST_F(NetworkManagerTest, WhatTheServerMissedItGetsWithALaterSave) {
    Login();
    BeLate(100);
    SaveDataManager::Instance().SetString("a", "1");
    EXPECT_FALSE(Sync());
    SaveDataManager::Instance().SetString("b", "2");
    // The first save is still under way, so this one isn't sent beside it.
    EXPECT_FALSE(Sync()) << "one at a time";
    // After the time allowed for a request the first one is given up, and a new attempt is
    // possible. The delay is lifted before the second wait.
    Frames(httpPatience);
    BeLate(0);
    Frames(httpPatience);
    EXPECT_TRUE(Sync());
    const int id = Setting().GetSaveId();
    // The last confirmed number equals the current one, so nothing that was missed is still to be
    // sent.
    EXPECT_EQ(Setting().GetLastSaveId(), id);
}

TEST_F(NetworkManagerTest, LostAccessEndsWhoWaitsForTheServer) {
    Login();
    PlayElsewhere(1000, 500);
    // This routine repeats until the points are through, which can't happen without access. The
    // scene can't wait for it, so the way to the title has to end it.
    scene->Scheduler().Enqueue([this] { return SendPoints(); }, "End of a round");
    Frames(1);
    EXPECT_THAT(Text(), HasSubstr(TextHelper::GetText("networkerror_auth")));
    Press("Close");
    Frames(0.5);
    EXPECT_EQ(SceneManager::Instance()->CurrentScene(), SceneManager::title);
}

TEST_F(NetworkManagerTest, SigningInBringsAllOfTheOtherAccountOrNothing) {
    Login();
    const std::string old = Setting().GetGameId();
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 500);
    EXPECT_TRUE(Sync());
    // Nobody has signed in at the platform yet, so the name alone isn't enough and the link is
    // refused.
    const auto refused = Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna");
    Frames(0.5);
    Press("Close");
    EXPECT_FALSE(Wait(refused)) << "anybody could say so";
    BeAnna();
    EXPECT_TRUE(Wait(Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna")));

    // From here on it is a new phone with the same server. The game ends and its world goes before
    // the files are removed, and those that start with "server" stay, so that the old account is
    // still known.
    Run::End();
    world.reset();
    for (auto& file : std::filesystem::directory_iterator(folder))
        if (!file.path().filename().string().starts_with("server")) std::filesystem::remove_all(file);
    world = std::make_unique<World>();
    Open();
    Login();
    BeAnna();
    const std::string fresh = Setting().GetGameId();
    EXPECT_NE(fresh, old);
    // Asks for the link, presses the given buttons one after the other and returns how it ended.
    auto link = [&](std::vector<const char*> buttons) {
        auto link = Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna");
        Frames(0.3);
        for (auto button : buttons) Press(button);
        return Wait(link);
    };
    EXPECT_FALSE(link({"Close"})) << "he'd rather stay";
    // This town is on day 9 and the one on the server on day 5, so joining would lose progress and
    // OK leads to a second question. Closing that keeps the account.
    Features::currentDayNumber.SetForThisRun([] { return 9; });
    Features::dayNumberIn.SetForThisRun([](auto& saves) { return int(saves.size()) ? 5 : 1; });
    Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna");
    Frames(0.5);
    EXPECT_EQ(Text(), TextHelper::GetFormatText("platform_has_town", 5, 9));
    Press("OK");
    Frames(1);
    EXPECT_EQ(Text(), TextHelper::GetText("platform_leave_ask")) << "one tap gives up no town that is further on";
    Press("Close");
    EXPECT_EQ(Setting().GetGameId(), fresh);
    // On day 1 there is no such loss, so the second question isn't in the way of the next cases.
    Features::currentDayNumber.SetForThisRun([] { return 1; });
    // The other town can't be fetched. The link then fails as a whole and the phone keeps its own
    // account, not one without its town.
    Rules(R"({"faults": {"AccountDataListUpdate": {"status": 500}}})");
    EXPECT_FALSE(link({"Close"})) << "it can't be had";
    EXPECT_EQ(Setting().GetGameId(), fresh);
    Rules("{}");
    // With a second for each answer, the fault below can be set between the steps and hits the
    // fetching of the saves.
    BeLate(1);
    Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna");
    Frames(2.5); // signed in and linked
    Rules(R"({"faults": {"AccountDataListUpdate": {"code": 9000, "times": 1}}})");
    Frames(2);
    BeLate(0);
    Press("Close"); // his other phone was faster, which leads to the title
    Frames(2);
    EXPECT_EQ(Login(), ErrorType::Successed);
    Reopen();
    Login();
    BeAnna();
    EXPECT_TRUE(Sync());
    const int here = Coins();
    EXPECT_TRUE(link({"OK"}));
    // Either the scene has ended or it still has the coins from before; a running scene mustn't
    // see the other town.
    EXPECT_TRUE(!scene || Coins() == here) << "no scene lives through it";
    Frames(1);
    EXPECT_EQ(SceneManager::Instance()->CurrentScene(), SceneManager::title);
    EXPECT_THAT(Text(), HasSubstr(TextHelper::GetText("platform_arrived")));
    EXPECT_EQ(Setting().GetGameId(), old);
    EXPECT_EQ(Coins(), 500);
    Press("Close");
    Frames(5); // the title signs him in
    EXPECT_TRUE(Sync());
    UserInfoSaveData::Instance().Load();
    // The save that has arrived must hold one sync and not count the failed attempts.
    EXPECT_EQ(UserInfoSaveData::Instance().GetSyncCount(), 1);
}

TEST_F(NetworkManagerTest, WhatFailsOnAPhoneReachesTheMakersOnce) {
    Login();
    // Takes away the listener of the tests, so that HearErrors alone receives what is logged.
    SetLogListener({}); // in the game nobody else listens
    HearErrors();
    // The same error three times is to make one entry on the server.
    for (int i = 0; i < 3; ++i) LogError("The mill stands still");
    Frames(1);
    const auto logs = Database(folder / "server.sqlite").Run("SELECT log FROM logs WHERE instr(log, 'The mill')");
    ASSERT_EQ(logs.size(), 1u);
    EXPECT_THAT(logs[0][0], AllOf(HasSubstr("ERROR"), HasSubstr("scene"), HasSubstr("day")));
}

TEST_F(NetworkManagerTest, PointsCountOnceHoweverOftenTheAnswerGetsLost) {
    Login();
    const int round = Wait(Network().GetRankBoardInfo()).notify->Round;
    now = now + TimeSpan::FromHours(4); // it runs
    auto total = [&] { return Wait(Network().GetRankBoardGroup(round, false)).notify->UserRank->Total; };
    EXPECT_TRUE(Wait(Network().SetNickName(round, "Anna", 1)));
    // The server counts the points but the answer doesn't arrive, twice for single points and once
    // for a list.
    Rules(
        R"({"faults": {"RankBoardSetPoint": {"lost": true, "times": 2}, "RankBoardSetPointList": {"lost": true, "times": 1}}})");
    const auto points = Network().SetAddPoint(round, 5, 0, "a");
    // The first attempt and the first repetition are lost and the second repetition gets through.
    // All carry the key "a", so the total is 5 and not 15.
    for (int attempt = 0; attempt < 2; attempt++) {
        Frames(0.5);
        Press("OK");
    }
    EXPECT_TRUE(Wait(points));
    EXPECT_EQ(total(), 5);
    // Another key makes the same number new points: 5 and 5 are 10.
    EXPECT_TRUE(Wait(Network().SetAddPoint(round, 5, 0, "b"))) << "these are new ones";
    EXPECT_EQ(total(), 10);
    EXPECT_EQ(Wait(Network().SetAddPointList(round, {3, 4}, "c")), RankBoardStateResult::FAIL);
    Reopen();
    Login();
    // The server had already counted this list, so under its old key it adds nothing more: 10 and
    // 3 and 4 are 17.
    EXPECT_EQ(Wait(Network().SetAddPointList(round, {3, 4}, "c")), RankBoardStateResult::SUCCESS)
        << "the game was killed meanwhile";
    EXPECT_EQ(total(), 17);

    BeLate(100);
    const auto late = Network().SetAddPoint(round, 100, 0, "d");
    const auto quiet = Network().SetAddPointList(round, {100}, "e");
    // After 11 seconds both requests have been given up. The list fails without a message, the
    // single points wait for the player to close theirs.
    Frames(11);
    EXPECT_TRUE(quiet.Done() && *quiet == RankBoardStateResult::FAIL);
    Press("Close");
    EXPECT_TRUE(late.Done() && !*late);
    BeLate(0);
    EXPECT_TRUE(Wait(Network().SetAddPoint(round, 100, 0, "d")));
    EXPECT_EQ(Wait(Network().SetAddPointList(round, {100}, "e")), RankBoardStateResult::SUCCESS);
    // 17 and twice 100 are 217, whether the points were counted at the first attempt or the
    // second.
    EXPECT_EQ(total(), 217) << "they had arrived after all";
}

TEST_F(NetworkManagerTest, SupportHearsWhoAsks) {
    Login();
    const std::string token = Wait(Network().ApiAppTokenGenerate());
    // The token has parts divided by dots, and the middle one is JSON in Base64. The search for
    // the second dot starts behind the first.
    const size_t dot = token.find('.') + 1;
    const Json payload = ParseJson(*FromBase64(token.substr(dot, token.find('.', dot) - dot)));
    EXPECT_EQ(payload["gameId"], Setting().GetGameId());
    EXPECT_EQ(payload["brand_key3"], "us");
    Rules(R"({"faults": {"AppTokenGenerate": {"status": 503}}})");
    // The server fails, but the player and the language are those of the former token, so that one
    // can be given out again.
    EXPECT_EQ(Wait(Network().ApiAppTokenGenerate()), token) << "nothing has changed";
    LanguageManager::Instance().SetLanguage(LanguageType::Korean);
    // The former token names another language and mustn't be used for this one, so the result is
    // empty.
    EXPECT_EQ(Wait(Network().ApiAppTokenGenerate()), "");
    // The language would otherwise stay Korean for the tests that follow.
    LanguageManager::Instance().SetLanguage(LanguageType::English);
}

TEST_F(NetworkManagerTest, TheServersClockCounts) {
    clockAhead = TimeSpan::FromDays(-3);
    Network().ApiDateTime();
    Frames(0.1);
    // The local server reads the device's clock, so it repeats the wrong time, three days behind.
    EXPECT_EQ(TimeManager::Instance().GetUtcNow(), now + clockAhead) << "the game's own server knows no other";

    // Now the server has a clock of its own, and its time counts over that of the device, which is
    // two days ahead.
    local->server.isClockTrue = true;
    local->server.clock = [this] { return now; };
    clockAhead = TimeSpan::FromDays(2);
    Network().ApiDateTime();
    Frames(0.1);
    EXPECT_EQ(TimeManager::Instance().GetUtcNow(), now);
    TimeManager::Instance().SetFrozen(true);
    now = now + TimeSpan::FromSeconds(7200);
    clockAhead = TimeSpan::FromDays(-3);
    // Time has passed while the clock was frozen and the device's clock has been changed to three
    // days behind. Going on at once would show that, so the clock stays frozen until the answer.
    TimeManager::Instance().Continue();
    EXPECT_TRUE(TimeManager::Instance().IsFrozen()) << "until the server has said what time it is";
    Frames(0.1);
    EXPECT_EQ(TimeManager::Instance().GetUtcNow(), now);

    TimeManager::Instance().SetFrozen(true);
    now = now + TimeSpan::FromSeconds(7200);
    BeLate(1);
    TimeManager::Instance().Continue();
    Frames(0.5);
    // The clock jumps two hours between the question and its answer. What is set in the end must
    // be the time after the jump.
    now = now + TimeSpan::FromSeconds(7200);
    Frames(1);
    EXPECT_EQ(TimeManager::Instance().GetUtcNow(), now) << "he has put it away before the answer came";

    TimeManager::Instance().SetFrozen(true);
    now = now + TimeSpan::FromSeconds(7200);
    BeLate(100);
    TimeManager::Instance().Continue();
    Frames(2.5);
    // With no answer in 2.5 seconds the clock goes on all the same, or a player without a network
    // would be stuck.
    EXPECT_FALSE(TimeManager::Instance().IsFrozen()) << "it can't be had";
}

TEST_F(NetworkManagerTest, TheMakersSwitchesAreKnownAlsoWithoutTheServer) {
    EXPECT_FALSE(AppConfig::Instance().GetTrainingEventConfig().use);
    EXPECT_TRUE(Wait(AppConfig::Instance().RequestAppConfigAsync()));
    EXPECT_TRUE(AppConfig::Instance().GetTrainingEventConfig().use);
    // What the makers have taken out is over, also for those who had it.
    ApiAppConfigNotify some;
    // This configuration has no training event, although the one received before turned it on.
    some.Config["COMMON"] = {"COMMON", 5, {{"GridRowDiscount", R"({"Discount": 20})"}}};
    ApiResult answer(ErrorType::Successed);
    answer.data = ToText(some);
    // The sealed text takes the place of the server's whole answer, for one request.
    Rules(fmt::format(R"({{"faults": {{"AppConfig": {{"body": "{}", "times": 1}}}}}})",
                      Envelope(AssetSingleton<ServerSettings>::Instance()).SealAnswer(answer)));
    EXPECT_TRUE(Wait(AppConfig::Instance().RequestAppConfigAsync()));
    // The first pass looks at the values just received and then reopens the game offline, the
    // second at what was read back from the device. Both times the failed request must leave the
    // discount of 20 as it is and the training event off.
    for (bool isReopened : {false, true}) {
        EXPECT_EQ(AppConfig::Instance().GetGridRowDiscountConfig().Discount, 20);
        EXPECT_FALSE(AppConfig::Instance().GetTrainingEventConfig().use);
        Device::SetOffline(true);
        if (!isReopened) Reopen();
        EXPECT_FALSE(Wait(AppConfig::Instance().RequestAppConfigAsync()));
    }
}

} // namespace

/*
 * Checks that a player's progress outlasts restarts, damaged text, sudden kills and exchanges with
 * the server. A small scene registers a module that holds a purse; tests change the purse, save
 * through the manager and open the scene again in a new run to see what was kept. The server is a
 * function that notes what it was sent and holds back its reply, so a test can change things while
 * a request is open.
 */
#include "game/core/SaveDataManager.h"

#include "engine/app/App.h"
#include "engine/base/Device.h"
#include "engine/input/Input.h"
#include "game/core/Footprints.h"
#include "game/core/GameManager.h"
#include "game/core/LocalPreferences.h"
#include "game/core/Saved.h"
#include "game/core/SystemUserSetting.h"
#include "tests/game/core/GameTest.h"

#include <csignal>

#include <sys/wait.h>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

// Coins that are missing or unreadable fall back to 100, so the tests count from there.
struct Purse {
    RECORD(Purse, coins, note, places)
    int coins = 100;
    std::string note;
    std::vector<std::string> places;
};

struct PurseModule : ISaveLoad {
    // Takes the module as its owner, so the inherited Load and Save reach the purse without code
    // here.
    Saved<Purse> purse{*this, "Main_Purse"};
};

class PurseScene : public GameManager {
    COMPONENT(PurseScene, GameManager)
    bool PlayBGM() override { return false; }
    void RegisterModules() override { RegisterObject(std::make_unique<PurseModule>()); }
};
REGISTER(PurseScene)

class SaveDataManagerTest : public GameTest {
protected:
    static SaveDataManager& Store() { return SaveDataManager::Instance(); }
    // Needs an open scene, and looks the purse up anew on each call, so nothing found before a
    // restart is used after it.
    static Purse& OpenPurse() { return *GameManager::GetManager()->GetObject<PurseModule>()->purse; }
    void OpenScene() {
        SaveDataManager::server.SetForThisRun(Answer);
        SecurePreferences::Register(SystemUserSetting::Instance());
        world->root.AddChild("scene").Add<PurseScene>();
    }
    void RestartInScene() {
        Restart();
        OpenScene();
    }

    // Doesn't reply by itself: it keeps done, and the test decides when the server answers and
    // whether it succeeded.
    static void Answer(const SaveDataManager::Texts& changes, const std::string&, int id, SaveDataManager::Done done) {
        sent = changes;
        sentId = id;
        answer = std::move(done);
    }
    // Static, so they outlast a test; a test that expects nothing to be sent clears sent first.
    inline static SaveDataManager::Texts sent;
    inline static int sentId;
    inline static SaveDataManager::Done answer;
};

TEST_F(SaveDataManagerTest, ProgressLastsFromOneRunToTheNext) {
    OpenScene();
    EXPECT_EQ(OpenPurse().coins, 100);
    OpenPurse().coins = 7;
    Store().SaveAll();
    OpenPurse().coins = 8;
    RestartInScene();
    EXPECT_EQ(OpenPurse().coins, 7);
    EXPECT_EQ(SystemUserSetting::Instance().GetSaveId(), 1);

    Store().DeleteAll();
    EXPECT_EQ(OpenPurse().coins, 100) << "or the next save would bring the progress back";
    RestartInScene();
    EXPECT_FALSE(Store().HasKey("Main_Purse"));
}

TEST_F(SaveDataManagerTest, WhatCannotBeReadIsPutAside) {
    const std::string text = R"({"coins": "many", "note": "mine", "places": ["town", 5, "board"]})";
    // Each bad part is lost alone: coins falls back to 100, note is kept, and the 5 drops out of
    // places. The whole text goes to Main_Purse.damaged, which later saves leave as it is.
    Store().SetString("Main_Purse", text);
    Store().Flush();
    RestartInScene();
    EXPECT_EQ(OpenPurse().coins, 100);
    EXPECT_EQ(OpenPurse().note, "mine");
    EXPECT_THAT(OpenPurse().places, ElementsAre("town", "board"));
    ASSERT_EQ(log.errors.size(), 1u);
    EXPECT_THAT(log.errors[0], testing::HasSubstr("in \"Main_Purse.damaged\": coins: a whole number"));
    log.errors.clear();
    OpenPurse().coins = 7;
    Store().SaveAll();
    RestartInScene();
    EXPECT_EQ(OpenPurse().coins, 7) << "play goes on being saved";
    EXPECT_EQ(LocalPreferences::Instance().GetString("Main_Purse.damaged"), text);
}

TEST_F(SaveDataManagerTest, TwoModulesCannotShareADocument) {
    struct Thief : ISaveLoad {
        Saved<int> coins{*this, "Main_Purse"};
    } thief;
    OpenScene();
    // The scene's module already holds this name. After the failed Load, Save must write nothing.
    EXPECT_THROW(thief.Load(), std::logic_error);
    thief.Save();
    EXPECT_FALSE(Store().HasKey("Main_Purse"));
}

TEST_F(SaveDataManagerTest, ProgressIsFoundWithoutTheListOfItsKeys) {
    OpenScene();
    OpenPurse().coins = 7;
    Store().SaveAll();
    LocalPreferences::Instance().SetString("SaveKeyList", "[\"Main_Pur");
    LocalPreferences::Instance().Commit();
    // The first run reports the cut-off list and its save writes a new one, so the second run has
    // nothing to report.
    for (int run : {1, 2}) {
        RestartInScene();
        EXPECT_EQ(OpenPurse().coins, 7) << run;
        Store().SaveAll();
        EXPECT_EQ(log.errors.size(), run == 1 ? 1u : 0u);
        log.errors.clear();
    }
    EXPECT_EQ(LocalPreferences::Instance().GetString("SaveKeyList.damaged"), "[\"Main_Pur");
    Store().DeleteAll();
    EXPECT_FALSE(Store().HasKey("Main_Purse"));
}

TEST_F(SaveDataManagerTest, TheServerGetsWhatItDoesNotHave) {
    OpenScene();
    Store().SetString("a", "1");
    Store().SetString("b", "1");
    std::vector<bool> told;
    auto tell = [&](bool success) { told.push_back(success); };
    Store().ServerSave(tell);
    EXPECT_THAT(sent, ElementsAre(Pair("a", "1"), Pair("b", "1")));
    // Changed after it was sent: the success below confirms only the 1, so the next request
    // carries b again but not a.
    Store().SetString("b", "2");
    answer(false);
    answer(true);
    EXPECT_THAT(told, ElementsAre(false, true));

    Store().ServerSave(tell);
    EXPECT_THAT(sent, ElementsAre(Pair("b", "2"))) << "it changed while the first was under way";
    answer(true);
    sent.clear();
    // With nothing to send, tell hears true at once, without answer being called.
    Store().ServerSave(tell);
    EXPECT_THAT(sent, IsEmpty());
    EXPECT_THAT(told, ElementsAre(false, true, true, true)) << "there is nothing to wait for";
    // The number stands at 3 after three ServerSave calls, the empty one included; SaveAllAndSync
    // then takes it up by two, hence 5.
    EXPECT_EQ(SystemUserSetting::Instance().GetSaveId(), 3);

    Store().SaveAllAndSync();
    EXPECT_EQ(sentId, 5);
    RestartInScene();
    Store().ServerSave();
    EXPECT_EQ(sent.size(), 3u) << "after a start nobody knows what the server has";
}

TEST_F(SaveDataManagerTest, TheServersCopyReplacesWhatIsInUse) {
    OpenScene();
    OpenPurse().coins = 7;
    Store().SaveAllAndSync([](bool) {});
    // Comes while the request with 7 coins is still open. Its late answer mustn't touch the 50,
    // which now counts as what the server has.
    Store().ReplaceAll({{"Main_Purse", R"({"coins":50,"note":"","places":[]})"}}, 40);
    answer(true);
    EXPECT_EQ(OpenPurse().coins, 50);
    sent.clear();
    Store().SaveAllAndSync();
    EXPECT_THAT(sent, IsEmpty());
    RestartInScene();
    EXPECT_EQ(OpenPurse().coins, 50);
}

TEST_F(SaveDataManagerTest, NobodysSavePartsWhatBelongsTogether) {
    // Opens the file anew, so it sees the disk and not the store's memory.
    auto isKept = [] { return Preferences(Device::DataFolder()).Has("lesson"); };
    OpenScene();
    Store().SaveTogether([&] {
        Store().SetString("lesson", "played");
        Store().Flush();
        Store().SaveAll();
        EXPECT_FALSE(isKept());
    });
    EXPECT_TRUE(isKept());
}

// A child saves without pause and says which save it has finished; it is killed at any moment.
TEST_F(SaveDataManagerTest, AKilledGameStartsWithItsLastSave) {
    int last = 100;
    for (int round = 0; round < 200; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        pid_t child = fork();
        if (child == 0) {
            OpenScene();
            for (;;) {
                int coins = ++OpenPurse().coins;
                // Note and number both follow from coins, so a mix of two saves would show: for
                // 101 coins, 101 % 26 = 23 gives the letter x.
                OpenPurse().note = std::string(20'000, char('a' + coins % 26));
                Store().SetString("other", std::to_string(coins));
                Store().SaveAll();
                if (write(ends[1], &coins, sizeof coins) != sizeof coins) _exit(1);
            }
        }
        // Left open here, this end would keep the loop that drains the pipe from ever meeting its
        // end.
        close(ends[1]);
        ASSERT_EQ(read(ends[0], &last, sizeof last), ssize_t(sizeof last));
        // The delay grows by 37 microseconds a round and wraps at 2000: round 55 waits 2035 % 2000
        // = 35. As 37 and 2000 share no factor, the 200 rounds give 200 different delays.
        usleep(useconds_t(round * 37 % 2000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        // The child is dead by now, so this reads what it had still reported and then ends; last
        // becomes the newest save known to be complete.
        for (int saved; read(ends[0], &saved, sizeof saved) == sizeof saved;) last = saved;
        close(ends[0]);

        RestartInScene();
        int coins = OpenPurse().coins;
        // The save under way may have been finished without having been reported.
        ASSERT_TRUE(coins == last || coins == last + 1) << coins << " after " << last;
        ASSERT_EQ(OpenPurse().note, std::string(20'000, char('a' + coins % 26)));
        ASSERT_EQ(Store().GetString("other"), std::to_string(coins));
        // Each coin above 100 stands for one save.
        ASSERT_EQ(SystemUserSetting::Instance().GetSaveId(), coins - 100);
        Restart();
    }
}

// Two towns of one player are compared by that.
TEST_F(SaveDataManagerTest, CountsWhatThePlayerDoes) {
    world.reset();
    App app;
    auto touch = [] { Input::Add(Input::Touch{Input::Touch::Phase::Down, 0, {}}); };
    auto deeds = [] {
        int all = 0;
        for (auto& [phone, count] : Footprints::Here().phones) all += count;
        return all;
    };
    Store().SaveAll();
    EXPECT_EQ(deeds(), 0) << "it happened by itself";
    touch();
    Store().SaveAll();
    EXPECT_EQ(deeds(), 1);
    touch();
    // Uses up the touch without counting it, so the SaveAll after it adds nothing.
    Store().SaveAllAndSync();
    Store().SaveAll();
    EXPECT_EQ(deeds(), 1) << "he has only gone to another scene";
    touch();
    app.SetPaused(true);
    // While the app is paused, the same call leaves the touch to be counted by the SaveAll after
    // the pause.
    Store().SaveAllAndSync();
    app.SetPaused(false);
    Store().SaveAll();
    EXPECT_EQ(deeds(), 2) << "he has watched a film for it";
}

} // namespace

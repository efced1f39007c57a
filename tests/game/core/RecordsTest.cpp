/*
 * Checks what the game keeps between runs in small stores: account settings in an encoded
 * preferences file, counters of days and play time, and single strings. It also checks how JSON
 * tables are read and how their faults are reported. Tests change a record through its singleton,
 * save it and call Restart() for a new run, in which the account settings have to be registered
 * again before their values count. Time is moved by adding to now.
 */
#include "engine/base/Crypto.h"
#include "game/core/Features.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/KeyValueSaveData.h"
#include "game/core/LocalPreferences.h"
#include "game/core/PlayTimer.h"
#include "game/core/SaveDataManager.h"
#include "game/core/StringValueStore.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/UserInfoSaveData.h"
#include "tests/game/core/GameTest.h"

#include <fstream>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class RecordsTest : public GameTest {
protected:
    static SystemUserSetting& Setting() { return SystemUserSetting::Instance(); }
    // Reads the raw bytes from the disk, past the stores, so it shows only what has been
    // committed; a file that can't be opened gives empty text.
    std::string FileText() {
        std::ifstream stream(folder / "preferences", std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
};

TEST_F(RecordsTest, TheAccountIsKeptAndCannotBeReadAtAGlance) {
    SecurePreferences::Register(Setting());
    EXPECT_EQ(Setting().GetUserAppVersion(), Device::Version());
    Setting().SetToken("a very secret token");
    Setting().SetLastSaveId(5);
    SecurePreferences::SaveAll();
    SecurePreferences::SetString("SystemUserSetting", "");
    EXPECT_THAT(FileText(), Not(AnyOf(HasSubstr("secret"), HasSubstr("SystemUserSetting"))));
    // Exact equality means mode 0600: a single bit for the group or for others fails the test.
    EXPECT_EQ(std::filesystem::status(folder / "preferences").permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

    Restart();
    // Saving before Register mustn't write the defaults over the stored account; the token read
    // after Register proves that it didn't.
    Setting().Save(); // not loaded yet
    SecurePreferences::Register(Setting());
    EXPECT_EQ(Setting().GetToken(), "a very secret token");
    Setting().ClearAccount();
    EXPECT_EQ(Setting().GetToken(), "");
    EXPECT_EQ(Setting().GetLastSaveId(), 5);

    // Forgets the registered records too, so the SaveAll after it has nothing to write; otherwise
    // the 5 would be back at the next Register.
    SecurePreferences::DeleteAll();
    SecurePreferences::SaveAll(); // of nobody
    SecurePreferences::Register(Setting());
    EXPECT_EQ(Setting().GetLastSaveId(), 0);

    // The file holds the hex MD5 of a record's name as its key; with it the test plants a value
    // that can't be decoded.
    std::string key = Hex(Md5("SystemUserSetting"));
    LocalPreferences::Instance().SetString(key, "from another build");
    LocalPreferences::Instance().Commit();
    Restart();
    SecurePreferences::Register(Setting());
    // This save mustn't cost the unreadable text, which is kept under the same key with .damaged
    // added. The loss is still known in the next run, until ClearAccount.
    Setting().Save();
    EXPECT_EQ(LocalPreferences::Instance().GetString(key + ".damaged"), "from another build");
    Restart();
    SecurePreferences::Register(Setting());
    EXPECT_TRUE(Setting().IsAccountLost()) << "nobody should take him for a new player";
    Setting().ClearAccount();
    EXPECT_FALSE(Setting().IsAccountLost());
    EXPECT_EQ(log.errors.size(), 1u);
    log.errors.clear();
}

TEST_F(RecordsTest, AnAccountAndItsProgressLastFromTheSameMomentOn) {
    SecurePreferences::Register(Setting());
    const std::string before = FileText();
    // Commits inside the callback are held back until it returns, so account and progress reach
    // the file together.
    LocalPreferences::Instance().CommitTogether([&] {
        Setting().SetGameId("anna");
        Setting().Save();
        SaveDataManager::Instance().SaveAll();
        EXPECT_EQ(FileText(), before) << "a game killed now starts with the old ones";
    });
    EXPECT_NE(FileText(), before);
}

TEST_F(RecordsTest, AWrongPassPhraseIsNamed) {
    AssetSingleton<SecurePreferencesSettings>::Instance().passPhrase = "too short";
    EXPECT_THROW(SecurePreferences::SetString("a", "b"), ContentError);
}

TEST_F(RecordsTest, VersionsAreComparedByNumber) {
    struct Case {
        const char *version, *other;
        bool isLower;
    };
    // Parts count as numbers: 1.2.9 is below 1.10.0 because 2 < 10. Where one version runs out of
    // parts first, it is the lower, as 1.2 is below 1.2.0. Malformed text on either side gives
    // false.
    for (Case each : {Case{"1.2.9", "1.10.0", true},
                      {"1.10.0", "1.2.9", false},
                      {"1.2", "1.2.0", true},
                      {"", "1.0", false},
                      {"1.0", "", false},
                      {"1", "2.0", false},
                      {"1.x", "2.0", false},
                      {"1.0.", "2.0", false},
                      {"1.-1", "2.0", false},
                      {"1.0.0.0.0", "2.0", false}})
        EXPECT_EQ(SystemUserSetting::IsVersionLower(each.version, each.other), each.isLower)
            << each.version << " and " << each.other;
}

TEST_F(RecordsTest, AReviewIsAskedForWhenThePlayerHasComeFar) {
    std::string quest;
    // Captures quest by reference, so each later assignment changes the answer the setting gets.
    Features::firstReceivedQuest.SetForThisRun([&] { return quest; });
    SecurePreferences::Register(Setting());
    EXPECT_TRUE(Setting().ShouldAskForReview()) << "the second day is done";
    Setting().AdvanceCheckQuestNumber();
    struct Case {
        const char* quest;
        bool asks;
    };
    for (Case each :
         {Case{"", false}, {"Q_002_08", false}, {"Q_003_01", false}, {"Q_004_01", true}, {"Q_005_01", true}}) {
        quest = each.quest;
        EXPECT_EQ(Setting().ShouldAskForReview(), each.asks) << quest;
    }
    Setting().SetFirstCheckQuestNumber(false); // another account
    quest = "Q_007_02";
    EXPECT_FALSE(Setting().ShouldAskForReview());
    quest = "Q_008_01";
    EXPECT_TRUE(Setting().ShouldAskForReview());
    quest = "Q_013_01"; // by now
    Setting().AdvanceCheckQuestNumber();
    quest = "Q_014_01";
    EXPECT_TRUE(Setting().ShouldAskForReview());
    // Completion sticks: the false after it doesn't take it back.
    Setting().SetReviewComplete(true);
    Setting().SetReviewComplete(false);
    EXPECT_FALSE(Setting().ShouldAskForReview());
}

TEST_F(RecordsTest, DaysOfPlayAreCounted) {
    std::vector<int> reached;
    UserInfoSaveData::retentionReached.Add(&world->root, [&](int day) { reached.push_back(day); });
    auto& info = UserInfoSaveData::Instance();
    info.Load();
    // The second call on one day mustn't count again, and listeners hear of days 3 and 7 only,
    // once each.
    for (int day = 1; day <= 7; ++day, now += TimeSpan{TimeSpan::day}) {
        info.CheckRetention();
        info.CheckRetention();
        EXPECT_EQ(info.GetRetentionDay(), day);
    }
    EXPECT_THAT(reached, ElementsAre(3, 7));
}

TEST_F(RecordsTest, SmallValuesStayInTheirStores) {
    KeyValueSaveData::Instance().SetString("FreeRecharge", "True");
    // Saved without having been loaded, the store writes nothing; else this one entry could
    // replace a whole stored dictionary.
    KeyValueSaveData::Instance().Save();
    EXPECT_FALSE(SaveDataManager::Instance().HasKey("SeverDictionary")) << "it was never loaded";

    LocalPreferences::Instance().SetString("old", "value");
    auto& store = StringValueStore::Instance();
    // Asking for the key moves the value out of LocalPreferences into this store.
    EXPECT_TRUE(store.HasKey("old"));
    EXPECT_FALSE(LocalPreferences::Instance().Has("old"));
    EXPECT_FALSE(store.GetString("none"));

    PlayTimer::Instance();
    now += TimeSpan{90 * TimeSpan::minute};
    PlayTimer::Instance()->Pause();
    EXPECT_EQ(store.GetString("TotalPlayTime"), "\"01:30:00\"");
    LocalPreferences::Instance().Commit();
    Restart();
    EXPECT_EQ(StringValueStore::Instance().GetString("old"), "value");
    // This minute passes before the new run first asks for the timer, so it isn't play time and
    // the total stays at 90.
    now += TimeSpan{TimeSpan::minute};
    EXPECT_EQ(PlayTimer::Instance()->GetPlayTime().TotalMinutes(), 90);
    PlayTimer::Instance()->ResetPlayTime();
    now += TimeSpan{TimeSpan::minute};
    EXPECT_EQ(PlayTimer::Instance()->GetPlayTime().TotalMinutes(), 1);
}

struct Row {
    RECORD(Row, id, count)
    std::string id;
    int count = 0;
};

// Loads a table only for its complaint; empty text means that it loaded. Exceptions other than
// ContentError pass through.
std::string Complaint(const std::string& key, const std::string& sheet = "") {
    try {
        Table<Row>(key, sheet);
    } catch (const ContentError& error) {
        return error.what();
    }
    return "";
}

TEST_F(RecordsTest, TablesSayWhatIsWrongWithThem) {
    auto tables = folder / "tables";
    auto write = [&](const char* file, const char* text) {
        std::filesystem::create_directories((tables / file).parent_path());
        std::ofstream(tables / file) << text;
    };
    write("Fruit.Base/Rows.json", R"([{"id": "apple", "count": 3}, {"id": "pear"}])");
    write("Fruit.Bad/Bad.json", R"([{"id": "apple"}, {"id": 5}])");
    write("Fruit.Bad/Good.json", "[]");
    // A key may be a whole path.
    std::string base = tables / "Fruit.Base", bad = tables / "Fruit.Bad";
    auto rows = Table<Row>(base);
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[0].count, 3);
    EXPECT_TRUE(Table<Row>(bad, "Good").empty());
    // Rows count from 0, so [1] is the second row.
    EXPECT_THAT(Complaint(bad, "Bad"), HasSubstr("Bad.json:[1].id: a text belongs here, not 5"));
    // The name most like the wrong one comes first; by the alphabet Bad would precede Good.
    EXPECT_THAT(Complaint(bad, "Goods"), HasSubstr("no sheet \"Goods\"; there are Good, Bad"));
    EXPECT_THAT(Complaint(tables / "Fruit.Bass"), HasSubstr("no such table; there are Fruit.Base, Fruit.Bad"));
}

} // namespace

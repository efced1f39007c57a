/*
 * Stores preferences in a scratch folder, spoils, blocks or interrupts the storing, and opens the
 * folder again to see what is left. Changes live in memory until Commit, which tells by its result
 * whether they reached the file. A second Preferences on the same folder therefore shows what was
 * really kept. The fixture's log collects the errors, so the tests also settle how often trouble
 * is reported.
 */
#include "engine/base/Preferences.h"
#include "tests/HeardLog.h"

#include <gmock/gmock.h>

#include <chrono>
#include <fstream>

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

struct PreferencesTest : testing::Test {
    // In memory where possible: the disk's pace has nothing to do with what is tested.
    fs::path folder =
        (fs::exists("/dev/shm") ? "/dev/shm" : fs::temp_directory_path()) / fmt::format("preferences-{}", getpid());
    HeardLog log;

    ~PreferencesTest() override { fs::remove_all(folder); }
    // Counts the damaged files that were put aside under a new name; the folder must exist, or the
    // iterator throws.
    int FilesKeptAside() const {
        int count = 0;
        for (auto& entry : fs::directory_iterator(folder))
            count += entry.path().string().find(".damaged-") != std::string::npos;
        return count;
    }
};

TEST_F(PreferencesTest, KeepsWhatWasCommitted) {
    {
        Preferences preferences(folder);
        preferences.SetString("name", "Jürgen \"J\"\n");
        preferences.SetInt("ticks", 638999999999999999);
        preferences.SetInt("gone", 1);
        preferences.Delete("gone");
        EXPECT_TRUE(preferences.Commit());
        // Set after the commit and dropped with the object, so the destructor saves nothing:
        // 638999999999999999 is read back.
        preferences.SetInt("ticks", 5);
    }
    Preferences preferences(folder);
    EXPECT_EQ(preferences.GetString("name"), "Jürgen \"J\"\n");
    EXPECT_EQ(preferences.GetInt("ticks"), 638999999999999999);
    EXPECT_FALSE(preferences.Has("gone"));
    // A text asked for as a number gives the fallback.
    EXPECT_EQ(preferences.GetInt("name", 3), 3);
}

TEST_F(PreferencesTest, DamageLeavesTheBackupAndTheEvidence) {
    {
        Preferences preferences(folder);
        // Two commits, so that the file holds step 2 and the backup step 1.
        for (int i : {1, 2}) {
            preferences.SetInt("step", i);
            preferences.Commit();
        }
    }
    // One byte less is enough for the file to be refused.
    fs::resize_file(folder / "preferences", fs::file_size(folder / "preferences") - 1);
    {
        Preferences preferences(folder);
        EXPECT_EQ(preferences.GetInt("step"), 1);
        EXPECT_EQ(FilesKeptAside(), 1);
        // The backup stood in, so this doesn't count as a loss; below, where both files are
        // spoilt, it does.
        EXPECT_FALSE(preferences.TellsOfLoss());
        preferences.SetInt("step", 3);
        preferences.Commit();
    }
    EXPECT_EQ(Preferences(folder).GetInt("step"), 3);

    // The second one's checksum is that of nothing.
    for (auto text : {"", "00000000"}) {
        for (auto name : {"preferences", "preferences.backup"}) std::ofstream(folder / name) << text;
        Preferences preferences(folder);
        EXPECT_FALSE(preferences.Has("step"));
        EXPECT_TRUE(preferences.TellsOfLoss());
    }
    // One file from the cut above and two from each of the two rounds; each of them was logged
    // once.
    EXPECT_EQ(FilesKeptAside(), 5);
    EXPECT_EQ(log.errors.size(), 5u);
}

// A child commits without pause and says which step it has finished; it is killed at any moment.
TEST_F(PreferencesTest, SurvivesBeingKilled) {
    using Clock = std::chrono::steady_clock;
    int64_t last = 0;
    for (auto end = Clock::now() + std::chrono::seconds(1); Clock::now() < end;) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        pid_t child = fork();
        if (child == 0) {
            Preferences preferences(folder);
            for (int64_t step = last + 1;; step++) {
                preferences.SetInt("first", step);
                // The letter changes with the step and the text is long, so a file mixed from two
                // steps would show against first and last.
                preferences.SetString("long", std::string(20'000, char('a' + step % 26)));
                preferences.SetInt("last", step);
                // _exit skips destructors; otherwise the child would remove the folder its parent
                // still needs.
                if (!preferences.Commit() || write(ends[1], &step, sizeof step) != sizeof step) _exit(1);
            }
        }
        // As long as the parent held this end open, the reading loop below would wait forever
        // after the child's death.
        close(ends[1]);
        // Waits for the first finished step, so there is something to find before the kill.
        ASSERT_EQ(read(ends[0], &last, sizeof last), ssize_t(sizeof last));
        // Spreads the kills over 0 to 1999 microseconds: step 100 gives 3700 % 2000 = 1700.
        usleep(last * 37 % 2000);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        // Reports still in the pipe outlive the child; the last of them is the newest step known
        // to be committed.
        for (int64_t step; read(ends[0], &step, sizeof step) == sizeof step;) last = step;
        close(ends[0]);

        Preferences preferences(folder);
        int64_t found = preferences.GetInt("first");
        // The step under way may have been finished without having been reported.
        ASSERT_TRUE(found == last || found == last + 1) << found << " after " << last;
        ASSERT_EQ(preferences.GetInt("last"), found);
        ASSERT_EQ(preferences.GetString("long"), std::string(found ? 20'000 : 0, char('a' + found % 26)));
        // The next child goes on from what is in the file, which may be one step further than
        // reported.
        last = found;
    }
    EXPECT_EQ(log.errors.size(), 0u);
}

TEST_F(PreferencesTest, ItRunsWithoutAPlaceForItsFile) {
    // A plain file stands where the folder should be, so nothing can be created in it.
    std::ofstream(folder) << "no folder";
    Preferences preferences(folder);
    preferences.SetInt("step", 1);
    EXPECT_FALSE(preferences.Commit());
    // Fails again, but the log below holds one error: the same trouble isn't repeated.
    EXPECT_FALSE(preferences.Commit());
    EXPECT_EQ(preferences.GetInt("step"), 1);
    fs::remove(folder);
    // The same object still has the step in memory and can save it once the way is free.
    EXPECT_TRUE(preferences.Commit()) << "the folder is made anew";
    EXPECT_EQ(Preferences(folder).GetInt("step"), 1);
    EXPECT_THAT(log.errors, testing::ElementsAre(testing::HasSubstr("Not a directory")));
}

TEST_F(PreferencesTest, WhatMayNotBeOpenedIsNotReplaced) {
    fs::create_directories(folder);
    fs::create_symlink("preferences", folder / "preferences"); // nobody gets through to anything there
    Preferences preferences(folder);
    preferences.SetInt("step", 1);
    EXPECT_FALSE(preferences.Commit());
    // A file that can't be opened isn't taken for a missing one, so the commit fails and leaves it
    // in place.
    EXPECT_TRUE(fs::is_symlink(folder / "preferences"));
    EXPECT_EQ(log.errors.size(), 1u);
}

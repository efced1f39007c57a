#pragma once

#include "engine/base/Background.h"
#include "engine/base/Culture.h"
#include "engine/base/Device.h"
#include "engine/base/Random.h"
#include "engine/scene/World.h"
#include "game/core/Features.h"
#include "game/core/Run.h"
#include "game/economy/GoodsManager.h"
#include "game/platform/StandIns.h"
#include "game/tutorial/TutorialManager.h"
#include "game/ui/Unasked.h"
#include "tests/HeardLog.h"

#include <gmock/gmock.h>

#include <filesystem>

// A run of the game on a data folder of its own, on a clock that stands still until a test moves it. Whoever expects
// complaints in the log takes them out of it.
class GameTest : public testing::Test {
protected:
    GameTest() {
        setenv("LANG", "en_US.UTF-8", true); // whatever the machine speaks
        Culture::Set("en");                  // or the test before
        std::filesystem::remove_all(folder);
        Device::SetDataFolder(folder);
        DateTime::SetClock([this] { return now + clockAhead; });
        Uptime::SetClock([this] { return Uptime{deviceStart, {now.ticks}}; });
        Random::Shared() = Random(1);
        Features::isQuestCleared.Set([](auto&) { return true; }); // what quests open is open
        TutorialManager::isTeaching.Set([] { return false; });
        StandIns::areSeen.Set([] { return false; });
        Unasked::isWanted.Set([] { return false; }); // it would cover what tests look at
    }
    ~GameTest() override {
        Run::End();
        DateTime::SetClock({});
        Uptime::SetClock({});
        Device::SetOffline(false);
        std::filesystem::remove_all(folder);
        EXPECT_THAT(log.errors, testing::IsEmpty());
    }

    void Frames(double seconds) {
        for (double left = seconds; left > 1e-6; left -= 1 / 60.) {
            FinishBackgroundWork();
            world->Frame(1 / 60.);
        }
    }
    static int Goods(UserGoodsKind kind) { return GoodsManager::Instance().GetGoods(kind); }
    // What whoever runs the test wishes: WILD=1000
    static int Number(const char* variable, int otherwise) {
        const char* value = std::getenv(variable);
        return value ? std::atoi(value) : otherwise;
    }
    // Of chance: the same in each run, unless he asks for another one with --gtest_random_seed.
    static uint64_t Seed() { return uint64_t(GTEST_FLAG_GET(random_seed)) + 1; }
    // The next start of the game, on the same data.
    void Restart() {
        Run::End();
        world.reset();
        world = std::make_unique<World>();
    }

    // In memory where possible: the disk's pace has nothing to do with what is tested.
    std::filesystem::path folder =
        (std::filesystem::exists("/dev/shm") ? "/dev/shm" : std::filesystem::temp_directory_path()) /
        fmt::format("brasvelt-test-{}", getpid());
    DateTime now = DateTime::Of(2026, 3, 2, 9, 0, 0, DateTime::Kind::Utc);
    TimeSpan clockAhead;           // the player has set the device's clock
    std::string deviceStart = "1"; // another one after the device was off
    HeardLog log;
    std::unique_ptr<World> world = std::make_unique<World>();
};

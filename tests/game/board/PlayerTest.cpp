#include "game/blocks/CollectionManager.h"
#include "game/board/InGameAutoSaver.h"
#include "tests/game/board/Player.h"

#include <fmt/ranges.h>

// How it goes for somebody who does one thing a second, minute by minute, and then visit by visit, four times a day
// until the story is over or he is stuck, tells
//
//   MINUTES=30 DAYS=60 build/unit --gtest_filter=Player*First* --gtest_random_seed=3
class PlayerTest : public Player {
protected:
    void PlayMinute() {
        done.clear();
        for (int second = 0; second < 60; ++second) {
            const int coins = Goods(UserGoodsKind::Coin);
            const int days = daysDone;
            const std::string what = Act();
            if (days < daysDone && Number("DAYS", 0)) Tell(fmt::format("finished day {}", daysDone));
            ++done[what];
            earned[what] += Goods(UserGoodsKind::Coin) - coins;
            Pass(1);
        }
        ++minutesPlayed;
        found = LookAround();
        boredom = found.empty() ? boredom + 1 : 0;
    }
    void Visit(int minutes) {
        step = 1;
        isRegular = true;
        do PlayMinute();
        while (--minutes > 0 && done["idle"] < 20);
    }
    void Tell(const std::string& when) const {
        fmt::print(
            "{}: played {}, energy {} of {} ({} for wishes, {} for free, {} sold), level {}, coins {} ({} for the bag), jewels {}, quests {}, free {}, bag {}, "
            "seen {}; {}; coins from {}; wants: {}; new: {}\n",
            when, minutesPlayed, Goods(UserGoodsKind::Energy), Goods(UserGoodsKind::Energy) + spent, spentOnWishes,
            forFree, sold, UserLevelManager::Instance().Level(), Goods(UserGoodsKind::Coin), paid,
            Goods(UserGoodsKind::Jewel), questsDone, FreeCells(), Bag().Blocks().size(), seen.size(), done, earned,
            fmt::join(wanted | std::views::keys, " "), fmt::join(found, " "));
        auto leftWaiting = pastWishes;
        std::erase_if(leftWaiting, [](auto& quest) { return quest.second < 40; });
        fmt::print("    on the board: {}; energy past the wishes of {}\n", WhatFillsTheBoard(), leftWaiting);
        std::fflush(stdout);
    }
    // How many of each chain, without those of which there are only one or two.
    static std::map<std::string, int> WhatFillsTheBoard() {
        std::map<std::string, int> all;
        for (auto& [cell, block] : Map().Blocks()) ++all[IsTool(*block) ? "items" : block->GetBlockInfo().groupID];
        std::erase_if(all, [](auto& each) { return each.second < 3; });
        return all;
    }
    static void TellBoard() {
        for (int y = 0; y < Grid().GridRow(); ++y)
            for (int x = 0; x < 7; ++x) fmt::print("{:18}{}", At({x, y}), x == 6 ? "\n" : "");
        fmt::print("In the bag: {}\n", fmt::join(Bag().Blocks() | std::views::transform(&Block::ID), " "));
    }

    // What has appeared since the last time.
    std::vector<std::string> LookAround() {
        std::vector<std::string> found;
        auto collection = GameManager::GetManager()->GetObject<CollectionManager>();
        for (auto& info : BlockInfoManager::Instance().GetBlockInfos())
            if (collection->IsDiscovered(info.blockID) && seen.insert(info.blockID).second)
                found.push_back(info.blockID);
        return found;
    }

    std::set<std::string> seen;
    std::vector<std::string> found; // in the last minute
    int boredom = 0;                // how many minutes without anything new
    int minutesPlayed = 0;
    std::map<std::string, int> earned; // coins, by what he did
    std::map<std::string, int> done;   // in the last minute
};

TEST_F(PlayerTest, TheFirstMinutesAreNeverEmpty) {
    Random::Shared() = chance;
    Start();
    InGameAutoSaver::Instance()->Destroy(); // it would take most of the time
    const bool tells = Number("MINUTES", 0);
    for (int minute = 1; minute <= Number("MINUTES", 5); ++minute) {
        PlayMinute();
        if (tells) Tell(fmt::format("{:2}", minute));
        EXPECT_LT(done["idle"], 5) << "seconds without anything to do in minute " << minute;
        EXPECT_LE(boredom, 1) << "minutes without anything new at minute " << minute;
    }
    const DateTime morning = now;
    int idleVisits = 0; // without a quest done
    const int visits = Number("VISITS", 3); // a day
    for (int visit = 1; visit < visits * Number("DAYS", 0) && idleVisits < 12; ++visit) {
        if (QuestManager::Instance().IsAllQuestCleared()) break;
        now = std::max(now, morning + TimeSpan::FromHours(visit / visits * 24 + visit % visits * 18. / visits));
        const int before = questsDone;
        Visit(30 / visits);
        idleVisits = questsDone == before ? idleVisits + 1 : 0;
        Tell(fmt::format("day {}, visit {}", visit / visits + 1, visit % visits + 1));
        if (visit % 20 == 19) TellBoard();
    }
    if (tells) TellBoard();
}

TEST_F(PlayerTest, WhoStaysWithOneProducerRunsOutOfEnergy) {
    Random::Shared() = chance;
    SaveDataManager::Instance().SetString("Main_CheckOutUserLevel", "50");
    Start(Saved({{"MAILBOX_06", {3, 4}}, {"MAILBOX_06", {3, 5}}, {"OVEN_06", {2, 4}}}));
    helpsNeighbours = false;
    int minutes = 0;
    while (Goods(UserGoodsKind::Energy) > 0 && ++minutes < 15) PlayMinute();
    EXPECT_LT(minutes, 15);
}

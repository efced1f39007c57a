#include "game/blocks/CollectionManager.h"
#include "game/board/InGameAutoSaver.h"
#include "tests/game/board/Player.h"

#include <fmt/ranges.h>

// How the game goes for somebody who has half an hour a day and does one thing a second. People look, think and watch
// the films besides, which takes them an hour. He comes VISITS times a day, for so many DAYS or until the story is
// over. With TELL he says how it goes:
//
//   TELL=1 DAYS=60 VISITS=3 build/unit --gtest_filter=Player*Story* --gtest_random_seed=3
class PlayerTest : public Player {
protected:
    void PlayMinute() {
        done.clear();
        const int questsBefore = questsDone;
        for (int second = 0; second < 60; ++second) {
            const int coins = Goods(UserGoodsKind::Coin);
            const std::string what = Act();
            ++done[what];
            earned[what] += Goods(UserGoodsKind::Coin) - coins;
            Pass(1);
        }
        ++minutesPlayed;
        found = LookAround();
        boredom = found.empty() && questsDone == questsBefore ? boredom + 1 : 0;
    }
    void Tell(const std::string& when) const {
        if (!Number("TELL", 0)) return;
        auto leftWaiting = pastWishes;
        std::erase_if(leftWaiting, [](auto& quest) { return quest.second < 40; });
        fmt::print(
            "{}: {} quests and {} days done in {} minutes; level {}, {} coins, {} jewels, {} free cells, {} in the bag\n"
            "    did {}, wants {}, new {}\n"
            "    energy: {} left, {} spent, {} of it for wishes, {} more for free, {} sold, past the wishes of {}\n"
            "    coins from {}; many on the board: {}\n",
            when, questsDone, daysDone, minutesPlayed, UserLevelManager::Instance().Level(), Goods(UserGoodsKind::Coin),
            Goods(UserGoodsKind::Jewel), FreeCells(), Bag().Blocks().size(), done, wanted, found,
            Goods(UserGoodsKind::Energy), spent, spentOnWishes, forFree, sold, leftWaiting, earned,
            WhatFillsTheBoard());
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
        if (!Number("TELL", 0)) return;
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

    // Events bring him so much each day, from the second one on.
    void PlayStory(const std::vector<RewardGoodsInfo>& events, int mostCoins) {
        Random::Shared() = chance;
        Start();
        InGameAutoSaver::Instance()->Destroy(); // it would take most of the time
        for (int minute = 1; minute <= 30; ++minute) {
            PlayMinute();
            Tell(fmt::format("minute {}", minute));
            EXPECT_LT(done["idle"], 5) << "seconds without anything to do in minute " << minute;
            EXPECT_LE(boredom, 2) << "minutes without anything new at minute " << minute;
            EXPECT_GE(questsDone, minute / 2) << "quests after minute " << minute;
        }
        const DateTime morning = now;
        const int visits = Number("VISITS", 3);
        int day = 1, visit = 1, idleVisits = 0;
        step = 1;
        isRegular = true;
        const int lastDay = Number("DAYS", 7);
        while (!QuestManager::Instance().IsAllQuestCleared() && idleVisits < 4) {
            if (++visit > visits) ++day, visit = 1;
            if (day > lastDay) break;
            if (visit == 1)
                for (auto& [kind, count] : events) GoodsManager::Instance().AddGoods(kind, count);
            now = std::max(now, morning + TimeSpan::FromHours((day - 1) * 24 + (visit - 1) * 18. / visits));
            const std::string when = fmt::format("day {}, visit {}", day, visit);
            const int before = questsDone;
            int minutes = 0;
            do PlayMinute();
            while (++minutes < 30 / visits && done["idle"] < 20);
            idleVisits = questsDone == before ? idleVisits + 1 : 0;
            Tell(when);
            if (visit == visits && day % 5 == 0) TellBoard();
            EXPECT_GE(FreeCells(), day < 10 ? 0 : 5) << "free cells on " << when;
            EXPECT_LT(Goods(UserGoodsKind::Coin), mostCoins) << "coins without use on " << when;
        }
        EXPECT_LT(idleVisits, 4) << "visits without a quest done";
        // All 234 take between four and seven weeks.
        EXPECT_LE(questsDone, 66 + 6 * day);
        EXPECT_GE(questsDone, 30 + 4 * day);
        for (auto& [quest, energy] : pastWishes) EXPECT_LE(energy, 120) << "energy did nothing for " << quest;
    }

    std::set<std::string> seen;
    std::vector<std::string> found; // in the last minute
    int boredom = 0;                // how many minutes without a new block or quest
    int minutesPlayed = 0;
    std::map<std::string, int> earned; // coins, by what he did
    std::map<std::string, int> done;   // in the last minute
};

TEST_F(PlayerTest, TheStoryNeverWaitsAndLastsSomeWeeks) { PlayStory({}, 5000); }

// All that docs/economy.md allows them beyond what they take.
TEST_F(PlayerTest, EventsLeaveTheStoryItsWeeks) {
    PlayStory({{UserGoodsKind::Energy, 100}, {UserGoodsKind::Coin, 200}, {UserGoodsKind::Jewel, 13}}, 7000);
}

TEST_F(PlayerTest, WhoStaysWithOneProducerRunsOutOfEnergy) {
    Random::Shared() = chance;
    SaveDataManager::Instance().SetString("Main_CheckOutUserLevel", "50");
    Start(Saved({{"MAILBOX_06", {3, 4}}, {"MAILBOX_06", {3, 5}}, {"OVEN_06", {2, 4}}}));
    int minutes = 0;
    while (Goods(UserGoodsKind::Energy) > 0 && ++minutes < 15) PlayMinute();
    EXPECT_LT(minutes, 15);
}

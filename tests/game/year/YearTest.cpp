#include "game/events/EventIcon.h"
#include "game/town/homes/HouseInfoManager.h"
#include "tests/game/year/Resident.h"

#include <fmt/ranges.h>

// Somebody lives through more than a year of the whole game. What turns out wrong is told once, with its first day.
//
//   TELL=1 DAYS=400 EVERY=1 VISITS=3 MINUTES=30 FIRST=2028-02-29 AWAY=90 build/unit --gtest_filter='Year*'
//
// He comes EVERY so many days, so many times, and has so many minutes a day. AWAY is for how long he goes away after
// two months. With TELL he keeps a diary.
class YearTest : public Resident {
protected:
    const int days = Number("DAYS", 400), every = Number("EVERY", 9), visits = Number("VISITS", 1),
              minutes = Number("MINUTES", 3), away = Number("AWAY", 0);
    const bool isRegularGuest = every == 1 && minutes >= 30;

    void Live(DateTime first) {
        Random::Shared() = chance;
        const DateTime start = DateTime{first.ticks, DateTime::Kind::Utc} + TimeSpan::FromHours(9);
        now = start;
        Open();
        for (; day < days && !HasFatalFailure(); day += every) {
            if (day >= 60 && day < 60 + away) continue;
            // Who comes seldom would never hear the end of the story, and what begins with it.
            if (!isRegularGuest && day >= 60 && !QuestManager::Instance().IsAllQuestCleared())
                QuestManager::Instance().JumpTo("the end");
            for (int visit = 0; visit < visits; ++visit) {
                now = std::max(now, start + TimeSpan::FromDays(day) + TimeSpan::FromHours(visit * 12. / visits));
                Visit(minutes / visits);
            }
            coins.push_back(Goods(UserGoodsKind::Coin));
            if (coins.size() % 7) continue;
            Tell();
            Close();
            Open();
        }
        if (isRegularGuest) LookBack();
    }

private:
    void Expect(bool isTrue, const std::string& otherwise) {
        if (!isTrue && faults.insert(otherwise).second) ADD_FAILURE() << otherwise << ", first on " << now.Text();
    }

    void LookAround() override {
        std::vector<std::string> icons;
        for (EventIcon* icon : world->root.AllBelow<EventIcon>())
            if (static_cast<UILayoutChildBase*>(icon)->IsVisible()) icons.push_back(icon->object->name);
        // Whoever comes seldom has gifts left on his doorstep when he hears the end of the story, as nobody else has.
        Expect(icons.size() <= (isRegularGuest ? 5 : 6), fmt::format("Too many icons: {}", icons));

        std::map<std::string, std::string> askers; // by the chain that they ask for
        for (LiveEvent* event : LiveEvent::All()) {
            const std::string name = ClassName(typeid(*event));
            const Habit& habit = HabitOf(name);
            if (habit.isDue && habit.IsOpen())
                Expect(event->IsOn() == habit.isDue(now), name + (event->IsOn() ? " is on" : " isn't on"));
            if (!event->IsOn() || name == "PassEventManager") continue; // the cat only looks at things
            for (auto& id : event->WantedBlocks()) {
                const std::string& chain = BlockInfoManager::Instance().GetBlockInfo(id)->groupID;
                const std::string& asker = askers.try_emplace(chain, name).first->second;
                Expect(asker == name, fmt::format("{} and {} ask for {}", asker, name, chain));
            }
        }
        for (auto& letter : PostBoxManager::Instance().GetLocalPosts())
            Expect(!PostBoxPresents::WhatHeLacks(letter.GetRewards()).IsEmpty(),
                   "An empty letter: " + letter.titleKey.value_or(""));
        if (!InGameGrid::Instance()) return;
        for (auto& [cell, block] : Map().Blocks()) {
            const bool isPoint = block->ID().starts_with("GAMBLE_POINT"), isNote = block->ID().starts_with("MEMO");
            Expect(!isPoint || GambleEventManager::Instance().IsOn(), "The doors have left " + block->ID());
            Expect(!isNote || RankingManager::Instance().IsOn(), "The race has left " + block->ID());
        }
    }

    void LookWhyIdle() override { Expect(Goods(UserGoodsKind::Energy) < 10, "He finds nothing to do, and has energy"); }

    // What holds for whoever has an hour a day.
    void LookBack() {
        for (size_t i = 7; i < coins.size(); ++i)
            Expect(*std::min_element(coins.begin() + int(i) - 7, coins.begin() + int(i)) <= 7000,
                   fmt::format("More than 7,000 coins lie about for a week, in the {}th, too", i / 7));
        Expect(fromEvents[UserGoodsKind::Coin] < 200 * days, "Events give too many coins");
        Expect(fromEvents[UserGoodsKind::Jewel] < 13 * days, "Events give too many jewels");
        Expect(QuestManager::Instance().IsAllQuestCleared(), "The story has no end");
        if (days < 400 || away > 0) return;
        for (auto id : {"SEASON_2_LETTER", "SEASON_1_HOLE", "SEASON_BEACH", "SEASON_1_SANDCASTLE", "SEASON_1_STORES",
                        "SEASON_PUMPKIN", "SEASON_2_TREE", "ANNIVERSARY_GIFTS", "POLARBEAR_ICECREAM",
                        "POLARBEAR_CASTLE", "ANNIVERSARY_PODIUM"})
            Expect(HouseInfoManager::Instance().IsOwnedHouse(id), fmt::format("He has never won {}", id));
    }

    void Note(const std::string& what, UserGoodsKind kind, int count) override {
        won[NameOf(kind)][what] += count;
        if (Habits().contains(what)) fromEvents[kind] += count;
    }

    void Tell() {
        if (!Number("TELL", 0)) return;
        std::vector<std::string> on;
        for (LiveEvent* event : LiveEvent::All())
            if (event->IsOn()) on.push_back(ClassName(typeid(*event)));
        fmt::print(
            "{}, day {}: {} quests, level {}, {} coins, {} jewels, {} energy; {} spent, {} for free, {} sold; "
            "{} free cells, {} in the bag; saves {} KB; {}\n",
            now.Text().substr(0, 10), day, questsDone, UserLevelManager::Instance().Level(), Goods(UserGoodsKind::Coin),
            Goods(UserGoodsKind::Jewel), Goods(UserGoodsKind::Energy), spent, forFree, sold, FreeCells(),
            Bag().Blocks().size(), file_size(folder / "preferences") / 1024, on);
        if (coins.size() % 28 == 0)
            for (auto& [kind, by] : std::exchange(won, {})) fmt::print("    {} in 28 days with him: {}\n", kind, by);
        std::fflush(stdout);
    }

    int day = 0;
    std::vector<int> coins; // in the evenings
    std::map<UserGoodsKind, int> fromEvents;
    std::map<std::string, std::map<std::string, int>> won;
    std::set<std::string> faults; // that he has told
};

TEST_F(YearTest, WhoeverLivesInTheTownHasSomethingToDoAndNothingTooMuch) {
    const char* first = std::getenv("FIRST");
    Live(*DateTime::Parse(first ? first : "2028-02-29"));
}

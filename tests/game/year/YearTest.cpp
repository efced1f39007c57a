#include "game/events/EventIcon.h"
#include "game/town/homes/HouseInfoManager.h"
#include "tests/game/year/Resident.h"

#include <fmt/ranges.h>

// Somebody lives through more than a year of the whole game. What turns out wrong is told once, with its first day.
//
//   TELL=1 DAYS=400 EVERY=1 VISITS=3 MINUTES=30 FIRST=2028-02-29 AWAY=90 build/unit --gtest_filter='Year*'
//
// He comes EVERY so many days, so many times, and has so many minutes a day; AWAY is how long he goes away after two
// months. With TELL he keeps a diary.
class YearTest : public Resident {
protected:
    void Live(int days, int every, int visits, int minutes, const char* first) {
        Random::Shared() = chance;
        const DateTime start = DateTime{DateTime::Parse(first)->ticks, DateTime::Kind::Utc} + TimeSpan::FromHours(9);
        now = start;
        Open();
        for (day = 0; day < days && !HasFatalFailure(); day += every) {
            if (const int away = Number("AWAY", 0); away > 0 && day >= 60 && day < 60 + away) continue;
            for (int visit = 0; visit < visits; ++visit) {
                now = std::max(now, start + TimeSpan::FromDays(day) + TimeSpan::FromHours(visit * 12. / visits));
                Visit(minutes / visits);
            }
            if (every == 1 && minutes >= 30) LookBack();
            if (day / 7 != (day + every) / 7) {
                Tell();
                Close();
                Open();
            }
        }
        for (auto& [what, when] : faults) ADD_FAILURE() << what << ", first on " << when;
    }

private:
    void Expect(bool isTrue, const std::string& otherwise) {
        if (!isTrue) faults.try_emplace(otherwise, now.Text().substr(0, 10));
    }

    void LookAround() override {
        std::vector<std::string> icons;
        for (EventIcon* icon : world->root.AllBelow<EventIcon>())
            if (static_cast<UILayoutChildBase*>(icon)->IsVisible()) icons.push_back(icon->object->name);
        Expect(icons.size() <= 5, fmt::format("Too many icons: {}", icons));

        auto& quests = QuestManager::Instance();
        std::map<std::string, std::string> askers; // by the chain that they ask for
        for (LiveEvent* event : LiveEvent::All()) {
            const std::string name = ClassName(typeid(*event));
            const Habit& habit = Habits().at(name);
            if (habit.isDue &&
                (habit.after == lastWish ? quests.IsAllQuestCleared() : quests.IsQuestCleared(habit.after)))
                Expect(event->IsOn() == habit.isDue(now), name + (event->IsOn() ? " is on" : " isn't on"));
            if (!event->IsOn() || name == "PassEventManager") continue; // the cat only looks at things
            for (auto& id : event->WantedBlocks()) {
                const std::string& chain = BlockInfoManager::Instance().GetBlockInfo(id)->groupID;
                const std::string& asker = askers.try_emplace(chain, name).first->second;
                Expect(asker == name, fmt::format("{} and {} ask for {}", asker, name, chain));
            }
        }
    }

    void LookWhyIdle() override {
        const int energy = Goods(UserGoodsKind::Energy);
        if (energy < 10) return;
        ++stuck;
        if (Number("TELL", 0))
            fmt::print("  {}: nothing to do with {} energy, {} free cells\n", now.Text(), energy, FreeCells());
    }

    void LookBack() {
        coins.push_back(Goods(UserGoodsKind::Coin));
        const size_t week = std::min<size_t>(coins.size(), 7);
        Expect(week < 7 || *std::min_element(coins.end() - 7, coins.end()) <= 7000, "More than 7,000 coins lie about");
    }

    void Note(const std::string& what, UserGoodsKind kind, int count) override {
        won[fmt::format("{}", NameOf(kind))][what] += count;
    }

    void Tell() {
        if (!Number("TELL", 0)) return;
        size_t bytes = 0, largest = 0;
        std::string name;
        for (auto& file : std::filesystem::directory_iterator(folder)) {
            if (file.path().filename().string().starts_with("server")) continue;
            bytes += file.file_size();
            if (file.file_size() > largest) largest = file.file_size(), name = file.path().filename();
        }
        std::vector<std::string> on;
        for (LiveEvent* event : LiveEvent::All())
            if (event->IsOn()) on.push_back(ClassName(typeid(*event)));
        fmt::print(
            "{}, day {}: {} quests, level {}, {} coins, {} jewels, {} energy; {} spent, {} for free, {} sold; "
            "{} free cells, {} in the bag; saves {} KB, {} of it {}; {}\n",
            now.Text().substr(0, 10), day, questsDone, UserLevelManager::Instance().Level(), Goods(UserGoodsKind::Coin),
            Goods(UserGoodsKind::Jewel), Goods(UserGoodsKind::Energy), spent, forFree, sold, FreeCells(),
            Bag().Blocks().size(), bytes / 1024, largest / 1024, name, on);
        if (day / 28 != (day + 7) / 28)
            for (auto& [kind, by] : std::exchange(won, {})) fmt::print("    {} in these four weeks: {}\n", kind, by);
        std::fflush(stdout);
    }

    static constexpr const char* lastWish = "Q_022_11";
    int day = 0, stuck = 0;
    std::vector<int> coins; // in the evenings
    std::map<std::string, std::map<std::string, int>> won;
    std::map<std::string, std::string> faults;
};

TEST_F(YearTest, WhoeverLivesInTheTownHasSomethingToDoAndNothingTooMuch) {
    const char* first = std::getenv("FIRST");
    Live(Number("DAYS", 400), Number("EVERY", 4), Number("VISITS", 1), Number("MINUTES", 5),
         first ? first : "2028-02-29");
}

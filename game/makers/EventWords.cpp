#include "game/blocks/BlockFactory.h"
#include "game/board/InGameGrid.h"
#include "game/events/LiveEvent.h"
#include "game/makers/PassTime.h"
#include "game/makers/Words.h"
#include "game/town/quests/MissionGiver.h"

static LiveEvent& Find(const std::string& className) {
    if (auto event = LiveEvent::Find(className)) return *event;
    throw PlayError("there is no such event here");
}

static const Choices events("event", [] {
    std::vector<Choice> choices;
    for (LiveEvent* event : LiveEvent::All())
        choices.push_back(
            {ClassName(typeid(*event)), event->IsOn() ? "on until " + event->End().Text().substr(0, 16) : ""});
    return choices;
});

// Time passes until the event is on, and it opens: "event TrainingEventManager".
static const Cheat event("event", [](Words& words) {
    LiveEvent& event = Find(Next<std::string>(words));
    const DateTime now = TimeManager::Instance().GetNow();
    int days = 0;
    while (!event.Next(now.AddDays(days)))
        if (++days > 366) throw PlayError("it doesn't come within a year: the story may not be far enough");
    if (days) passTime(TimeSpan::FromDays(days));
    LiveEvent::LookAtAll();
    event.Open();
});

// What tools/year writes: the rows of events that have other dates each year, from this one on.
static const Cheat years("years", [](Words&) {
    const int year = TimeManager::Instance().GetNow().Year();
    const std::string tool = Content::Path("..", "tools", "year");
    if (std::system(fmt::format("'{}' write {} {}", tool, year, year + 10).c_str()))
        throw PlayError("tools/year can't write them");
});

// What somebody asks for lies on the board: "wanted TrainingEventManager", "wanted wishes".
static const Cheat wanted("wanted", [](Words& words) {
    const auto who = Next<std::string>(words);
    for (auto& blockID : who == "wishes" ? MissionGiver::Current().GetWantedBlocks() : Find(who).WantedBlocks()) {
        const auto free = InGameGrid::Instance()->GetGridMap().FindEmptyGridPoints({0, 0}, 1);
        if (free.empty()) throw PlayError("the board is full");
        BlockFactory::CreateBlock(blockID, free.front(), BlockAddCause::None);
    }
});

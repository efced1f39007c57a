#include "game/events/LiveEvent.h"
#include "game/events/gifts/SurvivalRewardManager.h"
#include "game/events/gifts/UIPopupSurvival.h"
#include "game/events/pass/PassEventManager.h"
#include "game/makers/PassTime.h"
#include "game/makers/Words.h"
#include "game/town/quests/MissionGiver.h"
#include "game/ui/UIManager.h"

static LiveEvent& Find(const std::string& className) {
    if (auto event = LiveEvent::Find(className)) return *event;
    std::vector<std::string> names;
    for (auto event : LiveEvent::All()) names.push_back(ClassName(typeid(*event)));
    throw PlayError(fmt::format("there is no {} in this scene; there are {}", className, Closest(className, names)));
}

// Time passes until the event is on, and it opens: "event TrainingEventManager".
static const Cheat event("event", [](Words& words) {
    LiveEvent& event = Find(Next<std::string>(words));
    if (TimeManager::Instance().IsFrozen()) throw PlayError("the clocks stand still until the server has answered");
    // It may have nothing to show, as the cat on the first morning of a month.
    auto isThere = [&event] {
        return event.Next(TimeManager::Instance().GetNow()) && (LiveEvent::LookAtAll(), event.IsShown());
    };
    // Day by day, as tables know the dates of their own year only.
    for (int days = 0; !isThere(); passTime(TimeSpan::FromDays(1)))
        if (++days > 366) throw PlayError("it doesn't come within a year: the story may not be far enough");
    event.Open();
});

// So many merges for the cat's month: "merged 100".
static const Cheat merged("merged", [](Words& words) {
    for (int left = Next<int>(words); left > 0; --left) PassEventManager::Instance().Count(PassMissionKind::MERGE, "");
});

static const Choices parcels("parcel", [] {
    std::vector<Choice> choices;
    for (auto& parcel : SurvivalRewardManager::Instance().All()) choices.push_back({parcel.id, parcel.sender});
    return choices;
});

// Shows one of the parcels that come for so many days in town. Only one that is due brings something.
static const Cheat parcel("parcel", [](Words& words) {
    auto& all = SurvivalRewardManager::Instance().All();
    const auto found = std::ranges::find(all, Next<std::string>(words), &SurvivalInfo::id);
    if (found == all.end()) throw PlayError("there is no such parcel");
    UIManager::Instance()->OpenPopup<UIPopupSurvival>([&](auto& popup) { popup.Init(*found); });
});

// What tools/year writes: the rows of events that have other dates each year, from this one on.
static const Cheat years("years", [](Words&) {
    const int year = TimeManager::Instance().GetNow().Year();
    const std::string tool = Content::Path("..", "tools", "year");
    if (std::system(fmt::format("'{}' write {} {}", tool, year, year + 9).c_str()))
        throw PlayError("tools/year can't write them");
});

static std::vector<std::string> WantedBy(const std::string& who) {
    if (who == "wishes") return MissionGiver::Current().GetWantedBlocks();
    if (who != "events") return Find(who).WantedBlocks();
    std::vector<std::string> all;
    for (LiveEvent* event : LiveEvent::All())
        if (event->IsOn()) std::ranges::copy(event->WantedBlocks(), std::back_inserter(all));
    return all;
}

// What somebody asks for lies on the board: "wanted TrainingEventManager", "wanted events", "wanted wishes".
static const Cheat wanted("wanted", [](Words& words) {
    for (auto& blockID : WantedBy(Next<std::string>(words))) DoCheats("make " + blockID);
});

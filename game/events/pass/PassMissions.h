#pragma once

#include "game/core/DayMark.h"
#include "game/events/pass/PassTables.h"

// Something behind which mice sit, and how far it is done.
struct PassMissionItemData {
    RECORD(PassMissionItemData)
    std::string mid;
    int currentCount = 0;
    std::optional<CountdownTimer> period; // of those that are there for a while
    bool expired = false;                 // taken: the period is the pause until there is something new

    // Nobody does more in a month. A damaged save that says so would keep the game busy for ever.
    static int Sane(int count) { return count < 0 || count > 100'000 ? 0 : count; }
    void WasRead() { currentCount = Sane(currentCount); }

    // None if this version doesn't know it any more.
    const PassMissionInfo* Info() const;
    bool IsComplete() const { return Info() && !expired && currentCount >= Info()->count; }
};

// Where the mice come from. What is asked for at any moment follows from the tables; this is what the player has done.
// Whoever looks gets what is there by then, so nothing has to watch the clock.
class PassMissions {
public:
    RECORD(PassMissions)

    // In the order in which they are shown.
    const std::vector<PassMissionItemData>& Items() const { return items; }
    // Takes out what is over, and brings what is new.
    void Renew(const PassConfig& config);
    // Something of that kind has happened. Each mission counts it by itself.
    void Count(PassMissionKind kind, const std::string& blockID, bool hasPassItem);
    // Once a day.
    void LookIn();
    int CompleteCount() const;
    // All that is done, one for each time. Nobody gets it again.
    std::vector<const PassMissionInfo*> Take(const PassConfig& config);

private:
    std::optional<PassMissionItemData> PickSelectMission(const PassConfig& config) const;
    std::optional<PassMissionItemData> Renewed(const PassMissionItemData& item, const PassConfig& config) const;

    std::vector<PassMissionItemData> items;
    int days = 0;  // on which he has looked in
    int links = 0; // that he has taken of the chain that counts them
    DateTime lastDay;
    Since since; // the same on the clock that nobody can turn
};

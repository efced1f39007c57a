#pragma once

#include "engine/scene/Routine.h"
#include "game/core/AppEventLog.h"
#include "game/economy/RewardItem.h"

class WaitingCounters;

// What the player has just won. It is his already; the counters of the HUD wait for it to fly there. They go on when it
// has arrived, or when the last copy of this ends.
class Earned {
public:
    // False if there was nothing to win any more.
    explicit operator bool() const { return counters != nullptr; }

    // Shows how it gets to where it belongs, from a place in the world or from the icons that the player sees. Who
    // awaits it waits for stamps only, which come out of their envelopes: whatever else flies needs nobody.
    RoutineHandle Fly(Vec2 from) const;
    RoutineHandle Fly(const std::vector<RewardItemView>& icons) const;
    // What he has had for a while. The counters know of it, and it flies only for show.
    static Earned Before(const Rewards& rewards);

    Rewards rewards; // with the stamps that were drawn

private:
    friend Earned Earn(Rewards, EarnPlacement, const std::function<bool()>&, EarnSource);

    std::shared_ptr<WaitingCounters> counters;
};

// The road for whatever is won, as `Pay` is for what is bought. It gives all kinds of rewards: houses and animals come
// as letters, places in the bag wait there. `note` writes down that the player has had it, or returns false if he has
// had it before: then he gets nothing. Both are in the same save, however the game ends.
//
//   Earn(row.rewards, EarnPlacement::DAILY_MISSION, [&] { return taken->insert(row.id).second; }).Fly(icons);
Earned Earn(Rewards rewards, EarnPlacement placement, const std::function<bool()>& note,
            EarnSource source = EarnSource::FREE);

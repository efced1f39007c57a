#pragma once

#include "game/core/Singleton.h"
#include "game/core/Timers.h"
#include "game/economy/Earn.h"
#include "game/events/LiveEvent.h"

// The squirrel's free samples: two a day, the second some hours after the first.
class DailyRewardManager : public Singleton<DailyRewardManager>, public LiveEvent {
public:
    // Whether the player could have one now, or in a while.
    bool CanReceive(TimeSpan later = {}) const;
    static constexpr TimeSpan pause{5 * TimeSpan::hour};

    Earned Receive();

    // The first one of all, so that he knows the squirrel.
    bool WantsToOpen() const override { return received->receivedDate == DateTime(); }

private:
    static Rewards DrawReward();
    std::optional<Occasion> Next(DateTime now) const override;
    UIPopupBase* OpenPopup() override;

    struct DailyRewardData {
        RECORD(DailyRewardData)
        DateTime receivedDate;
        int receivedCount = 0; // on that day
        Since since;           // the same time, whatever becomes of the clock
    };
    Saved<DailyRewardData> received{*this, "DailyRewardData"};
};

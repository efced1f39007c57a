#pragma once

#include "game/core/Singleton.h"
#include "game/economy/Earn.h"
#include "game/events/LiveEvent.h"

ENUM(SurvivalRewardType, NONE, SURVIVAL, ANNIVERSARY, COMEBACK)

// A reason for a parcel.
struct SurvivalInfo {
    RECORD(SurvivalInfo)
    std::string id;
    std::string unlock_quest; // cleared
    SurvivalRewardType type = SurvivalRewardType::NONE;
    int period = 0; // in days: of the story, since he first came, or without him
    bool repeat = false;
    Rewards reward;
    std::string sender;
    std::vector<std::string> beside; // pictures of what the sender talks about
};

struct SurvivalReceiveRecord {
    RECORD(SurvivalReceiveRecord)
    SurvivalRewardType type = SurvivalRewardType::NONE;
    std::string id;
    std::vector<int64_t> receiveTime;
    int receiveCount = 0;
};

struct SurvivalReceiveHistory {
    RECORD(SurvivalReceiveHistory)
    std::vector<SurvivalReceiveRecord> receiveData;
    Instant lastVisit;
    int daysAway = 0; // the longest time without him for which he hasn't had a parcel
};

// Somebody in town counts the player's days, and finds a reason for a parcel: so many days of the story, a birthday of
// his account, or that he is back. Each waits until he unpacks it.
class SurvivalRewardManager : public Singleton<SurvivalRewardManager>, public LiveEvent {
public:
    const std::vector<SurvivalInfo>& All() const { return rows; }
    // The next one, or none.
    const SurvivalInfo* Due(DateTime now) const;
    Earned Receive(const SurvivalInfo& info);

    bool WantsToOpen() const override { return true; }

private:
    void Init() override;
    void Loaded() override;
    const SurvivalReceiveRecord* RecordOf(const std::string& id) const;
    bool IsDue(const SurvivalInfo& info, DateTime now) const;
    std::optional<Occasion> Next(DateTime now) const override;
    UIPopupBase* OpenPopup() override;

    std::vector<SurvivalInfo> rows;
    Saved<SurvivalReceiveHistory> history{*this, "SurvivalReward"};
};

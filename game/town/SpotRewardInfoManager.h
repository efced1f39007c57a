#pragma once

#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/core/Timers.h"
#include "game/economy/Earn.h"

struct SpotRewardInfo {
    RECORD(SpotRewardInfo, spotRewardID, ratio, jsonRewards)
    std::string spotRewardID;
    int ratio = 0; // how often it is drawn
    Rewards jsonRewards;
};

struct SpotRewardData {
    RECORD(SpotRewardData, spotRewardInfo, isSpecial, getRewardDateTime)
    SpotRewardInfo spotRewardInfo;
    bool isSpecial = false;                 // for a film
    std::optional<Since> getRewardDateTime; // once it's taken. In a while another one lies somewhere.
};

// The small gifts that lie about in the town, three at a time. Every fifth one is a larger one, for a film.
class SpotRewardInfoManager : public Singleton<SpotRewardInfoManager>, public ISaveLoad {
public:
    Event<> received;

    // Sees to it that there are three, at the places that the player can get to.
    void Refresh(const std::vector<std::string>& places);
    // What waits at a place, or none.
    const SpotRewardData* Find(const std::string& place) const;
    Earned Receive(const std::string& place);
    // It's gone.
    void GiveAway(const std::string& place);

private:
    void Init() override;
    bool CreateRunningSpot(const std::string& place);

    Saved<std::map<std::string, SpotRewardData>> runningSpots{*this, "Main_RunningSpots"};
    Saved<int> count{*this, "Main_SpotPointReceiveCount"}; // since the last large one
    std::vector<SpotRewardInfo> normal, special;
};

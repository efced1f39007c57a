#pragma once

#include "game/core/Singleton.h"
#include "game/economy/Earn.h"
#include "game/events/LiveEvent.h"

ENUM(Weekday, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)

// One of the teacher's lists. Each thing on it is paid when it is brought, and all of them together once more.
struct TrainingRoundData {
    RECORD(TrainingRoundData)
    int round = 0; // from 1 on
    std::string mid;
    OrderedMap<std::string, bool> missionBlocks; // what has been brought
    std::vector<int> stepCoinReward;             // for the first thing, the second...
    Rewards reward;
    bool isRewarded = false;

    int CurrentStep() const;
    bool IsComplete() const { return CurrentStep() == int(missionBlocks.size()); }
    bool IsRemainMissionBlock(const std::string& blockID) const;
};

struct TrainingEventData : EventProgress {
    EXTENDED_RECORD(TrainingEventData, EventProgress)
    std::string teacher;
    std::vector<TrainingRoundData> rounds;
    std::vector<std::string> haveTaught; // since the last time that all of them had
};

// The apprentice: for four days a neighbour teaches his trade, which is fetching what stands on his lists.
class TrainingEventManager : public Singleton<TrainingEventManager>, public LiveEventWith<TrainingEventData> {
public:
    TrainingEventManager() : LiveEventWith("TrainingEvent") {}

    const TrainingEventData& TrainingEventInfo() const { return *progress; }
    // The list that is open, or none when all have been done and paid.
    const TrainingRoundData* CurrentRoundData() const;

    // Hands over one thing of the open list, and takes what the whole list brings. Nothing if it can't be.
    Earned SetMissionBlock(const std::string& blockID);
    Earned ReceiveReward();

    int News() const override;
    std::vector<std::string> WantedBlocks() const override;

private:
    struct TrainingConfig {
        RECORD(TrainingConfig)
        DateTime limitDate; // the first row counts whose date is still to come, else the last
        int index = 0;
        // In a week that begins on Monday. None at all if they are the wrong way round.
        Weekday startday = Weekday::Monday, endday = Weekday::Monday;
        TimeSpan starttime, endtime;
        std::string unlock;
        int trainingcount = 0;
    };
    struct TrainingMission {
        RECORD(TrainingMission)
        int index = 0, level = 0; // for which config, and as which list
        std::string mid, unlock;
        std::vector<std::string> missionblock;
        std::vector<int> stepcoinreward;
        Rewards completereward;
    };
    struct TrainingCharacter {
        RECORD(TrainingCharacter)
        std::string character, unlock;
    };

    void Init() override;
    void Loaded() override;
    const TrainingConfig& ConfigAt(DateTime now) const;
    std::vector<const TrainingMission*> MissionsFor(const TrainingConfig& config, int level) const;
    std::optional<Occasion> Next(DateTime now) const override;
    TrainingEventData BeginAnew(const TrainingEventData& before, DateTime now) const override;
    Rewards Finish() override;
    UIPopupBase* OpenPopup() override;
    UIPopupBase* OpenGoodbye(const Earned& won) override;

    std::vector<TrainingConfig> configs;
    std::vector<TrainingMission> missions;
    std::vector<TrainingCharacter> characters;
};

#pragma once

#include "game/core/DayMark.h"
#include "game/core/Singleton.h"
#include "game/economy/Earn.h"
#include "game/events/LiveEvent.h"
#include "game/events/YearlyTable.h"

// A step of a flower, and the two things that it would like.
struct AttendanceMissionEventQuest {
    RECORD(AttendanceMissionEventQuest)
    std::string eventId;
    int day = 0, step = 0;
    std::vector<std::string> blockIDs;
};

struct AttendanceMissionEventData : EventProgress {
    EXTENDED_RECORD(AttendanceMissionEventData, EventProgress)
    int clearDay = 0;                    // how many flowers there are
    int clearStep = 0;                   // of the last one that he looked after
    DayMark runningDate;                 // when that was
    AttendanceMissionEventQuest instead; // of the table's, as a neighbour is waiting for what that one would like
    void WasRead();
};

// Eden's bed: a flower a day, in three steps, each of which takes two things. One that isn't finished by midnight
// begins again, so it's the number of flowers that counts, and not on which days they grew.
class AttendanceMissionEventManager : public Singleton<AttendanceMissionEventManager>,
                                      public LiveEventWith<AttendanceMissionEventData> {
public:
    AttendanceMissionEventManager() : LiveEventWith("AttendanceMissionEvent") {}

    static constexpr int dayCount = 15, stepCount = 3;
    int ClearDay() const { return progress->clearDay; }
    int ClearStep() const; // of today's flower
    int CurrentDay() const { return ClearDay() + !IsClearToday(); }
    bool IsClearToday() const { return ClearStep() == stepCount; }
    bool IsAllClear() const { return ClearDay() == dayCount; }

    const Rewards& GetReward(int day) const;
    // Today's next step: both things, or none if there is none left.
    std::vector<std::string> GetCurrentQuestBlocks() const;
    bool IsClearableQuest() const;
    // Takes them. The third time there is the flower's reward.
    Earned ClearQuest();

    bool IsShown() const override;
    int News() const override { return IsClearableQuest(); }
    std::vector<std::string> WantedBlocks() const override { return GetCurrentQuestBlocks(); }
    void LeaveStoryAlone() override;

private:
    struct AttendanceMissionEventInfo {
        RECORD(AttendanceMissionEventInfo)
        std::string id;
        DateTime startDate, endDate;
        std::string unlockQuest; // received
        bool used = false;
    };
    struct AttendanceMissionEventReward {
        RECORD(AttendanceMissionEventReward)
        std::string eventId;
        int day = 0;
        Rewards jsonRewards;
    };

    const AttendanceMissionEventQuest* CurrentQuest() const;
    std::optional<Occasion> Next(DateTime now) const override;
    UIPopupBase* OpenPopup() override;

    YearlyTable<AttendanceMissionEventInfo> infos{"EventExcel.AttendMission", "AttendanceMissionEventInfo"};
    YearlyTable<AttendanceMissionEventReward> rewards{"EventExcel.AttendMission", "AttendanceMissionEventReward"};
    YearlyTable<AttendanceMissionEventQuest> quests{"EventExcel.AttendMission", "AttendanceMissionEventQuest"};
};

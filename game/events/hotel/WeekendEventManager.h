#pragma once

#include "game/core/Singleton.h"
#include "game/economy/Earn.h"
#include "game/events/LiveEvent.h"
#include "game/events/hotel/WeekendRoundData.h"

struct WeekendEventData : EventProgress {
    EXTENDED_RECORD(WeekendEventData, EventProgress)
    int round = 0; // the floor on which he is
    std::vector<WeekendRoundData> weekendEventRoundList;

    void WasRead(); // without its floors the weekend begins anew
};

// A row that has gone to sleep, or the three long ones.
struct WeekendClearLine {
    bool isSnowFlake = false;
    WeekendRoundData::Line cells;
    Earned won;
};

// What has come of giving a guest what he misses.
struct WeekendDelivery {
    bool isTaken = false;
    std::vector<WeekendClearLine> lines;
    Earned allClear; // if it was the last one of the floor
};

// The bees' hotel, each weekend: nineteen guests on a floor miss something that the player can make. Whoever has it
// falls asleep, and rows that sleep pay, as does the floor. One is a good weekend; the others cost something.
class WeekendEventManager : public Singleton<WeekendEventManager>, public LiveEventWith<WeekendEventData> {
public:
    WeekendEventManager() : LiveEventWith("WeekendEvent") {}

    int CurrentRound() const { return progress->round + 1; }
    int TotalRound() const { return int(progress->weekendEventRoundList.size()); }
    const WeekendRoundData& GetCurrentRoundData() const { return progress->weekendEventRoundList.at(progress->round); }
    // The floor above, or none.
    const WeekendRoundData* GetNextRoundData() const;
    Rewards GetLineReward(const WeekendRound& round, int rooms) const;

    // Whether it lies on the board for him.
    static bool HasBlockFor(const HoneyCombCell& cell);
    // Takes it, and pays for all that sleeps with him, in one step.
    WeekendDelivery Deliver(int cell);
    // To the floor above, for the price that the player was shown.
    bool SetNextRound(const Price& price);
    // Others have seen the floor, by way of that app. The first time pays.
    Earned Share(const std::string& app);

    int News() const override;
    std::vector<std::string> WantedBlocks() const override;

private:
    struct WeekendBoardInfo {
        RECORD(WeekendBoardInfo)
        std::string bid;
        int subid = 0;                    // there are several of that name
        std::vector<std::string> blockID; // a room each
    };
    struct WeekendRoundRewardInfo {
        RECORD(WeekendRoundRewardInfo)
        int round = 0, complete_space = 0; // for a row of so many rooms
        UserGoodsKind reward_type = UserGoodsKind::None;
        int reward_cnt = 0;
    };

    void Init() override;
    std::vector<const WeekendRound*> RoundsOf(int number) const;
    WeekendRoundData Furnish(const WeekendRound& round) const;
    void LeaveStoryAlone() override;
    std::optional<Occasion> Next(DateTime now) const override;
    WeekendEventData BeginAnew(const WeekendEventData& before, DateTime now) const override;
    UIPopupBase* OpenPopup() override;
    UIPopupBase* OpenGoodbye(const Earned&) override;

    std::vector<WeekendRound> rounds;
    std::vector<WeekendBoardInfo> boards;
    std::vector<WeekendRoundRewardInfo> lineRewards;
    std::vector<int> rows;
};

#pragma once

#include "game/core/Singleton.h"
#include "game/economy/Earn.h"
#include "game/events/YearlyTable.h"
#include "game/events/dinner/AnniversaryEventData.h"

// The cat comes to dinner, two weeks in May. Three guests a course want three dishes each, and so does somebody under
// the table, without end; whoever has had his three pays. Besides, eight dishes hide a coin: it's enough to make them,
// and for all eight there are presents.
class AnniversaryEventManager : public Singleton<AnniversaryEventManager>, public LiveEventWith<AnniversaryEventData> {
public:
    AnniversaryEventManager() : LiveEventWith("Anniversary_Event") {}

    const AnniversaryEventData& EventData() const { return *progress; }
    int CourseCount() const;
    // All twelve have eaten: after any other course the next one is there at once.
    bool IsAllClearCoinMission() const { return progress->IsCourseOver(); }

    static bool HasDish(const AnniversaryGuest& guest, int dish);
    // Serves it. With his last one the guest pays, and whoever comes next sits there already.
    Earned ReportBlock(int seat, int dish);

    // It has been made, or lies there anyway.
    void SetCollectCoin(const std::string& bid);
    void SeeCoins();
    bool CanRecieveCollectReward() const { return progress->HasAllCoins() && !progress->isRecieveCollectReward; }
    Earned ReceiveCollectReward();

    bool CanRecieveShareReward() const { return progress->shareCount < progress->config.share_limit; }
    Earned AddShareCount(); // others have heard of it

    int News() const override;
    int DishesToServe() const;
    int NewCoins() const;
    std::vector<std::string> WantedBlocks() const override;

private:
    struct AnniversaryExchangeBlock : AnniversaryGuest {
        EXTENDED_RECORD(AnniversaryExchangeBlock, AnniversaryGuest)
        std::string recievequest;
    };
    struct AnniversaryExchangeCoin : AnniversaryGuest {
        EXTENDED_RECORD(AnniversaryExchangeCoin, AnniversaryGuest)
        std::string eid;
        int step = 0;
    };
    struct AnniversaryCollectCoin : AnniversaryCoin {
        EXTENDED_RECORD(AnniversaryCollectCoin, AnniversaryCoin)
        std::string eid;
    };

    void Init() override;
    const AnniversaryConfig* ConfigAt(DateTime now) const;
    std::optional<Occasion> Next(DateTime now) const override;
    AnniversaryEventData BeginAnew(const AnniversaryEventData& before, DateTime now) const override;
    void SeatCourse(AnniversaryEventData& dinner) const;
    AnniversaryGuest PickBlockMission(int before) const;
    void LeaveStoryAlone() override;
    void SeatNext(int seat);
    Rewards UnpaidCoins() const;
    Rewards Finish() override;
    UIPopupBase* OpenPopup() override;
    UIPopupBase* OpenGoodbye(const Earned& won) override;

    YearlyTable<AnniversaryConfig> configs{"EventExcel.Anniversary", "AnniversaryConfig"};
    YearlyTable<AnniversaryExchangeCoin> guests{"EventExcel.Anniversary", "AnniversaryExchangeCoin"};
    YearlyTable<AnniversaryCollectCoin> coins{"EventExcel.Anniversary", "AnniversaryCollectCoin"};
    std::vector<AnniversaryExchangeBlock> plates;
};

#pragma once

#include "game/economy/Earn.h"
#include "game/events/LiveEvent.h"
#include "game/events/pass/PassMissions.h"

struct ShopInfo;

// What the player has done in one of the cat's months. How far he has come follows from his mice.
struct PassEventData : EventProgress {
    EXTENDED_RECORD(PassEventData, EventProgress)
    PassMissions missions;
    int mice = 0;
    std::set<int> received, specialReceived; // steps
    int repeatReceived = 0;                  // how often after the last one
    bool hasPassItem = false;
    bool isShowLastItemOpen = false; // he has seen her asleep on all of them
    bool isCushionNew = false;       // its mice have come, and he hasn't looked since
    void WasRead() {
        mice = PassMissionItemData::Sane(mice);
        repeatReceived = PassMissionItemData::Sane(repeatReceived);
    }
};

// What lies on a step. Behind the last one lies the same thing again and again.
struct PassPrize {
    int step = 0;
    bool isSpecial = false; // for the cushion

    bool operator==(const PassPrize&) const = default;
};

// The season pass. Each month the cat tries another house, from the 1st at noon on, and pays in toy mice for whatever
// one does. They lead from step to step. On each lies something for everybody, and something for those who have bought
// her the eighth cushion.
//
// On the last evening the mice stop. What they have brought can be taken until the next month begins; then the rest
// comes by itself.
class PassEventManager : public Singleton<PassEventManager>, public LiveEventWith<PassEventData> {
public:
    PassEventManager() : LiveEventWith("PassEvent") {}

    const PassEventData& Progress() const { return *progress; }
    DateTime Month() const;    // its first day
    bool IsValidEvent() const; // mice still come
    const PassConfig& Config() const;

    // Something of that kind has happened.
    void Count(PassMissionKind kind, const std::string& blockID);
    // What there is to do by now. A day and a cushion that wait count, too.
    void Renew();
    const std::vector<PassMissionItemData>& GetAllMissionItems();
    // All mice that wait come out. It returns what was done for them, as often as it was done.
    std::vector<const PassMissionInfo*> TakeMice();

    // How many steps so many mice reach, and how many are left for the next one.
    struct Way {
        int reached = 0, rest = 0;
    };
    Way WayOf(int mice) const;
    int RepeatStep() const { return int(Config().steps.size()) + 1; }

    Rewards RewardOf(PassPrize prize) const;
    bool CanReceive(PassPrize prize) const;
    std::vector<PassPrize> Waiting() const;
    // Several are one reward. What he has had already isn't in it.
    Earned Receive(const std::vector<PassPrize>& prizes);

    // None if he has it, or if the month is over.
    const ShopInfo* CushionOnSale() const;
    // Paid for: it is for this month, and a second one for the next.
    void PurchasePassItem();
    // True once, when it has come, wherever he paid for it and however long that took.
    bool SeeCushion() { return std::exchange(progress->isCushionNew, false); }
    int MiceSeen() const;
    // True once, when there is no step left.
    bool SeeLastItemOpen();

    bool IsShown() const override { return IsValidEvent() || !Waiting().empty(); }
    int News() const override;
    bool WantsToOpen() const override { return IsNew() && IsValidEvent(); }

private:
    void Init() override;
    void AddMice(int more);
    int RepeatsLeft() const;
    void Note(PassPrize prize);
    void UseCushion();
    std::optional<Occasion> Next(DateTime now) const override;
    PassEventData BeginAnew(const PassEventData& before, DateTime now) const override;
    bool IsPaidFor(const PassEventData& month) const override { return month.hasPassItem; }
    Rewards Finish() override;
    UIPopupBase* OpenPopup() override;
    UIPopupBase* OpenGoodbye(const Earned& won) override;

    Saved<int> cushions{*this, "PassEvent_Cushions"}; // paid for and not used yet
};

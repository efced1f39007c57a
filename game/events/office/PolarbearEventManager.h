#pragma once

#include "game/core/Singleton.h"
#include "game/economy/Earn.h"
#include "game/events/LiveEvent.h"
#include "game/events/YearlyTable.h"

struct PolarbearConfig {
    RECORD(PolarbearConfig)
    DateTime sdate, edate;
    std::string unlock_quest; // received
    int share_limit = 0;      // how often telling others pays
    Rewards share_reward, complete_reward;
};

// A subject on which the bear has written notes.
struct PolarbearData {
    RECORD(PolarbearData)
    std::string category;            // from "0"; its texts count from 1
    std::vector<int> require_scores; // what each note costs
    std::vector<int> bg_index;       // the colours of a row of the wall
    Rewards reward;                  // for all of them

    std::string TitleKey() const { return fmt::format("polarbear_category_{}", std::stoi(category) + 1); }
    std::string TipKey(int index) const {
        return fmt::format("polarbear_tip_{}", std::stoi(category) * int(require_scores.size()) + index + 1);
    }
};

// Where a note hangs on the wall, from its upper left corner.
struct PolarbearDisplayPosition {
    RECORD(PolarbearDisplayPosition)
    int vertical = 0, horizontal = 0;
};

// What the player knows of a subject.
struct PolarbearTipData {
    RECORD(PolarbearTipData)
    std::string category;
    bool isReceiveReward = false;
    std::vector<bool> ownList; // the notes that he has read
    std::vector<PolarbearDisplayPosition> displayDatas;

    int OwnCount() const { return int(std::ranges::count(ownList, true)); }
    bool IsAllClear() const { return OwnCount() == int(ownList.size()); }
    bool IsRewardWaiting() const { return IsAllClear() && !isReceiveReward; }
};

struct PolarbearEventData {
    RECORD(PolarbearEventData)
    std::vector<PolarbearTipData> tipData;
    int shareCount = 0;
    bool polarbearReceiveReward = false; // for all notes
    int myPoint = 0;                     // ice cubes
    bool isClosed = false;               // once what was left of them has become coins
    bool isShowFirstHelp = false;
};

// One June.
struct PolarbearOccasion : EventProgress {
    EXTENDED_RECORD(PolarbearOccasion, EventProgress)
    int iceSold = 0; // at its end
};

// The polar bear's melting office. Each June wishes bring ice cubes, and for ice he turns one of his notes round. What
// has been read stays read from year to year. Ice that is left becomes coins the first time, and then waits for the
// next June.
class PolarbearEventManager : public Singleton<PolarbearEventManager>, public LiveEventWith<PolarbearOccasion> {
public:
    PolarbearEventManager() : LiveEventWith("Polarbear_Occasion") {}

    const PolarbearConfig& Config() const { return config.Rows().front(); }
    const std::vector<PolarbearData>& AllBoardInfo() const { return subjects; }
    const PolarbearData& GetBoardInfo(const std::string& category) const;
    const PolarbearTipData& GetTipData(const std::string& category) const;
    int OwnTipCount() const;
    int TipCount() const;
    bool IsUserBoardAllClear() const { return OwnTipCount() == TipCount(); }

    int MyPoint() const { return notes->myPoint; }
    bool NeedsIce() const { return !IsUserBoardAllClear() || !notes->isClosed; } // he sells it, or reads
    void AddPoint(int points) {
        notes->myPoint += points;
        changed();
    }
    int GetMissionPoint(const std::string& missionID) const;

    // These give nothing if it isn't their turn. A note costs its ice, and brings something now and then.
    Earned SetTip(const std::string& category, int index);
    Earned ReceiveCategoryReward(const std::string& category);
    Earned ReceiveCompleteReward();
    Earned Share(const std::string& app);
    bool CanRead() const;       // some note, for the ice that he has
    int WaitingRewards() const; // for whole subjects
    bool CanReceiveCompleteReward() const { return IsUserBoardAllClear() && !notes->polarbearReceiveReward; }
    bool CanReceiveShareReward() const { return IsUserBoardAllClear() && notes->shareCount < Config().share_limit; }

    // True once: then somebody explains it all.
    bool TakeFirstHelp() { return !std::exchange(notes->isShowFirstHelp, true); }

    // In later years there is nothing to do for those who have read all of it.
    bool IsShown() const override { return IsOn() && (NeedsIce() || News() > 0); }
    int News() const override;
    std::string Savings() const override;
    bool WantsToOpen() const override { return IsNew() && !IsUserBoardAllClear(); } // there is something to read

private:
    struct PolarbearPickRewardData {
        RECORD(PolarbearPickRewardData)
        std::string category;
        int index = 0;
        Rewards reward;
    };
    struct PolarbearPointInfo {
        RECORD(PolarbearPointInfo)
        std::string dayID; // or "D_ALL", for whoever has finished the story
        int point = 0;
    };

    void Init() override;
    void Loaded() override;
    void HangUp();
    PolarbearTipData& TipData(const std::string& category);
    std::optional<Occasion> Next(DateTime now) const override;
    Rewards Finish() override;
    UIPopupBase* OpenPopup() override;
    UIPopupBase* OpenGoodbye(const Earned& won) override;

    YearlyTable<PolarbearConfig> config{"EventExcel.Polarbear", "PolarbearConfig"};
    std::vector<PolarbearData> subjects;
    std::vector<PolarbearPickRewardData> pickRewards;
    std::vector<PolarbearPointInfo> points;
    Saved<PolarbearEventData> notes{*this, "Polarbear_Event"};
};

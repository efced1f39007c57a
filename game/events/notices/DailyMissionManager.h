#pragma once

#include "game/core/DayMark.h"
#include "game/core/Singleton.h"
#include "game/economy/Earn.h"
#include "game/events/LiveEvent.h"

ENUM(DailyMissionKind, BLOCK, MERGE, EXPEDITION, ENERGY, OUTGAME, SPOT_REWARD)

// One thing on a day's list.
struct CDailyItem {
    RECORD(CDailyItem)
    std::string qID, mID; // the list is only named if the thing is on no other
    DailyMissionKind require = DailyMissionKind::BLOCK;
    std::string blockID; // to be had on the board, and handed over
    int require_cnt = 1;
    UserGoodsKind reward = UserGoodsKind::None;
    int reward_cnt = 0;
    int current_cnt = 0; // of what happens; blocks are counted where they lie
    bool isRewarded = false;

    int Count() const;
    bool IsComplete() const { return Count() >= require_cnt; }
    std::string TitleKey() const { return qID.empty() ? mID : qID + "_" + mID; }
};

struct CDailyMission : EventProgress {
    EXTENDED_RECORD(CDailyMission, EventProgress)
    std::string qID, author;
    OrderedMap<std::string, CDailyItem> itemDic;
    std::vector<std::string> totalRewardBlock; // for all of it
    bool isGetTotalReward = false;
    DayMark drawn;

    int RewardedCount() const;
    bool IsAllRewarded() const { return RewardedCount() == int(itemDic.size()); }
    Rewards TotalReward() const;
};

// The notice board: each day a list by somebody else, of small things that mostly happen by themselves. What wasn't
// taken by midnight is gone with the list, unless the player just stands there.
class DailyMissionManager : public Singleton<DailyMissionManager>, public LiveEventWith<CDailyMission> {
public:
    DailyMissionManager() : LiveEventWith("DailyMission") {}

    const CDailyMission& DailyMissionInfos() const { return *progress; }
    // Something of that kind has happened, wherever.
    void Check(DailyMissionKind kind, int amount = 1);

    // What one thing brings, or all of them together. Nothing if it isn't done, or has been paid.
    Earned Get(const std::string& mID);
    Earned GetTotalReward();

    bool IsShown() const override { return IsOn() && !progress->isGetTotalReward; }
    int News() const override;
    std::vector<std::string> WantedBlocks() const override;

private:
    struct DailyQInfo {
        RECORD(DailyQInfo)
        std::string qid; // begins with the weekday, "MON"
        std::string unlock, author;
        std::vector<std::string> complete_reward;
    };
    struct DailyMission {
        RECORD(DailyMission)
        std::string qid, mid; // without a list it is on all of them
        DailyMissionKind require_active = DailyMissionKind::BLOCK;
        std::string require_block;
        int require_cnt = 1;
        UserGoodsKind reward = UserGoodsKind::None;
        int reward_cnt = 0;
    };

    void Init() override;
    void Loaded() override;
    void Write(const DailyQInfo& list, CDailyMission& today) const;
    void LeaveStoryAlone() override;
    std::vector<const DailyQInfo*> ListsFor(DateTime day) const;
    std::optional<Occasion> Next(DateTime now) const override;
    CDailyMission BeginAnew(const CDailyMission& before, DateTime now) const override;
    Rewards Finish() override;
    UIPopupBase* OpenPopup() override;
    UIPopupBase* OpenGoodbye(const Earned& won) override;

    std::vector<DailyQInfo> lists;
    std::vector<DailyMission> missions;
};

#pragma once

#include "engine/base/DateTime.h"
#include "game/core/Saved.h"
#include "game/core/Singleton.h"

ENUM(BubbleGetKind, ADS, JEWEL)

struct UserInfoData {
    RECORD(UserInfoData)
    std::string model, os; // of the device that plays now
    int noticeId = 0;      // the last update notice whose reward was paid
    int ad_watched_count = 0;
    int64_t retentionCheckTick = 0; // the local midnight from which on the next day counts
    int retentionDay = 0;           // on how many days the game was started
    bool environmentDayShown = false;
    int64_t idCreateData = 0;
    bool communityReward = true; // received; a new account starts without it
    int syncCount = 0;
    int energe_Total_Use = 0, energy_Use_Per_Quest = 0;
    int bubble_Total_Get = 0;
    int bubble_Total_Get_Ads = 0, bubble_Get_Ads_Per_Quest = 0;
    int bubble_Total_Get_Jewel = 0, bubble_Get_Jewel_Per_Quest = 0;
};

// What the player's habits and device look like. It travels with the progress.
class UserInfoSaveData : public Singleton<UserInfoSaveData>, public ISaveLoad {
public:
    const std::string& GetModel() const { return data->model; }
    const std::string& GetOs() const { return data->os; }
    void SetNoticeId(int id) { data->noticeId = id; }
    int GetNoticeId() const { return data->noticeId; }
    int GetAdWatchedCount() const { return data->ad_watched_count; }
    void SetAdWatchedCount(int count) { data->ad_watched_count = count; }
    bool GetEnvironmentDayShown() const { return data->environmentDayShown; }
    void SetEnvironmentDayShown(bool shown) { data->environmentDayShown = shown; }
    int64_t GetIdCreateData() const { return data->idCreateData; }
    void SetIdCreateData(int64_t ticks); // only the first time counts
    bool GetCommunityReward() const { return data->communityReward; }
    void SetCommunityReward(bool received) { data->communityReward = received; }
    int GetSyncCount() const { return data->syncCount; }
    void SetSyncCount(int count) { data->syncCount = count; }

    // In total, and since the last quest was reported.
    void AddEnergyUse(int amount);
    int GetEnergyTotalUse() const { return data->energe_Total_Use; }
    int GetEnergyUsePerQuest() const { return data->energy_Use_Per_Quest; }
    void ResetEnergyUsePerQuest() { data->energy_Use_Per_Quest = 0; }

    void CountBubbleGet(BubbleGetKind kind);
    int GetBubbleTotalGet() const { return data->bubble_Total_Get; }
    int GetBubbleTotalAds() const { return data->bubble_Total_Get_Ads; }
    int GetBubbleAdsPerQuest() const { return data->bubble_Get_Ads_Per_Quest; }
    int GetBubbleTotalJewel() const { return data->bubble_Total_Get_Jewel; }
    int GetBubbleJewelPerQuest() const { return data->bubble_Get_Jewel_Per_Quest; }
    void ResetBubblePerQuest() { data->bubble_Get_Ads_Per_Quest = data->bubble_Get_Jewel_Per_Quest = 0; }

    // Counts the days on which the game is started, and tells of the 3rd, 7th, 15th and 30th.
    void CheckRetention();
    int GetRetentionDay() const { return data->retentionDay; }
    inline static Event<int> retentionReached;

private:
    void Loaded() override;

    Saved<UserInfoData> data{*this, "Main_UserInfoSaveData"};
};

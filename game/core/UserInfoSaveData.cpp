/*
 * Keeps counters and marks about the player in one saved record. Uses of energy and bubbles raise
 * a running total and a count per quest together, and only the latter can be reset here. Days are
 * counted by comparing the next local midnight with the stored one.
 */
#include "game/core/UserInfoSaveData.h"

#include "engine/base/Device.h"
#include "game/core/GameManager.h"
#include "game/core/TimeManager.h"
#include "game/core/Timers.h"

MEMBERS(UserInfoData, model, os, noticeId, ad_watched_count, retentionCheckTick, retentionDay, environmentDayShown,
        idCreateData, communityReward, syncCount, energe_Total_Use, energy_Use_Per_Quest, bubble_Total_Get,
        bubble_Total_Get_Ads, bubble_Get_Ads_Per_Quest, bubble_Total_Get_Jewel, bubble_Get_Jewel_Per_Quest)

MODULE(UserInfoSaveData)

void UserInfoSaveData::Loaded() {
    // Replaces what the save brought, which may come from another device.
    data->model = Device::Model();
    data->os = Device::System();
}

void UserInfoSaveData::SetIdCreateData(int64_t ticks) {
    // 0 stands for not set yet.
    if (data->idCreateData == 0) data->idCreateData = ticks;
}

void UserInfoSaveData::AddEnergyUse(int amount) {
    data->energe_Total_Use += amount;
    data->energy_Use_Per_Quest += amount;
}

void UserInfoSaveData::CountBubbleGet(BubbleGetKind kind) {
    data->bubble_Total_Get++;
    if (kind == BubbleGetKind::ADS) data->bubble_Total_Get_Ads++, data->bubble_Get_Ads_Per_Quest++;
    if (kind == BubbleGetKind::JEWEL) data->bubble_Total_Get_Jewel++, data->bubble_Get_Jewel_Per_Quest++;
}

void UserInfoSaveData::CheckRetention() {
    const int64_t midnight = DailyResetHelper::GetNextMidnight(TimeManager::Instance().GetNow()).ticks;
    // The same midnight as last time means that today is already counted.
    if (std::exchange(data->retentionCheckTick, midnight) == midnight) return;
    data->retentionDay++;
    for (int day : {3, 7, 15, 30})
        if (data->retentionDay == day) retentionReached(day);
}

/*
 * Runs an event in which each day has several steps, each asking for certain blocks, and the last
 * step of a day brings a reward. CurrentQuest decides what is wanted now, and the check, the list
 * of blocks and the payment all rest on it. ClearQuest takes the blocks and records the step
 * together. Nothing is reset overnight: the saved date tells whether the saved step still counts.
 */
#include "game/events/flowers/AttendanceMissionEventManager.h"

#include "game/board/BlockCountHelper.h"
#include "game/core/AppEventName.h"
#include "game/core/DateHelper.h"
#include "game/core/GameManager.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/events/flowers/UIPopupAttendanceMission.h"
#include "game/town/post/PostBoxPresents.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"

MODULE(AttendanceMissionEventManager)
MEMBERS(AttendanceMissionEventQuest, eventId, day, step, blockIDs)
MEMBERS(AttendanceMissionEventData, clearDay, clearStep, runningDate, instead)
MEMBERS(AttendanceMissionEventManager::AttendanceMissionEventInfo, id, startDate, endDate, unlockQuest, used)
MEMBERS(AttendanceMissionEventManager::AttendanceMissionEventReward, eventId, day, jsonRewards)

void AttendanceMissionEventData::WasRead() {
    clearDay = std::clamp(clearDay, 0, AttendanceMissionEventManager::dayCount);
    // The last step opens a flower.
    clearStep = std::clamp(clearStep, 0, AttendanceMissionEventManager::stepCount - (clearDay == 0));
}

int AttendanceMissionEventManager::ClearStep() const {
    if (IsAllClear()) return stepCount;
    // The saved step holds only for the day in runningDate. On a later day it reads as 0, and the
    // next ClearQuest writes 1 over it.
    return progress->runningDate.IsOver() ? 0 : progress->clearStep;
}

const Rewards& AttendanceMissionEventManager::GetReward(int day) const {
    for (auto& row : rewards.Rows())
        if (row.eventId == progress->id && row.day == day) return row.jsonRewards;
    // The empty reward is static because the method returns a reference, which must outlive the
    // call.
    static const Rewards none;
    return none;
}

const AttendanceMissionEventQuest* AttendanceMissionEventManager::CurrentQuest() const {
    if (!IsOn() || IsClearToday()) return nullptr;
    auto isNow = [this, step = ClearStep() + 1](auto& row, int day) {
        return row.eventId == progress->id && row.day == day && row.step == step;
    };
    // The substitute goes before the table, but only while event, day and step all match. An old
    // one is thus passed over without being cleared.
    if (isNow(progress->instead, CurrentDay())) return &progress->instead;
    // The day is the outer loop, so a row of its own wins over the first day's wherever it stands
    // in the table.
    for (int day : {CurrentDay(), 1}) // a day without a row is like the first
        for (auto& row : quests.Rows())
            if (isNow(row, day)) return &row;
    return nullptr;
}

std::vector<std::string> AttendanceMissionEventManager::GetCurrentQuestBlocks() const {
    auto quest = CurrentQuest();
    return quest ? quest->blockIDs : std::vector<std::string>();
}

// What flowers would like in the same step on other days.
void AttendanceMissionEventManager::LeaveStoryAlone() {
    auto current = CurrentQuest();
    if (!current) return;
    // A copy is changed, since current may point at progress->instead itself or at a row of the
    // table.
    AttendanceMissionEventQuest quest = *current;
    for (auto& blockID : quest.blockIDs) {
        std::vector<std::string> others;
        for (auto& row : quests.Rows())
            if (row.eventId == quest.eventId && row.step == quest.step)
                std::ranges::copy_if(row.blockIDs, std::back_inserter(others),
                                     [&](auto& id) { return !std::ranges::count(quest.blockIDs, id); });
        // The list changes as the loop runs. If A gave way to C, C is no longer among the others
        // when B's turn comes, so the same block isn't offered twice.
        blockID = GiveWayToStory(blockID, others);
    }
    // A row borrowed from the first day would carry day 1, and CurrentQuest wouldn't accept it as
    // today's.
    quest.day = CurrentDay();
    progress->instead = quest;
}

bool AttendanceMissionEventManager::IsClearableQuest() const {
    const auto wanted = GetCurrentQuestBlocks();
    // Without the test for empty, all_of would be true for no wanted blocks at all.
    return !wanted.empty() &&
           std::ranges::all_of(wanted, [](auto& id) { return BlockCountHelper::CountUsableBlocks(id) > 0; });
}

Earned AttendanceMissionEventManager::ClearQuest() {
    // The step is read before note runs, because note changes what ClearStep gives.
    const int step = ClearStep() + 1;
    const bool isFlower = step == stepCount;
    auto note = [&] {
        std::vector<std::pair<std::string, int>> wanted;
        for (auto& id : GetCurrentQuestBlocks()) wanted.emplace_back(id, 1);
        // If blocks are lacking, it gives up before progress is touched.
        if (wanted.empty() || !BlockCountHelper::TryConsumeBlocks(wanted)) return false;
        progress->clearStep = step;
        // Adds 1 on the last step and 0 on the others.
        progress->clearDay += isFlower;
        progress->runningDate = DayMark::Now();
        return true;
    };
    // Worked out before note raises clearDay. Earlier steps pass an empty reward, and their blocks
    // are still taken through note.
    const Rewards reward = isFlower ? PostBoxPresents::WhatIsNew(GetReward(CurrentDay())) : Rewards();
    const Earned won = Earn(reward, EarnPlacement::ATTENDANCE_MISSION, note);
    if (won && isFlower)
        AppEventLog::SendEventAction(AppEventName::ATTENDANCE_MISSION,
                                     fmt::format("{}_Day_{}", progress->id, progress->clearDay),
                                     RewardDisplayUtility::GetCounts(won.rewards));
    if (won) changed();
    return won;
}

// On the board it is there for what can still be brought.
bool AttendanceMissionEventManager::IsShown() const {
    // At home it stays in sight after the day's last step, until all days are done.
    return IsOn() && !IsAllClear() && (GameManager::GetManager()->IsHome() || !IsClearToday());
}

std::optional<Occasion> AttendanceMissionEventManager::Next(DateTime now) const {
    // The first row that fits wins, so the order of the table decides between events that overlap.
    for (auto& row : infos.Rows())
        if (row.used && DateHelper::IsBetween(now, row.startDate, row.endDate) &&
            QuestManager::Instance().IsQuestReceived(row.unlockQuest))
            return Occasion{row.id, row.endDate};
    return {};
}

UIPopupBase* AttendanceMissionEventManager::OpenPopup() {
    return UIManager::Instance()->OpenPopup<UIPopupAttendanceMission>([&](auto& popup) { popup.Show(IsNew()); });
}

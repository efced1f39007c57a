/*
 * Decides which parcel the player is due and books it when he unpacks it. Init sorts the table,
 * Loaded works out how long he was away, and Due then takes the first row that passes IsDue. The
 * popup, the occasion and the visit step all go through Due, so they agree on the order. Receive
 * writes the record that IsDue reads, which is what keeps a parcel without repeat from coming
 * twice.
 */
#include "game/events/gifts/SurvivalRewardManager.h"

#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/VisitSteps.h"
#include "game/events/gifts/UIPopupSurvival.h"
#include "game/platform/SoundId.h"
#include "game/town/post/PostBoxPresents.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"

MODULE(SurvivalRewardManager)
MEMBERS(SurvivalInfo, id, unlock_quest, type, period, repeat, reward, sender, beside)
MEMBERS(SurvivalReceiveRecord, type, id, receiveTime, receiveCount)
MEMBERS(SurvivalReceiveHistory, receiveData, receivedID, lastVisit, daysAway)

void SurvivalRewardManager::Init() {
    rows = Table<SurvivalInfo>("EventExcel.Survival", "SurvivalInfo");
    // The greatest type comes first, so COMEBACK is before ANNIVERSARY and that before SURVIVAL.
    // The sort is stable, so rows of one type keep the table's order.
    std::ranges::stable_sort(rows, std::greater(), &SurvivalInfo::type); // that he is back matters most
}

// By the clock that nobody can turn, so that a month away is one.
void SurvivalRewardManager::Loaded() {
    // An empty last is a first visit and no absence. The maximum is kept, so whoever returns after
    // 40 days without unpacking, and again a day later, still has 40.
    const Instant now = Instant::Now(), last = std::exchange(history->lastVisit, now);
    if (last != Instant()) history->daysAway = std::max(history->daysAway, (now - last).Days());
    for (auto& info : rows)
        if (std::ranges::count(history->receivedID, info.id) && !RecordOf(info.id))
            history->receiveData.push_back({info.type, info.id, {0}, 1});
}

const SurvivalReceiveRecord* SurvivalRewardManager::RecordOf(const std::string& id) const {
    // The result points into receiveData, so it must not be kept across a push_back.
    return FindRow(history->receiveData, &SurvivalReceiveRecord::id, id);
}

bool SurvivalRewardManager::IsDue(const SurvivalInfo& info, DateTime now) const {
    if (!info.unlock_quest.empty() && !Features::isQuestCleared(info.unlock_quest)) return false;
    if (!info.repeat && RecordOf(info.id)) return false;
    const DateTime created{SystemUserSetting::Instance().GetCreateAccountTime()};
    switch (info.type) {
        case SurvivalRewardType::SURVIVAL:
            // period isn't looked at here: for this type only unlock_quest and an earlier record
            // can hold the parcel back.
            return true;
        case SurvivalRewardType::ANNIVERSARY:
            // Counted from the start of the day on which the account was made: one of 3 May,
            // 18:00, with a period of 7 is due from 10 May, 0:00.
            return created != DateTime() && created.Date().AddDays(info.period) <= now;
        case SurvivalRewardType::COMEBACK:
            return history->daysAway >= info.period;
        case SurvivalRewardType::NONE:
            break;
    }
    return false;
}

const SurvivalInfo* SurvivalRewardManager::Due(DateTime now) const {
    auto due = std::ranges::find_if(rows, [&](auto& info) { return IsDue(info, now); });
    // The pointer stays good because rows is filled in Init and not changed afterwards;
    // UIPopupSurvival keeps it while it is open.
    return due == rows.end() ? nullptr : &*due;
}

Earned SurvivalRewardManager::Receive(const SurvivalInfo& info) {
    const DateTime now = TimeManager::Instance().GetNow();
    auto note = [&] {
        // A row that is no longer due is refused before anything is written.
        if (!IsDue(info, now)) return false;
        if (!RecordOf(info.id)) history->receiveData.push_back({info.type, info.id});
        // The record was added above if there was none, so the search finds it, and a first parcel
        // goes from 0 to 1.
        auto& record = *std::ranges::find(history->receiveData, info.id, &SurvivalReceiveRecord::id);
        record.receiveTime.push_back(now.ticks);
        ++record.receiveCount;
        // Otherwise a repeating row would be due again at once. It also settles the other COMEBACK
        // rows: after 40 days away, one parcel is given and not one for each period.
        if (info.type == SurvivalRewardType::COMEBACK) history->daysAway = 0;
        return true;
    };
    const Earned won = Earn(PostBoxPresents::WhatIsNew(info.reward), EarnPlacement::MAILBOX, note);
    if (won && info.type != SurvivalRewardType::SURVIVAL)
        AppEventLog::SendEventAction(
            info.type == SurvivalRewardType::COMEBACK ? AppEventName::COMEBACK_15 : AppEventName::ANNIVERSARY_1,
            "ReceiveCount", RecordOf(info.id)->receiveCount);
    return won;
}

std::optional<Occasion> SurvivalRewardManager::Next(DateTime now) const {
    auto due = Due(now);
    return due ? std::optional(Occasion{due->id}) : std::nullopt;
}

UIPopupBase* SurvivalRewardManager::OpenPopup() {
    // Asked again, as what was due when the occasion was found may be gone by now.
    auto due = Due(TimeManager::Instance().GetNow());
    if (!due) return nullptr;
    return UIManager::Instance()->OpenPopup<UIPopupSurvival>([&](auto& popup) { popup.Init(*due); },
                                                             SoundId::EFFECT_gift_appear);
}

// Who has been away is welcomed before he hears what has ended or begun meanwhile. Other parcels can wait.
VISIT_STEP(SurvivalRewards) {
    auto& gifts = SurvivalRewardManager::Instance();
    auto due = gifts.Due(TimeManager::Instance().GetNow());
    // COMEBACK rows are sorted first, so if one is due, it is the one that Due returns.
    if (due && due->type == SurvivalRewardType::COMEBACK) co_await Unasked::Show([&gifts] { return gifts.Open(); });
}

/*
 * Chooses the calendar that is on, pays its gifts in order and the coins for a film beside them.
 * Next takes the first table row that still has something for the player; Begin makes it current
 * in eid and gives it a saved record. Gifts, coins, picture and popup all go by that eid, so they
 * need Begin to have run. Each payment goes through Earn with a note that writes it into the saved
 * records.
 */
#include "game/events/calendars/AttendanceEventManager.h"

#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/events/calendars/UIPopupAttendance.h"
#include "game/platform/AdsManager.h"
#include "game/ui/UIManager.h"

MODULE(AttendanceEventManager)
MEMBERS(AttendanceInfo, eid, sdate, edate, jdate, unlock_quest, used, jointype, popuptype, popupname, iconName)
MEMBERS(AttendanceEventManager::AttendanceReward, eid, day, reward)
MEMBERS(AttendanceEventData, eID, currentRewardIndex, received, showAds)

std::vector<Rewards> AttendanceEventManager::GiftsOf(const std::string& id) const {
    std::vector<Rewards> found;
    for (auto& row : gifts.Rows())
        if (row.eid == id) found.push_back(row.reward);
    return found;
}

// Gives a copy, or a fresh record at index 0 if there is none, so callers needn't ask for null.
// Whoever wants to change a record must do so in data itself.
AttendanceEventData AttendanceEventManager::DataOf(const std::string& id) const {
    auto had = FindRow(*data, &AttendanceEventData::eID, id);
    return had ? *had : AttendanceEventData{id};
}

bool AttendanceEventManager::HasSomethingFor(const AttendanceInfo& info, DateTime now) const {
    if (info.used != "Y" || now < info.sdate || now > info.edate || !Features::isQuestCleared(info.unlock_quest))
        return false;
    // Who has never reached the server has no date yet.
    const DateTime created{SystemUserSetting::Instance().GetCreateAccountTime()};
    // An account made exactly at sdate still counts as new.
    if (info.jointype == AttendanceJoinType::JOINDATE && created != DateTime() && created < info.sdate) return false;

    auto had = FindRow(*data, &AttendanceEventData::eID, info.eid);
    // Without a record the calendar has to be begun before jdate; with one it goes on past jdate,
    // until edate.
    if (!had) return now < info.jdate;
    // The index counts gifts already had: of seven, 6 leaves one to come, and 7 falls through to
    // the rule for the last day.
    if (had->currentRewardIndex < int(GiftsOf(info.eid).size())) return true;
    // On the day of the last gift he may look at it once more, unless there's nothing left to do.
    const bool isLooking = info.eid == eid && UIManager::Instance()->FindPopup<UIPopupAttendance>();
    return !had->received.IsOver() && (!had->showAds || isLooking);
}

void AttendanceEventManager::Begin(const Occasion& next, DateTime) {
    eid = next.id;
    // A calendar that has a record keeps its count when it becomes current again.
    if (!FindRow(*data, &AttendanceEventData::eID, eid)) data->push_back({eid});
}

std::optional<Occasion> AttendanceEventManager::Next(DateTime now) const {
    // If two calendars are on, the order of the rows decides.
    for (auto& info : infos.Rows())
        if (HasSomethingFor(info, now)) {
            // If it is 2024, an end in 2026 counts as for ever, while one in 2025 is shown with
            // its clock.
            const bool isForEver = info.edate.Year() > now.Year() + 1; // and has no clock
            return Occasion{info.eid, isForEver ? DateTime() : info.edate};
        }
    return {};
}

// The count is checked although Next has chosen this calendar, because Next also keeps one whose
// gifts are all gone. ReceiveReward would then read past the end of the list.
bool AttendanceEventManager::IsRewardWaiting() const {
    const auto on = Next(TimeManager::Instance().GetNow()); // which may have changed within this second
    const AttendanceEventData had = DataOf(eid);
    return on && on->id == eid && had.currentRewardIndex < int(GiftsOf(eid).size()) && had.received.IsOver();
}

static bool IsSeason(const AttendanceInfo* info) {
    return info && info->popuptype == AttendancePopupType::UIPopupAttendanceSeason;
}

static void SendEventSeasonAttendReward(int day, const std::string& eventID) {
    AppEventLog::sent(fmt::format("{}_{}", NameOf(AppEventName::GET_REWARD_SEASON_ATTEND), day), eventID, {});
}

Earned AttendanceEventManager::ReceiveReward() {
    if (!IsRewardWaiting()) return {};
    const bool isSeason = IsSeason(Info());
    // Read before the note raises it: index 2 pays the third gift, saves 3 and is logged as day 3.
    const int index = ReceivedCount();
    auto note = [&] {
        // The whole record is replaced, which also sets showAds back to false: the new gift brings
        // new coins.
        std::erase_if(*data, [&](auto& had) { return had.eID == eid; });
        data->push_back({eid, index + 1, DayMark::Now()});
        return true;
    };
    const Earned won =
        Earn(GiftsOf(eid)[index],
             isSeason ? EarnPlacement::SEASONEVENT_ATTENDANCE : EarnPlacement::GLOBAL_LAUNCHING_ATTENDANCE, note);
    if (isSeason) SendEventSeasonAttendReward(index + 1, eid);
    changed();
    return won;
}

Earned AttendanceEventManager::ReceiveAdsReward() {
    const bool isFree = AdsManager::Instance()->IsRemovedAds();
    auto note = [&] {
        auto had = std::ranges::find(*data, eid, &AttendanceEventData::eID);
        // True only the first time: showAds goes from false to true, and a second call finds it
        // true already. Without a record there is nothing to mark, so it is false as well.
        return had != data->end() && !std::exchange(had->showAds, true);
    };
    const Earned won = Earn({.goods = {{UserGoodsKind::Coin, adsRewardCount}}}, EarnPlacement::SEASONEVENT_ATTENDANCE,
                            note, isFree ? EarnSource::FREE : EarnSource::ADS);
    if (won)
        AppEventLog::SendEventAction(
            isFree ? AppEventName::GET_SUPPORT_SEASON_ATTEND_1 : AppEventName::GET_ADS_SEASON_ATTEND_1, eid);
    return won;
}

std::string AttendanceEventManager::Picture() const {
    auto info = Info();
    return info ? info->iconName : "";
}

UIPopupBase* AttendanceEventManager::OpenPopup() {
    auto info = Info();
    return info ? UIManager::Instance()->OpenPopup<UIPopupAttendance>(info->popupname) : nullptr;
}

#pragma once

#include "game/core/DayMark.h"
#include "game/core/Singleton.h"
#include "game/economy/Earn.h"
#include "game/events/LiveEvent.h"
#include "game/events/YearlyTable.h"

ENUM(AttendanceJoinType, NONE, JOINDATE)
ENUM(AttendancePopupType, UIPopupAttendance, UIPopupAttendanceSeason)

struct AttendanceInfo {
    RECORD(AttendanceInfo)
    std::string eid;
    DateTime sdate, edate, jdate;                           // until the last one it can be begun
    std::string unlock_quest;                               // cleared
    std::string used;                                       // "Y"
    AttendanceJoinType jointype = AttendanceJoinType::NONE; // for all, or only for those who came after it began
    AttendancePopupType popuptype = AttendancePopupType::UIPopupAttendance;
    std::string popupname, iconName;
};

// What the player has had of a calendar, once he has been there while it could be begun.
struct AttendanceEventData {
    RECORD(AttendanceEventData)
    std::string eID;
    int currentRewardIndex = 0; // the next one
    DayMark received;           // the last one
    bool showAds = false;       // and the coins for that day's film
    void WasRead() { currentRewardIndex = std::max(currentRewardIndex, 0); }
};

// Calendars: what comes to the player's doorstep when he is new, and three times a year. There is a gift a day, one
// after the other, whenever he comes; a day without him takes none away.
class AttendanceEventManager : public Singleton<AttendanceEventManager>, public LiveEvent {
public:
    // Of the calendar that is on.
    std::vector<Rewards> AttendanceRewardList() const { return GiftsOf(eid); }
    int ReceivedCount() const { return DataOf(eid).currentRewardIndex; }

    bool IsRewardWaiting() const;
    Earned ReceiveReward();
    // On the square there are coins for a film, too, once beside each gift.
    bool CanShowAds() const { return !DataOf(eid).showAds; }
    Earned ReceiveAdsReward();
    static constexpr int adsRewardCount = 300;

    int News() const override { return IsRewardWaiting(); }
    std::string Picture() const override;
    bool WantsToOpen() const override { return IsRewardWaiting(); }

private:
    struct AttendanceReward {
        RECORD(AttendanceReward)
        std::string eid;
        int day = 0;
        Rewards reward;
    };

    std::vector<Rewards> GiftsOf(const std::string& id) const;
    AttendanceEventData DataOf(const std::string& id) const;
    bool HasSomethingFor(const AttendanceInfo& info, DateTime now) const;
    const AttendanceInfo* Info() const { return FindRow(infos.Rows(), &AttendanceInfo::eid, eid); }
    std::optional<Occasion> Next(DateTime now) const override;
    void Begin(const Occasion& next, DateTime) override;
    UIPopupBase* OpenPopup() override;

    YearlyTable<AttendanceInfo> infos{"EventExcel.Attend", "AttendanceInfo"};
    YearlyTable<AttendanceReward> gifts{"EventExcel.Attend", "AttendanceReward"};
    std::string eid;
    Saved<std::vector<AttendanceEventData>> data{*this, "Attendance_Event"};
};

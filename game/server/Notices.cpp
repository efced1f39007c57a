/*
 * Chooses the words for server maintenance, notices and post box entries. Each kind becomes a
 * TextHelper key, so the wording itself stays in the text tables. A period is the exception: it is
 * put together here from its two dates.
 */
#include "game/server/Notices.h"

#include "game/core/TextHelper.h"

MEMBERS(MaintenanceData, Type, StartDate, EndDate)

static std::string KeyOf(const MaintenanceData& maintenance, const std::string& part) {
    // Only EMERGENCY has texts of its own; a PLAN asked for "title" ends up with
    // "check_periodical_title".
    bool isEmergency = maintenance.Type == MAINTENANCE_TYPE::EMERGENCY;
    return (isEmergency ? "check_emergency_" : "check_periodical_") + part;
}

std::string MaintenanceText::GetTitle(const MaintenanceData& maintenance) {
    return TextHelper::GetText(KeyOf(maintenance, "title"));
}
std::string MaintenanceText::GetBody(const MaintenanceData& maintenance) {
    return TextHelper::GetText(KeyOf(maintenance, "text"));
}

std::string MaintenanceText::GetPeriod(const MaintenanceData& maintenance) {
    return Format("{0} ~ {1}", maintenance.StartDate.ToLocal(), maintenance.EndDate.ToLocal());
}

std::string NoticeTypeText::GetNoticeTypeText(NOTICE_TYPE type) {
    switch (type) {
        case NOTICE_TYPE::NOTICE:
            return TextHelper::GetText("notice_type_notice");
        case NOTICE_TYPE::UPDATE:
            return TextHelper::GetText("notice_type_update");
        case NOTICE_TYPE::EVENT:
            return TextHelper::GetText("notice_type_event");
    }
    return ""; // a type that this version doesn't know
}

std::string NoticeTypeText::GetPostBoxTypeText(POSTBOX_TYPE type) {
    switch (type) {
        case POSTBOX_TYPE::REWARD:
            return TextHelper::GetText("postbox_type_reward");
        case POSTBOX_TYPE::GIFT:
            return TextHelper::GetText("postbox_type_gift");
        case POSTBOX_TYPE::EVENT:
            return TextHelper::GetText("postbox_type_event");
        case POSTBOX_TYPE::NONE:
            break;
    }
    // NONE ends here like any number without a case. PostBoxInfo casts plain integers to these
    // enums, so such numbers can come, and its headline and title have to cope with an empty text.
    return "";
}

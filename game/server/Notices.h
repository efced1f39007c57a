#pragma once

#include "engine/base/DateTime.h"

#include <string>

ENUM(NOTICE_TYPE, NOTICE, UPDATE, EVENT)
ENUM(POSTBOX_TYPE, NONE, REWARD, GIFT, EVENT)
ENUM(MAINTENANCE_TYPE, PLAN, EMERGENCY)

// The server is away for a while.
struct MaintenanceData {
    RECORD(MaintenanceData)
    MAINTENANCE_TYPE Type = MAINTENANCE_TYPE::PLAN;
    DateTime StartDate, EndDate; // in UTC
};

// What the player reads of it.
struct MaintenanceText {
    static std::string GetTitle(const MaintenanceData& maintenance);
    static std::string GetBody(const MaintenanceData& maintenance);
    static std::string GetPeriod(const MaintenanceData& maintenance); // in local time
};

struct NoticeTypeText {
    static std::string GetNoticeTypeText(NOTICE_TYPE type);
    static std::string GetPostBoxTypeText(POSTBOX_TYPE type);
};

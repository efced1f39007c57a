/*
 * Works out weekly time windows and names weekdays.
 */
#include "game/core/DateHelper.h"

DateHelper::Window DateHelper::GetWeekWindow(DateTime now, int weekday, int minutes) {
    // The 7 keeps it from turning negative: on a Monday, Saturday gives (1 - 6 + 7) % 7 = 2.
    int daysAgo = (now.DayOfWeek() - weekday + 7) % 7;
    DateTime day = now.Date().AddDays(-daysAgo);
    return {daysAgo ? day : now, day + TimeSpan::FromMinutes(minutes)};
}

std::string DateHelper::GetWeekdayText(int weekday) {
    static const char* const names[] = {"일", "월", "화", "수", "목", "금", "토"};
    return weekday >= 0 && weekday < 7 ? names[weekday] : "??";
}

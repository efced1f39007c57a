#pragma once

#include "engine/base/DateTime.h"

#include <string>

struct DateHelper {
    // Both ends belong to it.
    static bool IsBetween(DateTime time, DateTime start, DateTime end) { return start <= time && time <= end; }

    // So many minutes from the start of the latest such weekday on (0 is Sunday). On that day itself it starts now.
    struct Window {
        DateTime start, end;
    };
    static Window GetWeekWindow(DateTime now, int weekday, int minutes);

    // In Korean, for the developers' own screens.
    static std::string GetWeekdayText(int weekday);
};

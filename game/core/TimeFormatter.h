#pragma once

#include "engine/base/DateTime.h"

#include <string>

// How the game writes spans of time, with the units' names in the player's language: "1d 4h".
struct TimeFormatter {
    // A span or seconds.
    struct Span : TimeSpan {
        Span(TimeSpan span) : TimeSpan(span) {}
        Span(double seconds) : TimeSpan(FromSeconds(seconds)) {}
    };

    static std::string ToFullText(Span span);        // "1d 0h 5m 3s"
    static std::string ToClockText(Span span);       // "1.00:05:03", "05:03"
    static std::string ToShortText(Span span);       // "1d 0h", "5m 3s"
    static std::string ToNonZeroText(Span span);     // "1d 5m 3s"
    static std::string ToLargestUnitText(Span span); // "1d"
    // So many units that aren't 0.
    static std::string ToUnitsText(Span span, int maximum);
};

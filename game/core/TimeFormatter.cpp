/*
 * Writes a span of time as localized text. The span is split into days, hours, minutes and
 * seconds, and a piece joins one of these numbers to its unit's name. The largest unit that the
 * span reaches decides where the full, short and single-unit texts begin, while the others look at
 * which parts aren't 0 or write bare digits.
 */
#include "game/core/TimeFormatter.h"

#include "game/core/LocalizationManager.h"

#include <array>

namespace {

enum Unit { Day, Hour, Minute, Second };

std::array<int, 4> Split(TimeSpan span) { return {span.Days(), span.Hours(), span.Minutes(), span.Seconds()}; }

Unit LargestUnit(TimeSpan span) {
    if (span.ticks >= TimeSpan::day) return Day;
    if (span.ticks >= TimeSpan::hour) return Hour;
    // Whatever is shorter than a minute, 0 and negative spans included, counts as seconds.
    return span.ticks >= TimeSpan::minute ? Minute : Second;
}

std::string Piece(TimeSpan span, int unit) {
    static const char* const names[] = {"day", "hours", "minutes", "seconds"};
    return fmt::format("{}{}", Split(span)[unit], LocalizationManager::Instance().GetText(names[unit]));
}

} // namespace

std::string TimeFormatter::ToFullText(Span span) {
    std::string text;
    for (int unit = LargestUnit(span); unit < Second; unit++) text += Piece(span, unit) + " ";
    return text + Piece(span, Second);
}

std::string TimeFormatter::ToClockText(Span span) {
    auto [days, hours, minutes, seconds] = Split(span);
    std::string text;
    if (span.ticks >= TimeSpan::day) text += fmt::format("{}.", days);
    // This asks the whole span, not its hours, so a day with 0 hours keeps its "00:".
    if (span.ticks >= TimeSpan::hour) text += fmt::format("{:02}:", hours);
    return text + fmt::format("{:02}:{:02}", minutes, seconds);
}

std::string TimeFormatter::ToShortText(Span span) {
    Unit unit = LargestUnit(span);
    if (unit == Second) return Piece(span, Second);
    // There is always a next unit here, as seconds have returned above.
    return Piece(span, unit) + " " + Piece(span, unit + 1);
}

std::string TimeFormatter::ToNonZeroText(Span span) { return ToUnitsText(span, 4); }

std::string TimeFormatter::ToLargestUnitText(Span span) { return Piece(span, LargestUnit(span)); }

std::string TimeFormatter::ToUnitsText(Span span, int maximum) {
    std::vector<std::string> pieces;
    // Units of 0 don't use up the maximum: 1d 0h 5m 3s with 2 gives the day and the minutes. A
    // span of 0 gives an empty text.
    for (int unit = Day; unit <= Second && int(pieces.size()) < maximum; unit++)
        if (Split(span)[unit] > 0) pieces.push_back(Piece(span, unit));
    return fmt::format("{}", fmt::join(pieces, " "));
}

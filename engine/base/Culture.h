#pragma once

#include "engine/base/DateTime.h"

#include <concepts>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// How numbers and dates look in the player's language.
struct Culture {
    // "en", "pt-BR", "zh-TW" ... An empty code leaves the culture as it was.
    static void Set(const std::string& code);

    static std::string ShortDate(DateTime time);
    static std::string LongDate(DateTime time);
    static std::string ShortTime(DateTime time);
};

// Whatever a translated text may have in place of {0}.
struct FormatArgument {
    std::variant<int64_t, double, std::string, DateTime> value;

    FormatArgument(std::integral auto number) : value(int64_t(number)) {}
    FormatArgument(std::floating_point auto number) : value(double(number)) {}
    FormatArgument(std::convertible_to<std::string_view> auto const& text)
        : value(std::string(std::string_view(text))) {}
    FormatArgument(DateTime time) : value(time) {}
};

// Fills in a translated text: {0} as it is, {0:N0} grouped with so many decimals, {0:D2} and {0:000} with leading
// zeros, {0:X2} hexadecimal, {0:0.##} by a picture of digits, {0:yyyy-MM-dd HH:mm:ss,fff} for times. What is malformed,
// or has no argument, stays as it stands, since a translator's slip must not stop the game.
std::string FormatList(std::string_view text, const std::vector<FormatArgument>& arguments);

template <class... Args>
std::string Format(std::string_view text, const Args&... args) {
    return FormatList(text, {FormatArgument(args)...});
}

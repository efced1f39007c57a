#include "game/core/TextHelper.h"

#include <regex>

static const std::regex markedNumber("#([0-9]+)#");

std::string TextHelper::GetColoredSpriteText(const std::string& key, Color color) {
    std::string text = GetText(key), hex = ColorExtensions::ToHex(color, true);
    for (std::smatch found; std::regex_search(text, found, markedNumber);) {
        std::string digits;
        for (char digit : found.str(1)) digits += fmt::format("<sprite index={} color={}>", digit, hex);
        text.replace(size_t(found.position()), size_t(found.length()), digits);
    }
    return text;
}

std::string TextHelper::GetSpriteText(const std::string& key) {
    return std::regex_replace(GetText(key), markedNumber, "$1");
}

std::string ColorExtensions::ToHex(Color color, bool withNumberSign) {
    return fmt::format("{}{:02X}{:02X}{:02X}", withNumberSign ? "#" : "", int(color.r * 255), int(color.g * 255),
                       int(color.b * 255));
}

std::string NumberFormatHelper::Format(double number, NumberFormatKind kind) {
    static const char* const forms[] = {"{0:N0}", "x{0:N0}", "+{0:N0}", "{0:N0}%"};
    return ::Format(forms[int(kind)], number);
}

std::string NumberFormatHelper::TakeLast(std::string_view text, size_t count) {
    const char* const blanks = " \t\r\n";
    size_t start = text.find_first_not_of(blanks);
    if (start == text.npos) return "";
    text = text.substr(start, text.find_last_not_of(blanks) + 1 - start);
    return std::string(text.substr(text.size() - std::min(count, text.size())));
}

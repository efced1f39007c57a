/*
 * Shapes texts and numbers for display. ReplaceNumbers finds the marked numbers in a text and lets
 * its caller decide what takes their place: sprite tags in a colour, or the bare digits. The other
 * helpers write colours as hex, format numbers and cut off the end of a text.
 */
#include "game/core/TextHelper.h"

// Texts mark numbers like #12#. Each is replaced by what the function makes of its digits.
template <class Replace>
static std::string ReplaceNumbers(std::string text, Replace replace) {
    for (size_t open = 0; (open = text.find('#', open)) != text.npos;) {
        size_t close = text.find_first_not_of("0123456789", open + 1);
        if (close == text.npos || text[close] != '#' || close == open + 1) {
            // Moves on by just one character, since the '#' that didn't close this one may open
            // the next: in "#a#12#" the second one opens 12.
            ++open;
            continue;
        }
        std::string number = replace(text.substr(open + 1, close - open - 1));
        text.replace(open, close + 1 - open, number);
        // Goes on behind the replacement, so that the '#' of a colour in it isn't taken for a
        // mark.
        open += number.size();
    }
    return text;
}

std::string TextHelper::GetColoredSpriteText(const std::string& key, Color color) {
    return ReplaceNumbers(GetText(key), [hex = ColorExtensions::ToHex(color, true)](const std::string& number) {
        std::string digits;
        // One tag for each digit: 12 becomes a sprite with index 1 and one with index 2.
        for (char digit : number) digits += fmt::format("<sprite index={} color={}>", digit, hex);
        return digits;
    });
}

std::string TextHelper::GetSpriteText(const std::string& key) {
    return ReplaceNumbers(GetText(key), [](const std::string& number) { return number; });
}

std::string ColorExtensions::ToHex(Color color, bool withNumberSign) {
    // Takes channels from 0 to 1 and cuts off fractions: 0.5 gives 127, which is 7F. Alpha is left
    // out.
    return fmt::format("{}{:02X}{:02X}{:02X}", withNumberSign ? "#" : "", int(color.r * 255), int(color.g * 255),
                       int(color.b * 255));
}

std::string NumberFormatHelper::Format(double number, NumberFormatKind kind) {
    static const char* const forms[] = {"{0:N0}", "x{0:N0}", "+{0:N0}", "{0:N0}%"};
    // The kind is the index, so the forms must stand in the order of NumberFormatKind.
    return ::Format(forms[int(kind)], number);
}

// Blanks at both ends go first, so the last 3 of " ab123 " are "123". A shorter text comes back
// whole, and one of blanks alone gives an empty text.
std::string NumberFormatHelper::TakeLast(std::string_view text, size_t count) {
    const char* const blanks = " \t\r\n";
    size_t start = text.find_first_not_of(blanks);
    if (start == text.npos) return "";
    text = text.substr(start, text.find_last_not_of(blanks) + 1 - start);
    return std::string(text.substr(text.size() - std::min(count, text.size())));
}

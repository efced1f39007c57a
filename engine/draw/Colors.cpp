/*
 * Turns texts into colours. Those with a # are parsed directly, others are looked up in a palette
 * that is read on first use and then kept. A bad palette entry throws, while a malformed or
 * unknown text given to ParseColor yields nothing.
 */
#include "engine/draw/Colors.h"

#include "engine/base/Content.h"

#include <charconv>

static std::optional<Color> ParseHex(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return {};
    uint32_t value = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    // Parsing stops at the first character that isn't a hex digit, so "#12G456" is refused here by
    // where it ended.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    // Of eight digits the last two are the opacity: "#FF000080" is FF0000 at 128 / 255.
    return text.size() == 7 ? Color::Hex(value) : Color::Hex(value >> 8, float(value & 255) / 255);
}

static const std::map<std::string, Color, std::less<>>& Palette() {
    static const auto palette = [] {
        const auto file = Content::Path("colors.json");
        std::map<std::string, Color, std::less<>> colors;
        for (auto& [name, text] : Content::Read<std::map<std::string, std::string>>(file)) {
            auto color = ParseHex(text);
            if (!color) throw ContentError(file, name, text + " is no colour, one looks like #A6E57A");
            colors[name] = *color;
        }
        return colors;
    }();
    return palette;
}

std::optional<Color> ParseColor(std::string_view text) {
    if (text.starts_with('#')) return ParseHex(text);
    auto named = Palette().find(text);
    return named == Palette().end() ? std::nullopt : std::optional(named->second);
}

std::vector<std::string> ColorNames() {
    std::vector<std::string> names;
    for (auto& [name, color] : Palette()) names.push_back(name);
    return names;
}

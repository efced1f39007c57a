#pragma once

#include "engine/base/Math.h"
#include "game/core/LocalizationManager.h"

#include <string>
#include <string_view>

// The texts of LocalizationManager for those who show them.
struct TextHelper {
    static std::string GetText(const std::string& key) { return LocalizationManager::Instance().GetText(key); }
    template <class... Args>
    static std::string GetFormatText(const std::string& key, const Args&... args) {
        return LocalizationManager::Instance().GetFormatText(key, args...);
    }

    // Texts mark numbers that matter, as in "with #12# candles". They become pictures of their digits, or plain digits.
    static std::string GetColoredSpriteText(const std::string& key, Color color = {1, 0, 0});
    static std::string GetSpriteText(const std::string& key);
};

struct ColorExtensions {
    static std::string ToHex(Color color, bool withNumberSign); // "#7FFF00"
};

ENUM(NumberFormatKind, None, X, Plus, Percent)

struct NumberFormatHelper {
    // As the player's language groups digits: "12,345", "x12,345", "+12,345", "50%".
    static std::string Format(double number, NumberFormatKind kind = NumberFormatKind::None);
    // The last letters of a text without the blanks around it.
    static std::string TakeLast(std::string_view text, size_t count);
};

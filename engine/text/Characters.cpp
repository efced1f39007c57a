/*
 * Finds where UTF-8 text may be parted and changes its case, both through ICU. Bounds opens the
 * text in place instead of converting it, so that the iterator's positions are byte offsets. The
 * case functions go through UTF-16 and back.
 */
#include "engine/text/Characters.h"

#include <memory>

std::vector<size_t> Bounds(icu::BreakIterator& iterator, std::string_view text) {
    UErrorCode error = U_ZERO_ERROR;
    UText* view = utext_openUTF8(nullptr, text.data(), int64_t(text.size()), &error);
    iterator.setText(view, error);
    std::vector<size_t> bounds;
    for (int at = iterator.first(); at != icu::BreakIterator::DONE; at = iterator.next()) bounds.push_back(size_t(at));
    utext_close(view);
    return bounds;
}

// An "e" with a combining accent takes three bytes and gives {0, 3}, so it counts as one. Empty
// text gives {0}.
std::vector<size_t> CharacterBounds(std::string_view text) {
    UErrorCode error = U_ZERO_ERROR;
    // The game's server asks from a thread of its own.
    thread_local const std::unique_ptr<icu::BreakIterator> iterator(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), error));
    return Bounds(*iterator, text);
}

static icu::UnicodeString ToUnicode(std::string_view text) {
    return icu::UnicodeString::fromUTF8({text.data(), int32_t(text.size())});
}

std::string InCapitals(std::string_view text) {
    std::string large;
    // The root locale keeps the result independent of the player's language. The length may
    // change: "ß" becomes "SS".
    ToUnicode(text).toUpper(icu::Locale::getRoot()).toUTF8String(large);
    return large;
}

std::string InSmallLetters(std::string_view text) {
    std::string small;
    ToUnicode(text).toLower(icu::Locale::getRoot()).toUTF8String(small);
    return small;
}

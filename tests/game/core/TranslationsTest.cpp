/*
 * Reads each language file in each folder under "texts" and compares it with the English.json
 * beside it. A file must be named after a language, the fonts must have its characters, and its
 * texts must hold the same marks as the English ones.
 */
#include "engine/text/Font.h"
#include "game/core/LanguageManager.h"
#include "tests/game/core/GameTest.h"

#include <unicode/unistr.h>

#include <set>

namespace {

class TranslationsTest : public GameTest {};

using Texts = std::map<std::string, std::string>;

// What the game puts into a text or shows in it: {0}, <sprite name=Ad>.
std::multiset<std::string> Marks(const std::string& text) {
    std::multiset<std::string> marks;
    // Cuts out each mark with its brackets. A multiset ignores the order, which may differ between
    // languages, but not a repeated or missing mark.
    for (size_t from = 0; (from = text.find_first_of("{<", from)) != text.npos; ++from)
        marks.insert(text.substr(from, text.find_first_of("}>", from) - from + 1));
    return marks;
}

bool HasLetters(const std::string& text) {
    const auto letters = icu::UnicodeString::fromUTF8(text);
    // Steps by whole characters, as those beyond 16 bits take two units in a UnicodeString.
    for (int i = 0; i < letters.length(); i = letters.moveIndex32(i, 1))
        if (letters[i] != '\n' && !Fonts::Find().FaceFor(char32_t(letters.char32At(i)))) return false;
    return true;
}

// What a language lacks isn't a fault: tools/untranslated lists it.
TEST_F(TranslationsTest, TheyHaveTheSameMarksAsTheEnglishTextsAndLettersForAllTheySay) {
    for (auto& table : std::filesystem::directory_iterator(Content::Path("texts"))) {
        const auto english = Content::Read<Texts>(table.path() / "English.json");
        for (auto& file : std::filesystem::directory_iterator(table)) {
            EXPECT_TRUE(ParseEnum<LanguageType>(file.path().stem().string())) << file;
            for (auto& [key, text] : Content::Read<Texts>(file)) {
                EXPECT_TRUE(HasLetters(text)) << file << ": " << key;
                // A key that English doesn't have is checked for its letters alone.
                if (auto same = english.find(key); same != english.end()) {
                    EXPECT_EQ(Marks(text), Marks(same->second)) << file << ": " << key;
                }
            }
        }
    }
}

} // namespace

#include "engine/base/Culture.h"
#include "engine/text/Font.h"
#include "engine/text/TextLayout.h"
#include "game/core/LanguageManager.h"
#include "tests/game/core/GameTest.h"

#include <unicode/unistr.h>

namespace {

class LanguagesTest : public GameTest {};

// On which character the second line begins if the first is as wide as what stands before the bar, or as `wide`.
void ExpectBreak(const std::string& words, const std::string& wide = "") {
    std::string first = words.substr(0, words.find('|')), second = words.substr(first.size() + 1);
    auto alone = LayOutText(first, {}, {});
    const float width = wide.empty() ? alone.size.x : LayOutText(wide, {}, {}).size.x;
    auto glyphs = LayOutText(first + second, {}, {width + 1, 0}).glyphs;
    auto next = std::ranges::find_if(glyphs, [&](auto& glyph) { return glyph.baseline != glyphs[0].baseline; });
    ASSERT_NE(next, glyphs.end());
    EXPECT_EQ(next->character, alone.characters);
}

void ExpectLetters(const std::string& text) {
    auto letters = icu::UnicodeString::fromUTF8(text);
    for (int i = 0; i < letters.length(); i = letters.moveIndex32(i, 1))
        EXPECT_TRUE(Fonts::Find().FaceFor(char32_t(letters.char32At(i)))) << text << ", letter " << i;
}

TEST_F(LanguagesTest, EachHasItsNumbersDatesLettersAndLines) {
    struct Case {
        LanguageType language;
        const char *number, *date, *time, *words;
    };
    std::vector<LanguageType> languages;
    LanguageManager::Instance().SetLanguage(LanguageType::Ukrainian); // so that English is a change as well
    for (auto& [language, number, date, time, words] :
         std::vector<Case>{{LanguageType::English, "12,345.5", "3/2/2026", "5:05\u00a0PM", "Sweep |the porch"},
                           {LanguageType::Korean, "12,345.5", "2026. 3. 2.", "오후 5:05", "현관을 |청소하세요"},
                           {LanguageType::Japanese, "12,345.5", "2026/3/2", "17:05", "玄関を|掃除しよう"},
                           {LanguageType::ChineseSimplified, "12,345.5", "2026/3/2", "17:05", "把玫瑰种|在花坛里"},
                           {LanguageType::ChineseTraditional, "12,345.5", "2026/3/2", "下午5:05", "把玫瑰種|在花壇裡"},
                           {LanguageType::Spanish, "12.345,5", "2/3/2026", "17:05", "¡Buenos |días, niño!"},
                           {LanguageType::German, "12.345,5", "2.3.2026", "17:05", "Schöne |Grüße!"},
                           {LanguageType::French, "12\u00a0345,5", "02/03/2026", "17:05", "Ça va, |le cœur"},
                           {LanguageType::Thai, "12,345.5", "2/3/2026", "17:05", "กวาดระเบียง|และปลูก"},
                           {LanguageType::Vietnamese, "12.345,5", "2/3/2026", "17:05", "Quét hiên |nhà nhé"},
                           {LanguageType::Indonesian, "12.345,5", "2/3/2026", "17.05", "Sapu |berandanya"},
                           {LanguageType::Portuguese, "12.345,5", "02/03/2026", "17:05", "Coração |de limão"},
                           {LanguageType::Russian, "12\u00a0345,5", "02.03.2026", "17:05", "Подмети |крыльцо"},
                           {LanguageType::Ukrainian, "12\u00a0345,5", "02.03.2026", "17:05", "Підмети |ґанок її"}}) {
        SCOPED_TRACE(NameOf(language));
        EXPECT_TRUE(LanguageManager::Instance().SetLanguage(language));
        EXPECT_EQ(Format("{0:N1}", 12345.5), number);
        auto day = DateTime::Of(2026, 3, 2, 17, 5);
        EXPECT_EQ(Culture::ShortDate(day), date);
        EXPECT_EQ(Culture::ShortTime(day), time);
        ExpectBreak(words);
        ExpectLetters(words);
        ExpectLetters(LanguageFontHelper::GetDisplayName(language));
        languages.push_back(language);
    }
    EXPECT_EQ(languages, LanguageManager::GetLanguages());
}

TEST_F(LanguagesTest, EachHasTheServersLettersToo) {
    std::set<std::string> names;
    for (auto language : LanguageManager::GetLanguages()) names.insert(LanguageFontHelper::GetServerName(language));
    EXPECT_EQ(names.size(), LanguageManager::GetLanguages().size());
    for (auto file : {"Posts.json", "Notices.json"})
        for (auto& letter : Content::ReadJson(Content::Path("server", file)))
            for (auto part : {"Title", "Text", "Contents"})
                for (auto& name : letter.contains(part) ? names : std::set<std::string>())
                    EXPECT_TRUE(letter[part].contains(name)) << letter["ID"] << " lacks its " << part << " in " << name;
}

TEST_F(LanguagesTest, ThaiWordsAreNotTorn) {
    LanguageManager::Instance().SetLanguage(LanguageType::Thai);
    ExpectBreak("มี|ของขวัญ", "มีของ");
}

} // namespace

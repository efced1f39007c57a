/*
 * Checks how text with tags becomes placed glyphs: reading tags, counting characters, breaking
 * lines, shrinking and drawing. RichText takes the tags out and keeps a look for each stretch,
 * LayOutText places the glyphs within a box, where a zero sets no limit, and Painter draws them
 * once their letters have been made. The results depend on the engine's fonts and on the language,
 * which is shared state; the fixture sets it to English before and after each test.
 */
#include "engine/base/Background.h"
#include "engine/draw/Painter.h"
#include "engine/text/Font.h"
#include "engine/text/TextShaper.h"

#include <gmock/gmock.h>

namespace {
struct TextTest : testing::Test {
    TextTest() { Fonts::SetLanguage("en"); }
    ~TextTest() override { Fonts::SetLanguage("en"); }
};

// Gives the look in force at the end, so the source should end with a letter that the tags apply
// to.
TextLook LastLook(std::string_view source) {
    RichText text;
    text.Read(source, {});
    return text.stretches.back().look;
}

// The text with a bar wherever a new line begins.
std::string Broken(std::string_view text, float width) {
    TextShaper shaper;
    shaper.Shape(text, {});
    std::string broken = shaper.rich.text;
    auto glyphs = LayOutText(text, {}, {width, 0}).glyphs;
    // Goes from the end to the start: a bar shifts the bytes behind it, while the places still to
    // come stay right. Spaces have no glyph, so the bar stands after them, as in "The old
    // |cottage".
    for (size_t i = glyphs.size() - 1; i > 0; i--)
        if (glyphs[i].baseline != glyphs[i - 1].baseline) {
            // A glyph knows its character but not its byte, so the place to insert comes from the
            // shaped letter with the same character.
            auto first = std::ranges::find(shaper.letters, glyphs[i].character, &ShapedLetter::character);
            broken.insert(first->byte, 1, '|');
        }
    return broken;
}
} // namespace

TEST_F(TextTest, ReadsTagsAndLeavesTheRestAsItIs) {
    // Known tags vanish, even an end without a beginning, and a sprite leaves one U+E000 behind.
    // Tags with an unknown name or a bad value stay in the text as written. A carriage return or
    // tab becomes a space.
    std::pair<const char*, const char*> cases[] = {
        {"a<color=#C23F35>b</color>c", "abc"},
        {"<#C23F35>red <color=blue>blue", "red blue"},
        {"one<br>two\r\nthree\tfour", "one\ntwo \nthree four"},
        {"<size=70%>small</size> <size=30>x</size><b>b</b><i>i</i><u>u</u><s>s</s>", "small xbius"},
        {"<font=\"Main\"><material=\"Outline\">x</material></font></color>", "x"},
        {"+5<sprite name=\"Coin\"><sprite=3><sprite index=3 color=#FF0000>", "+5\uE000\uE000\uE000"},
        {"<1> name", "<1> name"},
        {"I <3 you > me", "I <3 you > me"},
        {"<i am here> <color=nice> <size=big> <size=-4> <#12> </me>",
         "<i am here> <color=nice> <size=big> <size=-4> <#12> </me>"},
        {"<<b>x<", "<x<"},
        {"", ""},
    };
    for (auto& [source, visible] : cases) {
        RichText text;
        text.Read(source, {});
        EXPECT_EQ(text.text, visible) << source;
    }
}

TEST_F(TextTest, TagsLastUntilTheirOwnEnd) {
    EXPECT_EQ(LastLook("<color=#FF0000>a<color=#0000FF80>b").style.color, (Color{0, 0, 1, 128 / 255.f}));
    // The inner end brings back the outer red, and the underline that began between them goes on.
    EXPECT_EQ(LastLook("<color=#FF0000>a<u><color=#0000FF>b</color>c").style.color, (Color{1, 0, 0, 1}));
    EXPECT_TRUE(LastLook("<color=#FF0000>a<u><color=#0000FF>b</color>c").style.underline);
    EXPECT_EQ(LastLook("<color=#FF0000>a</color>b").style.color, TextStyle().color);
    // Half of the default size, which is 24.
    EXPECT_EQ(LastLook("<size=50%>a").style.size, 12);
    // Alpha is kept apart from the colour, so a later colour doesn't bring hidden letters back.
    EXPECT_EQ(LastLook("a<alpha=#00>b<color=#FF0000>c").alpha, 0);
    EXPECT_EQ(LastLook("<material=\"Outline\">a").style.outlineWidth, 3);
}

TEST_F(TextTest, CountsCharactersAsReadersDo) {
    std::pair<const char*, int> cases[] = {
        {"Coin 12", 7},    {"<b>a</b>b", 2}, {"e\u0301", 1}, {"ที่นี่", 2}, {"👩‍🌾!", 2}, {"a<sprite=3>b", 3},
        {"ok\xFF\xC3", 4}, // broken bytes
        {"\xE8\x8A", 1},   // a letter cut short
        {"", 0},
    };
    for (auto& [text, characters] : cases) EXPECT_EQ(LayOutText(text, {}, {}).characters, characters) << text;
    // The first character is made of three code points but counts as 0, the space is 1 and the x
    // is 2.
    EXPECT_EQ(LayOutText("ที่ x", {}, {}).glyphs.back().character, 2);
}

TEST_F(TextTest, ShowsEmojiAsPicturesAndASignForUnknownLetters) {
    auto glyphs = LayOutText("a👩‍🌾\uF8FFb", {}, {}).glyphs;
    ASSERT_EQ(glyphs.size(), 4);
    EXPECT_TRUE(glyphs[1].picture);
    EXPECT_TRUE(glyphs[2].field);
    EXPECT_EQ(glyphs[3].character, 3);
    EXPECT_TRUE(LayOutText("👨‍👩‍👧‍👦", {}, {}).glyphs.at(0).picture) << "at least one of the family";
    for (const char* emoji : {"☀️", "1️⃣", "❤", "❤️"}) {
        glyphs = LayOutText(emoji, {}, {}).glyphs;
        ASSERT_EQ(glyphs.size(), 1) << emoji;
        EXPECT_TRUE(glyphs[0].picture) << emoji;
    }
    EXPECT_FALSE(LayOutText("1☀", {}, {}).glyphs[1].picture) << "a sign that fonts know";
}

// From the left to the right, by their places in the text.
TEST_F(TextTest, ShowsNamesInAnyScript) {
    // In the second case the word, 2 to 5, runs backwards between 0 and 7, and the spaces 1 and 6
    // have no glyph. In the third the number stands to the left of the word, but its digits keep
    // their order.
    const std::pair<const char*, std::vector<int>> cases[] = {
        {"שלום", {3, 2, 1, 0}}, {"a שלום b", {0, 5, 4, 3, 2, 7}}, {"שלום 12", {5, 6, 3, 2, 1, 0}},
        {"سلمى", {3, 2, 1, 0}}, {"Ράλλης", {0, 1, 2, 3, 4, 5}},
    };
    for (auto& [name, expected] : cases) {
        std::vector<int> found;
        for (const TextGlyph& glyph : LayOutText(name, {}, {}).glyphs) found.push_back(glyph.character);
        EXPECT_EQ(found, expected) << name;
    }
    for (const char* name : {"नीता", "রবি", "தமிழ்", "გიორგი", "Արամ", "សុខ", "አበበ", "ລາວ", "ဘာ"})
        for (const TextGlyph& glyph : LayOutText(name, {}, {}).glyphs) EXPECT_TRUE(glyph.field) << name;
}

// What was there stays until the new letters have been made.
TEST_F(TextTest, NewLettersComeTogether) {
    // These must be letters that nothing has drawn before, or the first DrawText would find them
    // ready.
    const std::string text = "Ж書ヌ";
    TextLayout layout = LayOutText(text, {}, {});
    Painter painter;
    EXPECT_FALSE(painter.DrawText(layout));
    EXPECT_TRUE(painter.Vertices().empty());
    FinishBackgroundWork();
    EXPECT_TRUE(painter.DrawText(layout));
    // Four vertices for each of the three letters.
    EXPECT_EQ(painter.Vertices().size(), 12);
}

TEST_F(TextTest, LinesUnderTextEndWithIt) {
    auto text = LayOutText("<u>Collect reward</u>", {.align = {0, 0}}, {120, 0});
    ASSERT_EQ(text.lines, 2);
    // With two lines of text, the last glyph but one is the stroke under the first of them. It
    // must not reach under the space at the break, past the measured width.
    const auto& line = text.glyphs[text.glyphs.size() - 2];
    ASSERT_TRUE(line.line);
    EXPECT_LE(line.corners[1].x, text.size.x + 0.1f);
}

TEST_F(TextTest, BreaksLinesAsEachLanguageDoes) {
    struct {
        const char *language, *broken;
        float width;
    } cases[] = {
        {"en", "The old |cottage |needs a |clean", 100}, {"en", "Dona|udam|pfschi|ff", 75},
        {"ru", "Это кто-то |видел — и |сказал", 130},    {"th", "กวาด|ระเบียง|และปลูก|กุหลาบ", 90},
        {"ja", "玄関を|掃除|しよう。|「花」", 100},      {"th", "บาร์ลีย์|ปลูก|ทิวลิป", 75},
        {"zh-CN", "把玫瑰种|在花坛|里，打扫", 100},      {"ko", "현관을 |청소하세요 |꽃밭에", 130},
    };
    // The expected string is also the source: its bars are taken out, and the layout must put them
    // back in the same places. A word wider than the line, as in the second case, is broken
    // inside.
    for (auto& [language, broken, width] : cases) {
        Fonts::SetLanguage(language);
        std::string text = broken;
        std::erase(text, '|');
        EXPECT_EQ(Broken(text, width), broken);
    }
}

TEST_F(TextTest, IconsStayWithTheirNumbers) {
    auto text = LayOutText("Buy for <sprite=3> 1,250", {}, {140, 0});
    EXPECT_EQ(text.lines, 2);
    auto icon = std::ranges::find_if(text.glyphs, [](auto& glyph) { return glyph.picture; });
    // The space between the icon and the number must not become a break, so both have to be on the
    // last line.
    EXPECT_EQ(icon->baseline, text.glyphs.back().baseline);
}

TEST_F(TextTest, FitsTheWidthThatItAsksFor) {
    for (const char* text : {"Coin 1,234", "A few more words, AVAVA To", "<size=133%>odd</size> sizes <sprite=3>"}) {
        // The measured size becomes the box, so the slightest rounding down would push the end of
        // the text onto a second line.
        Vec2 size = LayOutText(text, {.size = 23.7f}, {}).size;
        EXPECT_EQ(LayOutText(text, {.size = 23.7f}, size).lines, 1) << text;
    }
}

TEST_F(TextTest, ShrinksUntilItFits) {
    const char* text = "Sweep the porch and wash the windows";
    TextStyle style{.size = 30, .align = {0, 0.5f}, .smallestSize = 12};
    // There is room enough for size 30 here, so nothing may shrink.
    EXPECT_EQ(LayOutText(text, style, {900, 45}).size, LayOutText(text, {.size = 30}, {}).size);
    auto smaller = LayOutText(text, style, {300, 45});
    EXPECT_LE(smaller.size.x, 300.1f);
    EXPECT_LE(smaller.size.y, 60);
    EXPECT_GT(smaller.size.x, 200);
    style.wrap = false;
    // Without wrapping, smaller letters are the one way left to fit the width.
    EXPECT_EQ(LayOutText(text, style, {300, 45}).lines, 1);
    EXPECT_LE(LayOutText(text, style, {300, 45}).size.x, 300.1f);
    // No smaller than allowed, though it sticks out then.
    float least = LayOutText(text, {.size = 12}, {}).size.x;
    // Wrapping is still off and 20 is far too narrow, so each size from 12 to 59 must end at the
    // smallest, 12, and thus at the same width.
    for (style.size = 12; style.size < 60; style.size++)
        EXPECT_NEAR(LayOutText(text, style, {20, 45}).size.x, least, 0.01f);
}

TEST_F(TextTest, NoWordStandsAloneBelowALongLine) {
    // Measures from the leftmost to the rightmost glyph that shares the last glyph's baseline.
    auto widthOfLast = [](const TextLayout& layout) {
        float from = 1e9f, to = 0;
        for (auto& glyph : layout.glyphs)
            if (glyph.baseline == layout.glyphs.back().baseline)
                from = std::min(from, glyph.corners[0].x), to = std::max(to, glyph.corners[1].x);
        return to - from;
    };
    const char* text = "Each guest would like three courses. Tap it";
    const TextStyle left{.align = {0, 0.5f}};
    // The box is five percent too narrow for one line, so with plain filling just the end of the
    // text falls onto the second.
    const float whole = LayOutText(text, {}, {}).size.x, box = whole * 0.95f;
    EXPECT_LT(widthOfLast(LayOutText(text, left, {box, 0})), whole * 0.2f);
    // The default alignment is centred, and there the lines are evened out: the last gets more
    // than 0.4 of the whole width instead of less than 0.2.
    const TextLayout balanced = LayOutText(text, {}, {box, 0});
    EXPECT_EQ(balanced.lines, 2);
    EXPECT_GT(widthOfLast(balanced), whole * 0.4f);
}

// A typewriter moves the tag through the text.
TEST_F(TextTest, HiddenLettersKeepTheirPlace) {
    std::string text = "To Ava: your tulips are lovely";
    auto whole = LayOutText(text, {}, {120, 0});
    for (size_t shown = 0; shown < text.size(); shown++) {
        // The text is plain ASCII, so a byte is a character and the tag can go anywhere. Shaping
        // has to reach across it, or a pair like "To" would lose its kerning and move what
        // follows.
        auto part = LayOutText(text.substr(0, shown) + "<alpha=#00>" + text.substr(shown), {}, {120, 0});
        ASSERT_EQ(part.glyphs.size(), whole.glyphs.size());
        for (size_t i = 0; i < whole.glyphs.size(); i++) {
            EXPECT_EQ(part.glyphs[i].corners[0], whole.glyphs[i].corners[0]);
            EXPECT_EQ(part.glyphs[i].visible, part.glyphs[i].character < int(shown));
        }
    }
}

TEST_F(TextTest, LinksAreFoundByPlaceOnEveryLine) {
    auto text = LayOutText("See <link=\"shop\">the little shop</link> now", {.align = {0, 1}}, {130, 100});
    EXPECT_EQ(text.lines, 3);
    // Places are measured upwards from the lower left corner, so 90 is on the top line and 50 on
    // the middle one. The link runs over the break and must be found on both.
    EXPECT_EQ(text.LinkAt({5, 90}), "");
    EXPECT_EQ(text.LinkAt({60, 90}), "shop");
    EXPECT_EQ(text.LinkAt({5, 50}), "shop");
    EXPECT_EQ(text.LinkAt({125, 10}), "");
}

TEST_F(TextTest, CapitalsStandInTheMiddle) {
    auto text = LayOutText("H", {.size = 100}, {200, 80});
    // Corners 0 and 2 are opposite each other. The letter itself has to be in the middle, not the
    // line with its room for letters that reach below.
    Rect letter{text.glyphs[0].corners[0], text.glyphs[0].corners[2]};
    EXPECT_NEAR(letter.Centre().x, 100, 1.5f);
    EXPECT_NEAR(letter.Centre().y, 40, 1.5f);
}

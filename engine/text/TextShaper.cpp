#include "engine/text/TextShaper.h"

#include "engine/base/Content.h"
#include "engine/draw/Picture.h"
#include "engine/text/Characters.h"
#include "engine/text/Font.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <numeric>

namespace {
constexpr float pictureSize = 1.15f; // times the letters' size
constexpr std::string_view asEmoji = "\uFE0F";

char32_t LetterAt(const std::string& text, size_t at) {
    char32_t letter;
    U8_GET_UNSAFE(text.data(), at, letter);
    return letter;
}
} // namespace

void TextShaper::Shape(std::string_view source, const TextStyle& style) {
    rich.Read(source, style);
    letters.clear(), breaks.clear();
    FindCharacters();
    FindLevels();

    // Letters of the same font file are shaped together whatever their colour, so that they don't shift when a part of
    // a word is coloured or hidden.
    const std::string& text = rich.text;
    size_t begin = 0;
    Face* face = nullptr;
    for (size_t at = 0, next; at < text.size(); at = next) {
        for (next = at + 1; next < text.size() && bytes[next].character == bytes[at].character;) next++;
        char32_t letter = LetterAt(text, at);
        // Some emoji are old signs that fonts know too; what follows them tells which is meant.
        bool emoji = std::string_view(text).substr(at, next - at).find(asEmoji) != text.npos;
        bool hasFace = letter != '\n' && !bytes[at].look->picture && !emoji;
        if (hasFace && face && u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT)) continue;
        Face* its = hasFace ? bytes[at].look->font->FaceFor(letter) : nullptr;
        if (its && its == face && bytes[at].level == bytes[begin].level) continue;
        ShapeRun(begin, at, face);
        begin = at;
        face = its;
        if (its) continue;
        begin = next;
        if (letter == '\n')
            Add(at).newLine = true;
        else
            AddPicture(at, next);
    }
    ShapeRun(begin, text.size(), face);
}

void TextShaper::FindCharacters() {
    const std::string& text = rich.text;
    bytes.resize(text.size());
    size_t at = 0;
    for (auto& stretch : rich.stretches)
        for (; at < stretch.end; at++) bytes[at] = {int(at), &stretch.look, 0};
    characters = int(text.size());
    if (std::ranges::all_of(text, [](char c) { return uint8_t(c) < 128; })) return;

    characters = -1;
    at = 0;
    for (size_t bound : CharacterBounds(text)) {
        for (; at < bound; at++) bytes[at].character = characters;
        characters++;
    }
}

// Most texts run one way, and need no more than a look at their letters.
void TextShaper::FindLevels() {
    const std::string& text = rich.text;
    bothWays = false;
    for (size_t at = 0; at < text.size() && !bothWays;) {
        char32_t letter;
        U8_NEXT_UNSAFE(text.data(), at, letter);
        const UCharDirection direction = letter < 0x590 ? U_LEFT_TO_RIGHT : u_charDirection(letter);
        bothWays = direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
    }
    if (!bothWays) return;
    static const std::unique_ptr<UBiDi, decltype(&ubidi_close)> bidi(ubidi_open(), ubidi_close);
    UErrorCode error = U_ZERO_ERROR;
    const auto wide = icu::UnicodeString::fromUTF8(text);
    ubidi_setPara(bidi.get(), wide.getBuffer(), wide.length(), UBIDI_LTR, nullptr, &error);
    const UBiDiLevel* levels = ubidi_getLevels(bidi.get(), &error);
    if (U_FAILURE(error)) return;
    for (size_t at = 0; at < text.size();) {
        const size_t begin = at;
        char32_t letter;
        U8_NEXT_UNSAFE(text.data(), at, letter);
        for (size_t i = begin; i < at; i++) bytes[i].level = *levels;
        levels += letter > 0xFFFF ? 2 : 1;
    }
}

const std::vector<int>& TextShaper::LineOrder(size_t begin, size_t end) {
    order.resize(end - begin);
    std::iota(order.begin(), order.end(), 0);
    if (bothWays) {
        std::vector<UBiDiLevel> levels;
        for (size_t i = begin; i < end; i++) levels.push_back(letters[i].level);
        ubidi_reorderVisual(levels.data(), int(levels.size()), order.data());
    }
    for (int& index : order) index += int(begin);
    return order;
}

bool TextShaper::MayBreakBefore(size_t letter) {
    if (breaks.empty()) FindBreaks();
    return letter > 0 && letters[letter].byte != letters[letter - 1].byte && breaks[letters[letter].byte];
}

void TextShaper::FindBreaks() {
    static std::string language;
    static std::unique_ptr<icu::BreakIterator> iterator;
    if (!iterator || language != Fonts::Language()) {
        language = Fonts::Language();
        UErrorCode error = U_ZERO_ERROR;
        // Japanese breaks between phrases, and never before a small letter.
        const std::string locale = language + "@lb=strict;lw=phrase";
        iterator.reset(icu::BreakIterator::createLineInstance(icu::Locale(locale.c_str()), error));
    }
    const std::string& text = rich.text;
    breaks.assign(text.size() + 1, false);
    for (size_t at : Bounds(*iterator, text)) {
        const std::string_view before(text.data(), at), behind = std::string_view(text).substr(at);
        // Korean may be broken within words too, but reads better when it isn't. An icon stays with its number.
        const bool behindIcon = before.ends_with(' ') && before.substr(0, at - 1).ends_with(RichText::pictureLetter);
        // Words such as "кто-то" stay whole, and no line begins with a dash.
        const bool atDash = before.ends_with('-') || behind.starts_with("—") || behind.starts_with("–");
        breaks[at] = (language != "ko" || before.ends_with(' ')) && !behindIcon && !atDash;
    }
    // Thai has no blanks between words, and ICU tears those that it doesn't know, such as names.
    if (language != "th") return;
    static const auto whole = Content::Read<std::vector<std::string>>(Content::Path("words.json"));
    for (auto& word : whole)
        for (size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1))
            std::fill_n(breaks.begin() + std::ptrdiff_t(at) + 1, word.size() - 1, false);
}

ShapedLetter& TextShaper::Add(size_t byte) {
    return letters.emplace_back(ShapedLetter{
        .look = bytes[byte].look, .byte = byte, .character = bytes[byte].character, .level = bytes[byte].level});
}

void TextShaper::ShapeRun(size_t begin, size_t end, Face* face) {
    if (begin == end) return;
    const std::string_view run = std::string_view(rich.text).substr(begin, end - begin);
    const auto& shaped = face->Shape(run, bytes[begin].level % 2);
    for (size_t i = 0; i < shaped.size(); i++) {
        ShapedLetter& letter = Add(begin + shaped[i].byte);
        const TextStyle& style = letter.look->style;
        letter.face = face;
        letter.glyph = shaped[i].glyph;
        letter.offset = shaped[i].offset * style.size;
        letter.advance = shaped[i].advance * style.size;
        if (i + 1 == shaped.size() || shaped[i + 1].byte != shaped[i].byte) letter.advance += style.letterSpacing;
        letter.blank = u_isUWhiteSpace(LetterAt(rich.text, letter.byte));
    }
}

// An inline picture, or an emoji of a player's name: pictures can be found by their code points.
void TextShaper::AddPicture(size_t begin, size_t end) {
    ShapedLetter& letter = Add(begin);
    letter.picture = letter.look->picture;
    if (!letter.picture) {
        std::string name;
        for (size_t at = begin; at < end;) {
            char32_t part;
            U8_NEXT_UNSAFE(rich.text.data(), at, part);
            name += fmt::format("{}{:04x}", name.empty() ? "" : "-", uint32_t(part));
        }
        // Of a family that isn't known by itself, the first member.
        for (const std::string& known : {name, name + "-fe0f", name.substr(0, name.find('-'))})
            if (!letter.picture && Pictures::Has(known)) letter.picture = Pictures::Find(known);
    }
    if (letter.picture)
        letter.advance = letter.look->style.size * pictureSize + letter.look->style.letterSpacing;
    else if (!u_hasBinaryProperty(LetterAt(rich.text, begin), UCHAR_DEFAULT_IGNORABLE_CODE_POINT))
        AddUnknown(letter);
}

// The sign with which a font says that it lacks a letter.
void TextShaper::AddUnknown(ShapedLetter& letter) {
    const TextStyle& style = letter.look->style;
    letter.face = letter.look->font->faces[0];
    letter.glyph = 0;
    letter.advance = letter.face->AdvanceOfUnknown() * style.size + style.letterSpacing;
}

/*
 * Splits a tagged text into plain letters and stretches, each with the look that holds up to its
 * end byte. `Read` goes from one '<' to the next, `ReadTag` changes the current look or appends a
 * line break or picture, and `Append` begins a new stretch whenever `lookChanged` is set. The tags
 * in `open` are views into the source or into `clean`, so neither may change while `Read` runs.
 */
#include "engine/text/RichText.h"

#include "engine/draw/Colors.h"
#include "engine/draw/Picture.h"
#include "engine/text/Font.h"

#include <unicode/normalizer2.h>

#include <charconv>

namespace {
bool IsAscii(std::string_view text) {
    return std::ranges::all_of(text, [](char c) { return uint8_t(c) < 128; });
}

// Accents join their letters, as fonts like them best, and broken UTF-8 is mended.
void Clean(std::string_view text, std::string& clean) {
    UErrorCode error = U_ZERO_ERROR;
    auto letters = icu::UnicodeString::fromUTF8({text.data(), int32_t(text.size())});
    clean.clear();
    icu::Normalizer2::getNFCInstance(error)->normalize(letters, error).toUTF8String(clean);
}

template <class Number>
std::optional<Number> Parse(std::string_view text, auto... format) {
    // The whole text must be the number: "12px", an empty text or one out of the type's range
    // gives nothing.
    Number number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, format...);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// "color" for <color=red>, <#FF0000> and </color>.
std::string_view NameOf(std::string_view tag) {
    return tag.starts_with('#') ? "color" : tag.substr(0, tag.find_first_of("= "));
}

// The value behind `name=`, with or without quotes.
std::string_view ValueOf(std::string_view tag, std::string_view name) {
    // A name counts only at the start or behind a blank, with '=' right after it. A value without
    // its closing quote runs to the tag's end.
    for (size_t at = tag.find(name); at != tag.npos; at = tag.find(name, at + 1)) {
        std::string_view rest = tag.substr(at + name.size());
        if ((at > 0 && tag[at - 1] != ' ') || !rest.starts_with('=')) continue;
        rest.remove_prefix(1);
        if (!rest.starts_with('"')) return rest.substr(0, rest.find(' '));
        rest.remove_prefix(1);
        return rest.substr(0, rest.find('"'));
    }
    return {};
}
} // namespace

std::string AsWritten(std::string_view text) {
    constexpr std::string_view asText = "\uFE0E"; // belongs to the character before it and can't be seen
    std::string plain;
    // "<b>" gets the sign between '<' and 'b', so `ReadTag` knows no such name and the letters
    // stay.
    for (char c : text) {
        plain += c;
        if (c == '<') plain += asText;
    }
    return plain;
}

void RichText::Read(std::string_view source, const TextStyle& style) {
    if (!IsAscii(source)) {
        Clean(source, clean);
        source = clean;
    }
    text.clear(), stretches.clear(), links.clear(), open.clear();
    const TextLook plain{.style = style, .font = &Fonts::Find()};
    look = plain;
    // Makes the first `Append` begin a stretch even for an empty text, so `stretches.back()`
    // always exists.
    lookChanged = true;
    for (;;) {
        size_t start = source.find('<');
        Append(source.substr(0, start), look);
        if (start == source.npos) break;
        source.remove_prefix(start);
        // A second '<' before any '>' means that the first was just a letter: in "1 < 2 <i>" it is
        // kept, and the search goes on right behind it.
        size_t end = source.find_first_of("<>", 1);
        if (end != source.npos && source[end] == '>' && ReadTag(source.substr(1, end - 1), plain)) {
            source.remove_prefix(end + 1);
        } else {
            Append("<", look);
            source.remove_prefix(1);
        }
    }
    // One byte replaces one byte, so the ends of the stretches still hold.
    std::ranges::replace_if(
        text, [](char c) { return uint8_t(c) < ' ' && c != '\n'; }, ' ');
}

void RichText::Append(std::string_view part, const TextLook& its) {
    // Tags in a row leave empty stretches, which end where the one before them does.
    if (lookChanged) stretches.push_back({0, its});
    lookChanged = false;
    text += part;
    stretches.back().end = text.size();
}

bool RichText::ReadTag(std::string_view tag, const TextLook& plain) {
    if (tag == "br") return Append("\n", look), true;
    if (NameOf(tag) == "sprite") return AppendPicture(tag), true;
    if (tag.starts_with('/')) {
        static constexpr std::string_view names[] = {"color", "alpha", "size", "font", "material",
                                                     "b",     "i",     "u",    "s",    "link"};
        tag.remove_prefix(1);
        if (std::ranges::find(names, tag) == std::end(names)) return false;
        // The look is rebuilt from `plain` with the tags still open, so closing the inner of two
        // colours brings back the outer, and tags may overlap. A closing tag without a partner
        // vanishes.
        auto last = std::find_if(open.rbegin(), open.rend(), [&](auto& other) { return NameOf(other) == tag; });
        if (last != open.rend()) open.erase(std::next(last).base());
        look = plain;
        for (auto& other : open) Apply(other, look, plain);
    } else {
        if (!Apply(tag, look, plain)) return false;
        open.push_back(tag);
    }
    lookChanged = true;
    return true;
}

// False if it isn't a tag after all.
bool RichText::Apply(std::string_view tag, TextLook& changed, const TextLook& plain) {
    std::string_view name = NameOf(tag), value = ValueOf(tag, name);
    if (tag == "b") return true; // the font is as bold as it gets
    if (tag == "i") return changed.slanted = true;
    if (tag == "u") return changed.style.underline = true;
    if (tag == "s") return changed.style.strike = true;
    if (name == "color") {
        auto color = ParseColor(tag.starts_with('#') ? tag : value);
        if (color) changed.style.color = *color;
        return color.has_value();
    }
    if (value.empty()) return false;
    if (name == "alpha") {
        // "#80" is 128 of 255, about half; "#1FF" doesn't fit a byte and is refused.
        auto alpha = value.starts_with('#') ? Parse<uint8_t>(value.substr(1), 16) : std::nullopt;
        if (alpha) changed.alpha = float(*alpha) / 255;
        return alpha.has_value();
    }
    if (name == "size") {
        bool share = value.ends_with('%');
        auto size = Parse<float>(value.substr(0, value.size() - share));
        if (!size || !(*size > 0 && *size < 1000)) return false;
        // A share is of the label's own size, so 70% of 24 is 16.8 even inside another size tag.
        changed.style.size = share ? plain.style.size * *size / 100 : *size;
        return true;
    }
    if (name == "font") return changed.font = &Fonts::Find(value), true;
    if (name == "material") return Fonts::ApplyMaterial(value, changed.style), true;
    if (name == "link") {
        auto found = std::ranges::find(links, value);
        // Taken before the list grows, which could invalidate `found`; a new id gets the old count
        // as its index.
        changed.link = int(found - links.begin());
        if (found == links.end()) links.emplace_back(value);
        return true;
    }
    return false;
}

void RichText::AppendPicture(std::string_view tag) {
    static const Picture missing; // leaves a gap
    std::string_view name = ValueOf(tag, "name"), index = ValueOf(tag, "index");
    if (index.empty()) index = ValueOf(tag, "sprite");
    const Picture* picture = Pictures::Find(name.empty() ? Fonts::SpriteName(Parse<size_t>(index).value_or(-1)) : name);
    TextLook its = look;
    its.picture = picture ? picture : &missing;
    its.pictureTint = ParseColor(ValueOf(tag, "color")).value_or(Color());
    // Set before and after, so that the picture's stretch holds its one letter and the text behind
    // returns to `look`.
    lookChanged = true;
    Append(pictureLetter, its);
    lookChanged = true;
}

#include "engine/text/TextLayout.h"

#include "engine/text/Font.h"
#include "engine/text/TextShaper.h"

namespace {
struct Line {
    size_t begin, end; // its letters
    float width = 0;   // without the blanks at its end
    float size = 0;    // of its largest letters
};

struct Lines {
    std::vector<Line> list;
    float width = 0, sizes = 0; // the widest, and all sizes together
    bool wordsWhole = true;

    void Add(const TextShaper& text, Line line, float usualSize) {
        float x = 0;
        for (size_t i = line.begin; i < line.end; i++) {
            auto& letter = text.letters[i];
            x += letter.advance;
            if (!letter.blank) line.width = x - letter.look->style.letterSpacing;
            line.size = std::max(line.size, letter.look->style.size);
        }
        if (line.size == 0) line.size = usualSize;
        width = std::max(width, line.width);
        sizes += line.size;
        list.push_back(line);
    }
};

// Fills each line up to the width. A word that is longer than a line is split.
void BreakLines(TextShaper& text, float usualSize, float width, Lines& lines) {
    lines.list.clear();
    lines.width = lines.sizes = 0;
    lines.wordsWhole = true;
    auto& letters = text.letters;
    size_t begin = 0;
    float x = 0;
    for (size_t i = 0; i < letters.size(); i++) {
        auto& letter = letters[i];
        if (letter.newLine) {
            lines.Add(text, {begin, i}, usualSize);
            begin = i + 1;
            x = 0;
            continue;
        }
        x += letter.advance;
        // A text must fit the width that it has asked for, whatever was lost in rounding.
        if (letter.blank || x - letter.look->style.letterSpacing <= width + 0.01f) continue;
        size_t cut = i;
        while (cut > begin && !text.MayBreakBefore(cut)) cut--;
        if (cut == begin) {
            lines.wordsWhole = false;
            cut = i;
            while (cut > begin && letters[cut].character == letters[cut - 1].character) cut--;
            if (cut == begin) continue;
        }
        lines.Add(text, {begin, cut}, usualSize);
        begin = cut;
        i = cut - 1;
        x = 0;
    }
    lines.Add(text, {begin, letters.size()}, usualSize);
}

// Puts the letters of one line after another into a layout.
class LinePlacer {
public:
    LinePlacer(TextLayout& layout, TextShaper& text, const Font& font, float scale)
        : layout(layout), text(text), font(font), scale(scale) {}

    // The area is the line's; its middle is that of the capitals, as the eye sees it.
    void Place(const Line& line, const Rect& area) {
        baseline = area.Centre().y - font.CapitalHeight() * line.size * scale / 2;
        float x = area.min.x;
        int link = -1;
        size_t firstRule = rules.size();
        size_t end = line.end;
        while (end > line.begin && text.letters[end - 1].blank) end--;
        for (int i : text.LineOrder(line.begin, end)) {
            auto& letter = text.letters[size_t(i)];
            float next = x + letter.advance * scale;
            AddLetter(letter, x);
            const TextStyle& style = letter.look->style;
            if (style.underline) AddRule(letter, x, next, -0.13f, firstRule);
            if (style.strike) AddRule(letter, x, next, 0.24f, firstRule);
            if (letter.look->link >= 0) {
                if (letter.look->link != link)
                    layout.links.push_back({text.rich.links[letter.look->link], {{x, area.min.y}, {x, area.max.y}}});
                layout.links.back().area.max.x = next;
            }
            link = letter.look->link;
            x = next;
        }
    }

    // Lines under and through the text lie over its letters, so that no letter's outline cuts them.
    void Finish() { layout.glyphs.insert(layout.glyphs.end(), rules.begin(), rules.end()); }

private:
    TextGlyph Start(const ShapedLetter& letter, const Rect& area) const {
        const TextLook& look = *letter.look;
        const TextStyle& style = look.style;
        return {.corners = {area.min, {area.max.x, area.min.y}, area.max, {area.min.x, area.max.y}},
                .color = style.color.Faded(look.alpha),
                .outline = style.outline.Faded(look.alpha),
                .outlineWidth = style.outlineWidth * scale,
                .shadow = style.shadow.Faded(look.alpha),
                .shadowOffset = style.shadowOffset * scale,
                .character = letter.character,
                .baseline = baseline,
                .visible = look.alpha > 0};
    }

    void AddLetter(const ShapedLetter& letter, float x) {
        float size = letter.look->style.size * scale;
        if (letter.picture) {
            float side = letter.advance * scale - letter.look->style.letterSpacing * scale;
            Vec2 centre{x + side / 2, baseline + font.CapitalHeight() * size / 2};
            TextGlyph& glyph = layout.glyphs.emplace_back(Start(letter, Rect::Around(centre, {side, side})));
            glyph.picture = letter.picture;
            // Where letters stand out from their background by a shadow, pictures do by a glow in the letters' colour.
            if (glyph.shadow.a > 0) glyph.shadow = glyph.color;
            glyph.shadowOffset = {};
            glyph.color = letter.look->pictureTint.Faded(letter.look->alpha);
        } else if (letter.face) {
            Glyph& shape = letter.face->Find(letter.glyph);
            if (!shape.field) return;
            Vec2 pen = Vec2{x, baseline} + letter.offset * scale;
            TextGlyph& glyph =
                layout.glyphs.emplace_back(Start(letter, {pen + shape.area.min * size, pen + shape.area.max * size}));
            glyph.field = &*shape.field;
            glyph.unitsPerStep = Face::fieldRange * size;
            // Beyond its range the field knows no distance, and an outline would fill the letter's whole area.
            glyph.outlineWidth = std::min(glyph.outlineWidth, glyph.unitsPerStep / 2 - 0.5f);
            if (letter.look->slanted)
                for (Vec2& corner : glyph.corners) corner.x += (corner.y - baseline) * 0.2f;
        }
    }

    // Grows the piece before it where that goes on.
    void AddRule(const ShapedLetter& letter, float from, float to, float height, size_t first) {
        float size = letter.look->style.size * scale;
        float y = baseline + height * size, thickness = size * 0.08f;
        TextGlyph rule = Start(letter, {{from, y - thickness / 2}, {to, y + thickness / 2}});
        rule.line = true;
        for (size_t i = first; i < rules.size(); i++) {
            TextGlyph& before = rules[i];
            if (before.corners[1] != rule.corners[0] || before.color != rule.color) continue;
            before.corners[1] = rule.corners[1];
            before.corners[2] = rule.corners[2];
            return;
        }
        rules.push_back(rule);
    }

    TextLayout& layout;
    TextShaper& text;
    const Font& font;
    float scale, baseline = 0;
    std::vector<TextGlyph> rules;
};
} // namespace

TextLayout LayOutText(std::string_view richText, const TextStyle& style, Vec2 box) {
    // Kept for their memory: many labels change every frame.
    static TextShaper text;
    static Lines lines;
    const Font& font = Fonts::Find();
    text.Shape(richText, style);

    float lineHeight = font.LineHeight() * style.lineSpacing, scale = 1;
    auto fits = [&] {
        BreakLines(text, style.size, style.wrap && box.x > 0 ? box.x / scale : 1e9f, lines);
        // The room above the first line and below the last may lie outside.
        float height = (lines.sizes * lineHeight - style.size * (lineHeight - 1)) * scale;
        return lines.wordsWhole && (box.x <= 0 || lines.width * scale <= box.x + 0.01f) &&
               (box.y <= 0 || height <= box.y + 0.01f);
    };
    float smallest = style.smallestSize > 0 ? style.smallestSize / style.size : 1;
    while (!fits() && scale > smallest) scale = std::max(scale * 0.96f, smallest);
    // Lines around a middle are of about the same length, or a last short word would have one for itself.
    if (const size_t count = lines.list.size(); count > 1 && style.wrap && style.align.x == 0.5f && lines.wordsWhole) {
        float tooNarrow = lines.width / 2, width = lines.width;
        while (width - tooNarrow > style.size / 2) {
            const float middle = (tooNarrow + width) / 2;
            BreakLines(text, style.size, middle, lines);
            (lines.list.size() == count && lines.wordsWhole ? width : tooNarrow) = middle;
        }
        BreakLines(text, style.size, width + 0.01f, lines);
    }

    TextLayout layout;
    layout.size = Vec2{lines.width, lines.sizes * lineHeight} * scale;
    layout.characters = text.characters;
    layout.lines = int(lines.list.size());
    layout.glyphs.reserve(text.letters.size());
    box = {std::max(box.x, 0.f), std::max(box.y, 0.f)};
    LinePlacer placer(layout, text, font, scale);
    float top = Mix(0.f, box.y - layout.size.y, style.align.y) + layout.size.y;
    for (const Line& line : lines.list) {
        float width = line.width * scale, left = (box.x - width) * style.align.x;
        float bottom = top - line.size * lineHeight * scale;
        placer.Place(line, {{left, bottom}, {left + width, top}});
        top = bottom;
    }
    placer.Finish();
    return layout;
}

bool TextLayout::Ready() const {
    // All are asked, so that they come together.
    return std::ranges::count_if(glyphs, [](const TextGlyph& glyph) { return glyph.field && !glyph.field->Ready(); }) ==
           0;
}

std::string_view TextLayout::LinkAt(Vec2 point) const {
    for (auto& link : links)
        if (link.area.Contains(point)) return link.id;
    return {};
}

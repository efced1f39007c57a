#pragma once

#include "engine/base/Math.h"
#include "engine/draw/Atlas.h"

#include <string>
#include <string_view>
#include <vector>

struct Picture;

// How a label's text looks before its own tags change it.
struct TextStyle {
    float size = 24; // of the letters, in units
    Color color = Color::Hex(0x6A4128);
    Color outline{0, 0, 0, 0};
    float outlineWidth = 0;
    Color shadow{0, 0, 0, 0};
    Vec2 shadowOffset{0, -2};
    float lineSpacing = 1; // times the font's own line height
    float letterSpacing = 0;
    Vec2 align{0.5f, 0.5f}; // 0 is left and bottom, 1 right and top
    bool wrap = true;
    float smallestSize = 0; // above 0 the text shrinks down to it until it fits the box
    bool underline = false, strike = false;

    bool operator==(const TextStyle&) const = default;
};

// One drawn letter, inline picture or line under or through the text, in the box's space: its origin is the box's lower
// left corner.
struct TextGlyph {
    Vec2 corners[4];              // lower left, lower right, upper right, upper left
    Atlas::Item* field = nullptr; // of letters
    const Picture* picture = nullptr;
    bool line = false;
    Color color;
    Color outline;
    float outlineWidth = 0; // in units
    Color shadow;
    Vec2 shadowOffset;
    float unitsPerStep = 0; // how many units the distance field's whole range (0 to 1) spans here
    int character = 0;      // which visible character, counted as a reader does, not in bytes
    float baseline = 0;
    bool visible = true;
};

// A rich text, shaped, broken into lines and placed in a box: glyphs ready to draw and facts to ask for.
struct TextLayout {
    std::vector<TextGlyph> glyphs;
    Vec2 size; // what the text takes up; its preferred size when laid out without a width
    int characters = 0;
    int lines = 0;

    struct Link {
        std::string id;
        Rect area;
    };
    std::vector<Link> links;

    // Whether all letters can be drawn. Those that can't will soon.
    bool Ready() const;

    // The id of the link at a point of the box, or empty.
    std::string_view LinkAt(Vec2 point) const;
};

// Lays out a text with tags (see RichText.h). A box without a width never breaks lines by itself; without a size in a
// direction the text is aligned to the origin: right of it, around it or left of it.
TextLayout LayOutText(std::string_view richText, const TextStyle& style, Vec2 box);

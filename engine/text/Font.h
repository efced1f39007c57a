#pragma once

#include "engine/draw/Atlas.h"
#include "engine/text/TextLayout.h"

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct FT_FaceRec_;
struct hb_font_t;

// A letter's distance field and the area that it covers, in ems from the pen. Blanks have none.
struct Glyph {
    std::optional<Atlas::Item> field;
    Rect area;
};

// A letter of a text as its font draws it, in ems.
struct FaceLetter {
    uint32_t glyph;
    size_t byte; // where its character begins in the text
    Vec2 offset;
    float advance;
};

// One font file. Opened when it is first asked for a character; a letter's distance field is made when it is first
// shown.
class Face {
public:
    static const float fieldRange; // how many ems the distance field's whole range spans

    Face(std::string file, int index, float bolder) : file(std::move(file)), index(index), bolder(bolder) {}
    ~Face();
    Face(const Face&) = delete;

    bool Has(char32_t character);
    Glyph& Find(uint32_t glyph);
    // The letters of a text whose characters it has, as one reads them. The same words and numbers come again and
    // again, so they are kept for a while.
    const std::vector<FaceLetter>& Shape(std::string_view text, bool backwards);
    float AdvanceOfUnknown(); // of the sign for a letter that it lacks
    float CapitalHeight();
    float LineHeight();

private:
    bool Open();

    std::string file;
    int index;
    float bolder; // in ems, for faces that are too light beside the others
    bool tried = false;
    FT_FaceRec_* face = nullptr;
    hb_font_t* shaper = nullptr;
    std::unordered_map<uint32_t, Glyph> glyphs;
    std::unordered_map<std::string, std::vector<FaceLetter>> texts;
};

// Faces that are asked in order for each character.
struct Font {
    std::vector<Face*> faces;
    Face* marks = nullptr; // where quotes, dashes and dots are as wide as Chinese letters: the face that has them

    Face* FaceFor(char32_t character) const; // none if no face has it
    // In ems, those of the first face.
    float CapitalHeight() const { return faces[0]->CapitalHeight(); }
    float LineHeight() const { return faces[0]->LineHeight(); }
};

// All that `content/fonts.json` names: fonts, styles for <material="name"> and pictures for <sprite=3>.
class Fonts {
public:
    // The language decides which shapes Chinese characters have and where lines break: "en", "ja", "zh-TW".
    static void SetLanguage(std::string_view language);
    static const std::string& Language();

    // An unknown name gets the first font.
    static const Font& Find(std::string_view name = {});

    // Changes what the named style sets.
    static void ApplyMaterial(std::string_view name, TextStyle& style);
    static std::string SpriteName(size_t index);

    // Where the letters' distance fields lie.
    static Atlas& Glyphs();
};

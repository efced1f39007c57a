/*
 * Loads the fonts, styles and sprite names of fonts.json and turns text into measured letters with
 * distance fields. State holds it all and is built on first use; ChainFaces gives each font its
 * list of faces for the current language. A caller picks a face for a character with FaceFor, has
 * the text laid out by Shape, and gets the picture of each resulting glyph index from Find. Faces
 * open their files only when first needed and keep what they have made. FreeType reads and renders
 * the letters, HarfBuzz places them.
 */
#include "engine/text/Font.h"

#include "engine/base/Content.h"
#include "engine/base/Log.h"
#include "engine/draw/Colors.h"
#include "engine/text/DistanceField.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ft.h>

#include <filesystem>

namespace {
constexpr int emPixels = 64; // of the distance fields: sharp for titles on a large phone, small enough for Chinese

constexpr int unitsPerEm = 1000; // in which letters are measured

struct FaceRecord {
    RECORD(FaceRecord, file, index, bolder)
    std::string file;
    std::map<std::string, int> index; // by language, in files that hold several faces; "" for all others
    float bolder = 0;
};

// What a material leaves out, as an empty string or an empty optional, stays as it is in the
// style. An underline of false is therefore not the same as none: it switches the line off.
struct Material {
    RECORD(Material, color, outline, outlineWidth, shadow, shadowOffset, underline, strike)
    std::string color, outline, shadow;
    std::optional<float> outlineWidth;
    std::optional<std::array<float, 2>> shadowOffset;
    std::optional<bool> underline, strike;
};

struct FontsRecord {
    RECORD(FontsRecord, folders, fonts, others, materials, sprites)
    std::vector<std::string> folders; // where the system keeps its fonts
    // The first entry also serves for unknown names, so the order counts.
    OrderedMap<std::string, std::vector<FaceRecord>> fonts;
    std::vector<std::string> others; // files for the names of players who write in other scripts than the game
    std::map<std::string, Material, std::less<>> materials;
    std::vector<std::string> sprites;
};

// Function statics are destroyed in the reverse order of their construction. State calls this
// before its own constructor ends, so the library is still there when the faces are closed.
FT_Library FreeType() {
    static std::unique_ptr<FT_LibraryRec_, decltype(&FT_Done_FreeType)> library(
        [] {
            FT_Library made = nullptr;
            FT_Init_FreeType(&made);
            return made;
        }(),
        FT_Done_FreeType);
    return library.get();
}

struct State {
    FontsRecord record;
    std::string language = "en";
    // Fonts point into this map. Its nodes never move and none is erased, so the pointers hold
    // when faces are added or the language changes.
    std::map<std::pair<std::string, int>, Face> faces;
    std::vector<std::pair<std::string, Font>> fonts;

    State() {
        FreeType(); // outlives the faces
        auto path = Content::Path("fonts.json");
        record = Content::Read<FontsRecord>(path);
        if (record.fonts.empty()) throw ContentError(path, "fonts", "there must be at least one font");
        for (auto& [name, chain] : record.fonts)
            if (chain.empty()) throw ContentError(path, "fonts." + name, "a font needs at least one file");
        ChainFaces();
    }

    void ChainFaces() {
        fonts.clear();
        for (auto& [name, chain] : record.fonts) {
            Font& font = fonts.emplace_back(name, Font()).second;
            for (auto& [file, indices, bolder] : chain) {
                // The language's own index comes first, then the one under "", then 0. With {"":
                // 2, "ja": 0}, Japanese gets face 0 and English face 2.
                auto found = indices.find(indices.contains(language) ? language : "");
                int index = found != indices.end() ? found->second : 0;
                auto face = faces.find({file, index});
                // Looked up first, so that PathTo searches the folders only for a new face.
                if (face == faces.end()) face = faces.try_emplace({file, index}, PathTo(file), index, bolder).first;
                font.faces.push_back(&face->second);
            }
            // Has to come before the others are appended: back() is still the last file of the
            // font's own chain.
            if (language.starts_with("zh") || language == "ja") font.marks = font.faces.back();
            for (auto& file : record.others)
                font.faces.push_back(&faces.try_emplace({file, 0}, PathTo(file), 0, 0.f).first->second);
        }
    }

    // The system's folders win, in their order. The fallback path isn't checked here, so a missing
    // file shows only when Open fails.
    std::string PathTo(const std::string& file) const {
        for (auto& folder : record.folders)
            if (auto path = std::filesystem::path(folder) / file; exists(path)) return path;
        return Content::Fonts() / file;
    }
};

// Empty or unreadable text leaves the colour as it was.
void Set(Color& color, const std::string& text) {
    if (text.empty()) return;
    if (auto parsed = ParseColor(text))
        color = *parsed;
    else
        LogError("fonts.json: \"{}\" is no colour, one looks like #A6E57A", text);
}

// If the constructor throws a ContentError, it reaches whoever asked first, and the next call
// tries again.
State& TheFonts() {
    static State state;
    return state;
}

} // namespace

// 2 * 12 / 64 = 0.375 ems.
const float Face::fieldRange = 2.f * DistanceField::reach / emPixels;

Face::~Face() {
    // The shaper holds a reference to the face of its own, so both are given up here. Both are
    // null in a face that was never opened.
    hb_font_destroy(shaper);
    if (face) FT_Done_Face(face);
}

bool Face::Open() {
    // One attempt only: after a failure, later calls return false without another log line.
    if (tried) return face;
    tried = true;
    if (FT_New_Face(FreeType(), file.c_str(), index, &face)) {
        LogError("The font {} (face {}) can't be read, its letters will be missing", file, index);
        return false;
    }
    FT_Set_Pixel_Sizes(face, 0, emPixels);
    hb_face_t* tables = hb_ft_face_create_referenced(face);
    shaper = hb_font_create(tables);
    hb_font_set_scale(shaper, unitsPerEm, unitsPerEm);
    // The font keeps its own reference to the tables; this gives up only ours.
    hb_face_destroy(tables);
    return true;
}

bool Face::Has(char32_t character) { return Open() && FT_Get_Char_Index(face, character); }

float Face::CapitalHeight() {
    auto* table = Open() ? static_cast<TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2)) : nullptr;
    // Tables without a capital height, or with 0 there, get 0.7 as a usual proportion.
    return table && table->sCapHeight ? float(table->sCapHeight) / face->units_per_EM : 0.7f;
}

float Face::LineHeight() { return Open() ? float(face->height) / face->units_per_EM : 1.3f; }

Glyph& Face::Find(uint32_t index) {
    // The entry is made before anything can fail, so a glyph that can't be loaded is remembered as
    // a blank and not tried again. References stay valid, since an unordered_map doesn't move its
    // elements when it grows.
    auto [found, isNew] = glyphs.try_emplace(index);
    Glyph& glyph = found->second;
    if (!isNew || !Open() || FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return glyph;

    FT_GlyphSlot slot = face->glyph;
    if (bolder > 0) {
        // FreeType's outlines count in 64ths of a pixel: 0.02 ems become 0.02 * 64 * 64 = 81, or
        // about 1.3 pixels. Emboldening grows the outline to the right and up, so half of that is
        // taken back to keep it centred. The advance in Shape doesn't change with it.
        auto strength = FT_Pos(bolder * emPixels * 64);
        FT_Outline_Embolden(&slot->outline, strength);
        FT_Outline_Translate(&slot->outline, -strength / 2, -strength / 2);
    }
    // Blanks such as the space have an empty bitmap and keep no field.
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) || slot->bitmap.width == 0) return glyph;

    // The field takes far longer than the letter itself.
    const FT_Bitmap& bitmap = slot->bitmap;
    const int width = int(bitmap.width), height = int(bitmap.rows), pitch = bitmap.pitch;
    // A copy, because the next glyph loaded from this face overwrites the slot's bitmap.
    std::vector<uint8_t> coverage(bitmap.buffer, bitmap.buffer + size_t(pitch) * bitmap.rows);
    glyph.field.emplace(Fonts::Glyphs(), [coverage = std::move(coverage), width, height, pitch] {
        DistanceField field(coverage, width, height, pitch);
        return Atlas::Item::Made{Atlas::Block(Atlas::Kind::Glyphs, field.width, field.height, field.pixels), {}};
    });
    constexpr int margin = DistanceField::reach;
    const Vec2 size = Vec2{float(width + 2 * margin), float(height + 2 * margin)} / emPixels;
    // From the pen, with y running up. A bitmap of 30 by 46 at left 3 and top 46 gets an area from
    // (-9, -12) to (45, 58), in 64ths of an em.
    const Vec2 upperLeft = Vec2{float(slot->bitmap_left - margin), float(slot->bitmap_top + margin)} / emPixels;
    glyph.area = {upperLeft - Vec2{0, size.y}, upperLeft + Vec2{size.x, 0}};
    return glyph;
}

// The face must already be open, as it is once Has has found a character; nothing here opens it.
// The returned reference lasts until a later call finds more than 2000 texts and clears them.
const std::vector<FaceLetter>& Face::Shape(std::string_view text, bool backwards) {
    if (texts.size() > 2000) texts.clear();
    // Language and direction belong to the key, since both can change the glyphs: "en>12" and
    // "ja>12" are kept apart.
    const auto [found, isNew] = texts.try_emplace(Fonts::Language() + (backwards ? '<' : '>') + std::string(text));
    std::vector<FaceLetter>& letters = found->second;
    if (!isNew) return letters;

    static const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> owner(hb_buffer_create(),
                                                                                  hb_buffer_destroy);
    hb_buffer_t* buffer = owner.get();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), 0, int(text.size()));
    hb_buffer_set_direction(buffer, backwards ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_language(buffer, hb_language_from_string(Fonts::Language().c_str(), -1));
    // Fills in only what is still unset, here the script.
    hb_buffer_guess_segment_properties(buffer);
    // Joined letters could be neither coloured nor shown one by one.
    static const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)}};
    hb_shape(shaper, buffer, features, std::size(features));

    unsigned count;
    // After shaping, codepoint holds the glyph's index in the face, no longer a character, and
    // cluster the byte where its character begins.
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    for (unsigned i = 0; i < count; i++)
        letters.push_back({infos[i].codepoint, infos[i].cluster,
                           Vec2{float(places[i].x_offset), float(places[i].y_offset)} / unitsPerEm,
                           float(places[i].x_advance) / unitsPerEm});
    // They come from the left to the right, also those that are read the other way.
    if (backwards) std::ranges::reverse(letters);
    return letters;
}

// Glyph 0 is the one that fonts show for missing characters.
float Face::AdvanceOfUnknown() { return Open() ? float(hb_font_get_glyph_h_advance(shaper, 0)) / unitsPerEm : 0; }

Face* Font::FaceFor(char32_t character) const {
    // Asked first, since an earlier face in the chain may also have these marks, such as the dots
    // of U+2026, in a narrower form.
    if (marks && character >= U'\u2010' && character <= U'\u2027' && marks->Has(character)) return marks;
    auto found = std::ranges::find_if(faces, [&](Face* face) { return face->Has(character); });
    return found != faces.end() ? *found : nullptr;
}

// Rebuilds the list of fonts, so a reference from Find must not be kept across this call. The
// faces and their glyphs stay.
void Fonts::SetLanguage(std::string_view language) {
    TheFonts().language = language;
    TheFonts().ChainFaces();
}

const std::string& Fonts::Language() { return TheFonts().language; }

const Font& Fonts::Find(std::string_view name) {
    auto& fonts = TheFonts().fonts;
    for (auto& [itsName, font] : fonts)
        if (itsName == name) return font;
    return fonts[0].second;
}

void Fonts::ApplyMaterial(std::string_view name, TextStyle& style) {
    auto& materials = TheFonts().record.materials;
    auto found = materials.find(name);
    if (found == materials.end()) return;
    const Material& material = found->second;
    Set(style.color, material.color);
    Set(style.outline, material.outline);
    style.outlineWidth = material.outlineWidth.value_or(style.outlineWidth);
    Set(style.shadow, material.shadow);
    if (auto& offset = material.shadowOffset) style.shadowOffset = {(*offset)[0], (*offset)[1]};
    style.underline = material.underline.value_or(style.underline);
    style.strike = material.strike.value_or(style.strike);
}

std::string Fonts::SpriteName(size_t index) {
    auto& sprites = TheFonts().record.sprites;
    return index < sprites.size() ? sprites[index] : "";
}

Atlas& Fonts::Glyphs() {
    static Atlas atlas(Atlas::Kind::Glyphs);
    return atlas;
}

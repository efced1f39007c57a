#pragma once

#include "engine/text/RichText.h"

#include <cstdint>
#include <string_view>
#include <vector>

class Face;

// One letter as its font draws it, or an inline picture. Measures are in units, before the text is shrunk.
struct ShapedLetter {
    const TextLook* look;
    Face* face = nullptr; // none for pictures and for what no font has
    const Picture* picture = nullptr;
    uint32_t glyph = 0;
    Vec2 offset;
    float advance = 0;
    size_t byte = 0; // where its character begins in the text
    int character = 0;
    uint8_t level = 0; // odd ones run from the right to the left; see `LineOrder`
    bool blank = false, newLine = false;
};

// Turns a rich text into letters, one after the other on an endless line, and knows where that may be broken.
class TextShaper {
public:
    std::vector<ShapedLetter> letters;
    RichText rich;
    int characters = 0;

    void Shape(std::string_view source, const TextStyle& style);
    bool MayBreakBefore(size_t letter);
    // The letters of a line from the left to the right: Arabic and Hebrew stand the other way round.
    const std::vector<int>& LineOrder(size_t begin, size_t end);

private:
    struct Byte {
        int character;
        const TextLook* look;
        uint8_t level;
    };

    void FindCharacters();
    void FindLevels();
    void FindBreaks();
    void ShapeRun(size_t begin, size_t end, Face* face);
    ShapedLetter& Add(size_t byte);
    void AddPicture(size_t begin, size_t end);
    void AddUnknown(ShapedLetter& letter);

    std::vector<Byte> bytes;  // of the text
    bool bothWays = false;    // some of it runs from the right to the left
    std::vector<int> order;   // of a line, kept for its memory
    std::vector<char> breaks; // for each byte whether a line may begin there; empty until someone asks
};

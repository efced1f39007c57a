#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

// Where in an atlas a picture or glyph lies: texture coordinates (v grows downwards) and the layer.
struct AtlasPlace {
    Rect uv;
    float layer = 0;
    Vec2 margin; // how far a shadow reaches beyond its picture on each side, as a share of the picture's size
};

// A texture that fills up at run time: pictures in one (four bytes a pixel, premultiplied, with smaller copies of each
// for clean shrinking), glyph distance fields in another (one byte a pixel). It grows by layers.
class Atlas {
public:
    enum class Kind { Pictures, Glyphs };

    explicit Atlas(Kind kind);
    ~Atlas();
    Atlas(const Atlas&) = delete;

    // Pixels in rows without padding, with a picture's smaller copies and its shadow beside it.
    struct Block {
        Block(Kind kind, int width, int height, std::span<const uint8_t> rowsFromTheTop);
        uint8_t* At(int x, int y) { return &pixels[(size_t(y) * width + x) * bytes]; }

        int innerWidth, innerHeight; // of the picture or glyph itself
        int width, height, bytes;
        std::vector<uint8_t> pixels;
    };
    static constexpr int mostWidth = 1360, mostHeight = 2040; // of a picture

    // A picture or glyph. It is made on another thread when it is first asked for, and again after it had to give way:
    // for want of room when nobody has asked for some seconds, or because the system took the graphics context. It must
    // live as long as the program.
    class Item {
    public:
        struct Made {
            std::optional<Block> block; // none if there is nothing to be seen
            Matrix matrix;
        };
        Item(Atlas& atlas, std::function<Made()> make) : atlas(atlas), make(std::move(make)) {}
        Item(const Item&) = delete;

        // Whether it can be drawn. If not, it will soon.
        bool Ready();

        AtlasPlace place;
        // From the unit square to the whole image, whose empty margin is left out.
        Matrix matrix{{0, 0}, {0, 0}, {0, 0}};

    private:
        friend class Atlas;
        enum class State { Away, Coming, There };

        Atlas& atlas;
        std::function<Made()> make;
        State state = State::Away;
        uint64_t asked = 0; // in which frame
    };
    // Whether all has come that was asked for.
    static bool AllThere();

    // The copy of a picture that looks best when drawn with so many pixels. Choosing it here spares the shader the
    // work.
    static AtlasPlace CopyFor(const AtlasPlace& picture, float pixels);

    // A picture's soft shadow, in white.
    static AtlasPlace ShadowOf(const AtlasPlace& picture);

    // An array texture with all that is there.
    unsigned Texture();
    // What nobody has asked for since that frame goes, and the memory that it took where that leaves whole layers
    // empty.
    void Tidy(uint64_t since);
    // After the system took the graphics context, and with it the texture.
    void Forget();
    static int TimesForgotten();

private:
    void Add(Item& item, Item::Made made);

    struct Data;
    std::unique_ptr<Data> data;
};

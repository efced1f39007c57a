#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

// Where in an atlas a picture or glyph lies: texture coordinates (v grows downwards) and the layer.
struct AtlasPlace {
    Rect uv;
    float layer = 0;
};

// A texture that fills up at run time: pictures in one (four bytes a pixel, premultiplied, with smaller copies of each
// for clean shrinking), glyph distance fields in another (one byte a pixel). It grows by layers.
class Atlas {
public:
    enum class Kind { Pictures, Glyphs };

    explicit Atlas(Kind kind);
    ~Atlas();
    Atlas(const Atlas&) = delete;

    // What is added: pixels in rows without padding, with a picture's smaller copies and its shadow beside it. Making
    // one is most of the work, and may be done on another thread.
    struct Block {
        Block(Kind kind, int width, int height, std::span<const uint8_t> rowsFromTheTop);
        uint8_t* At(int x, int y) { return &pixels[(size_t(y) * width + x) * bytes]; }

        int innerWidth, innerHeight; // of the picture or glyph itself
        int width, height, bytes;
        std::vector<uint8_t> pixels;
    };
    // None only if it is larger than a layer.
    std::optional<AtlasPlace> Add(Block block);

    // The copy of a picture that looks best when drawn with so many pixels. Choosing it here spares the shader the
    // work.
    static AtlasPlace CopyFor(const AtlasPlace& picture, float pixelsWide, float pixelsHigh);

    // A picture's soft shadow, in white. It reaches beyond the picture on all sides, by a share of its size.
    static AtlasPlace ShadowOf(const AtlasPlace& picture);
    static constexpr float shadowMargin = 0.125f;

    // An array texture with all that was added. The first call needs an OpenGL context, adding does not.
    unsigned Texture();

private:
    struct Data;
    std::unique_ptr<Data> data;
};

#pragma once

#include "engine/base/Math.h"
#include "engine/draw/Atlas.h"

#include <string>
#include <string_view>
#include <vector>

// A named picture of `content/pictures.json`: one image, or several laid over each other, each with its place, size, turn
// and tint. All coordinates are shares of the whole (0 to 1, y up), so a picture can be drawn at any size.
struct Picture {
    struct Layer {
        AtlasPlace place;
        Matrix matrix;              // from the unit square to the picture's own square
        Color tint;
        float grey = 0;
    };
    std::string name;
    Vec2 size{256, 256};            // its native size in units
    std::vector<Layer> layers;      // empty while nothing could be loaded: it then draws nothing
};

// All pictures by name. Images are read when they are first asked for and stay in the atlas.
class Pictures {
public:
    // None if there is no such name. Names are those of pictures.json or of an image file without its ending.
    static const Picture* Find(std::string_view name);
    static std::vector<std::string> Names();
};

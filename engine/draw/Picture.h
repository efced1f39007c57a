#pragma once

#include "engine/base/Math.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Pixels.h"

#include <string>
#include <string_view>
#include <vector>

// A named picture of `content/pictures.json`: one image, or several laid over each other, each with its place, size,
// turn and tint. All coordinates are shares of the whole (0 to 1, y up), so a picture can be drawn at any size.
struct Picture {
    struct Layer {
        Atlas::Item* image;
        Matrix matrix; // from the image to the picture's own square
        Color tint;
        float grey = 0;
    };
    std::string name;
    Vec2 size{256, 256}; // its native size in units
    std::vector<Layer> layers;

    // The part of its square in which there is something to be seen; empty until its images have come.
    Rect Visible() const;
};

// All pictures by name. Images are read when they are first asked for, which takes a frame or two.
//
//   "Coin": "1fa99"                                an image by its file name
//   "Field": ["Grass",
//             {"picture": "Sprout", "at": [0.5, 0.7], "size": 0.6, "turn": 15, "tint": "#FFE0A0", "grey": 0.5}]
//
// Layers lie over each other, the first at the bottom. `at` is the middle; `size` may be [width, height], minus
// mirrors.
class Pictures {
public:
    // Names are those of pictures.json, of an image file, or of a layout of which the build takes prints. A wrong one
    // is logged once and gets a picture that nobody overlooks; only the empty name gets none.
    static const Picture* Find(std::string_view name);
    static bool Has(std::string_view name);
    static std::vector<std::string> Names();

    // One that is no file, for tests. It takes the place of an older one of that name.
    static const Picture* Add(const std::string& name, Pixels pixels);

    // Whether all images and letters that were asked for have come: what hides a new scene may lift then.
    static bool AllRead() { return Atlas::AllThere(); }

    // Where the images lie.
    static Atlas& Images();
};

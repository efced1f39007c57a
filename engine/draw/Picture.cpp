/*
 * Turns names into pictures made of layers, whose images share one atlas. Pictures::Find looks
 * among the finished pictures first; for a new name a Loader goes to pictures.json, the image
 * files and the variations, and comes back to Find for the parts. Layers only point to atlas
 * items, and each item keeps a function that reads its pixels, so that they can be read later and
 * again. Items and finished pictures must stay where they are, because layers and callers hold
 * pointers to them.
 */
#include "engine/draw/Picture.h"

#include "engine/base/Content.h"
#include "engine/base/Log.h"
#include "engine/draw/Colors.h"
#include "engine/draw/SharpImage.h"

#include <cstring>
#include <deque>
#include <map>
#include <unordered_map>

namespace {
struct LayerEntry {
    RECORD(LayerEntry, picture, at, size, turn, tint, grey, bottom)
    std::string picture, tint = "#FFFFFF";
    std::array<float, 2> at{0.5f, 0.5f};
    // Kept as raw Json because both a number and [width, height] are allowed; LoadEntry tells them
    // apart.
    Json size = 1;
    float turn = 0, grey = 0, bottom = 1;
};

std::filesystem::path File() { return Content::Path("pictures.json"); }

const Json& Entries() {
    static const Json entries = Content::ReadJson(File());
    return entries;
}

// Those in folders are prints, which the build takes of layouts.
std::filesystem::path ImageFile(std::string_view name) {
    if (name.find('/') != name.npos) return Content::Generated() / "prints" / fmt::format("{}.jpg", name);
    return Content::Images() / fmt::format("{}.webp", name);
}

// Without the empty margin, which would only cost memory and time, but with one transparent pixel for a smooth edge.
Atlas::Item::Made Prepare(const Pixels& image, float share) {
    // The bounds start inside out, so an image without a pixel of opacity above 2 leaves left >=
    // right and yields an empty result.
    int left = image.width, top = image.height, right = 0, bottom = 0;
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x)
            if (image.At(x, y)[3] > 2)
                left = std::min(left, x), right = std::max(right, x + 1), top = std::min(top, y), bottom = y + 1;
    if (left >= right) return {};
    Pixels cut(right - left + 2, bottom - top + 2);
    for (int y = top; y < bottom; ++y) std::memcpy(cut.At(1, y - top + 1), image.At(left, y), size_t(right - left) * 4);

    // Measured before shrinking, so the matrix is the same for every share. If columns 10 to 59
    // and rows 20 to 49 of 100 x 80 pixels are visible, the cut is 52 x 32 and its corner, counted
    // from below, is (9, 29): the matrix scales by (0.52, 0.4) and moves by (0.09, 0.3625).
    const Vec2 whole{float(image.width), float(image.height)}, size{float(cut.width), float(cut.height)};
    const Vec2 corner{float(left - 1), float(image.height - bottom - 1)};
    share = std::min({share, Atlas::mostWidth / size.x, Atlas::mostHeight / size.y});
    if (share < 1) cut = cut.Shrunk(int(size.x * share), int(size.y * share));
    return {Atlas::Block(Atlas::Kind::Pictures, cut.width, cut.height, cut.pixels),
            {{size.x / whole.x, 0}, {0, size.y / whole.y}, corner / whole}};
}

// What stands for a picture that is missing: nobody overlooks it, and nothing else suffers.
Pixels Missing() {
    Pixels image(64, 64);
    for (int y = 4; y < 60; ++y)
        for (int x = 4; x < 60; ++x) {
            const uint8_t pink[]{255, 0, 200, 255}, white[]{255, 255, 255, 255};
            std::memcpy(image.At(x, y), (x / 14 + y / 14) % 2 ? pink : white, 4);
        }
    return image;
}

// An image that is read, or taken from elsewhere, whenever the atlas needs it.
Atlas::Item* AddImage(std::function<Pixels()> read, float share = 1) {
    // A deque leaves earlier items in place as it grows; layers and WholeImages hold their
    // addresses.
    static std::deque<Atlas::Item> images;
    auto& image =
        images.emplace_back(Pictures::Images(), [read = std::move(read), share] { return Prepare(read(), share); });
    image.Ready();
    return &image;
}

// The whole images of files, by those of half their size.
std::unordered_map<const Atlas::Item*, Atlas::Item>& WholeImages() {
    static std::unordered_map<const Atlas::Item*, Atlas::Item> images;
    return images;
}

// Only so much of it from the bottom up, with a soft edge. A breath of the rest stays, so that its shadow is as wide.
void KeepBottom(Pixels& image, float share) {
    // Rows count from the top: with 100 rows and a share of 0.3, row 67 is down to 0.02, row 70 at
    // a half and row 73 whole. Full opacity times 0.02 is still 5, which Prepare doesn't trim.
    const float soft = float(image.height) * 0.06f, edge = float(image.height) * (1 - share);
    for (int y = 0; y < image.height; ++y) {
        const float left = std::clamp((float(y) - edge) / soft + 0.5f, 0.02f, 1.f);
        for (uint8_t* part = image.At(0, y); part < image.At(0, y) + 4 * image.width; ++part)
            *part = uint8_t(float(*part) * left);
    }
}

// The half goes into layers, while the whole image is only registered under the half's address,
// for SharpImage to find. The file is captured by value because the function outlives this call.
Atlas::Item* AddFile(const std::filesystem::path& file, float bottom = 1) {
    auto read = [file, bottom] {
        if (auto pixels = Pixels::Load(file)) {
            if (bottom < 1) KeepBottom(*pixels, bottom);
            return std::move(*pixels);
        }
        LogError("{} can't be read as an image", file.string());
        return Missing();
    };
    Atlas::Item* half = AddImage(read, 0.5f);
    WholeImages().try_emplace(half, Pictures::Images(), [read] { return Prepare(read(), 1); });
    return half;
}

// The "Cat" of "Cat@Scarf", if there is such a variation.
std::string_view WithoutVariation(std::string_view name) {
    // The suffix is looked up with its '@', so "Cat@Scarf" needs an entry "@Scarf".
    const size_t at = std::min(name.find('@'), name.size());
    return Entries().contains(name.substr(at)) ? name.substr(0, at) : "";
}

class Loader {
public:
    explicit Loader(std::string_view name) : name(name) {}

    std::vector<Picture::Layer> Load() {
        // An entry wins over a file of the same name, and both win over a variation.
        if (Entries().contains(name)) return LoadEntry(Entries()[name]);
        if (auto file = ImageFile(name); std::filesystem::exists(file)) return {{.image = AddFile(file)}};
        if (const std::string_view of = WithoutVariation(name); !of.empty())
            return LoadVariation(std::string(of), Entries()[name.substr(of.size())].dump());
        return Fail("there is no picture or image of that name; similar ones are " + Closest(name, Pictures::Names()));
    }

private:
    std::vector<Picture::Layer> LoadEntry(const Json& entry) {
        if (entry.is_string()) return LoadPart(entry.get<std::string>());
        std::vector<Picture::Layer> layers;
        for (const Json& part : entry.is_array() ? entry : Json::array({entry})) {
            if (part.is_string()) {
                std::ranges::copy(LoadPart(part.get<std::string>()), std::back_inserter(layers));
                continue;
            }
            LayerEntry its;
            try {
                ReadExactly([&] { ReadValue(part, its); });
            } catch (const RecordError& error) {
                // One bad part replaces the whole picture, including the layers gathered so far.
                return Fail(fmt::format("{}: {}", error.path, error.problem));
            }
            auto tint = ParseColor(its.tint);
            bool twoSizes =
                its.size.is_array() && its.size.size() == 2 && its.size[0].is_number() && its.size[1].is_number();
            if (!tint) return Fail(fmt::format("'{}' is no colour like #FFE0A0", its.tint));
            if (!twoSizes && !its.size.is_number()) return Fail("size is neither a number nor [width, height]");
            Vec2 size = twoSizes ? Vec2{its.size[0], its.size[1]} : Vec2{its.size, its.size};
            // The right side applies first: it moves the image's middle to the origin, so that
            // turning and scaling happen around it. With at [0.5, 0.7], size 0.6 and no turn, the
            // corner (0, 0) goes to (-0.5, -0.5), then (-0.3, -0.3), and ends at (0.2, 0.4).
            Matrix matrix =
                Matrix::Place({its.at[0], its.at[1]}, its.turn, size) * Matrix{{1, 0}, {0, 1}, {-0.5f, -0.5f}};
            // These layers are copies, so the part's own picture stays as it was. Tints multiply,
            // but of two greys the stronger one counts.
            for (Picture::Layer layer : its.bottom < 1 ? LoadBottom(its) : LoadPart(its.picture)) {
                layer.matrix = matrix * layer.matrix;
                layer.tint = layer.tint * *tint;
                layer.grey = std::max(layer.grey, its.grey);
                layers.push_back(layer);
            }
        }
        return layers;
    }

    // "@Scarf": [{"picture": "*", "tint": "#BFE0FF"}, "Scarf"] is a variation: "Cat@Scarf" has the cat in place of "*".
    std::vector<Picture::Layer> LoadVariation(const std::string& of, std::string entry) {
        // The search includes the quotes, so only a string that is nothing but a star is replaced;
        // at + 1 keeps the opening quote.
        for (size_t at; (at = entry.find("\"*\"")) != entry.npos;) entry.replace(at + 1, 1, of);
        return LoadEntry(Json::parse(entry));
    }

    std::vector<Picture::Layer> LoadPart(const std::string& part) {
        if (Entries().contains(part)) {
            // A picture is only remembered once it is loaded, so one that contains itself would
            // come back here forever. The count of nested entries ends that at eight.
            if (depth == 8) return Fail("it contains itself");
            ++depth;
            auto layers = Pictures::Find(part)->layers;
            --depth;
            return layers;
        }
        if (!std::filesystem::exists(ImageFile(part)))
            return Fail(fmt::format("'{}' is neither a picture nor an image; similar ones are {}", part,
                                    Closest(part, Pictures::Names())));
        // By way of Find, so that all pictures with this image share one atlas item.
        return Pictures::Find(part)->layers;
    }

    std::vector<Picture::Layer> LoadBottom(const LayerEntry& its) {
        const auto file = ImageFile(its.picture);
        if (!std::filesystem::exists(file)) return Fail(fmt::format("'{}' is no image that can be cut", its.picture));
        return {{.image = AddFile(file, its.bottom)}};
    }

    std::vector<Picture::Layer> Fail(const std::string& problem) {
        LogError("{}: \"{}\": {}", File().string(), name, problem);
        static Atlas::Item* const missing = AddImage(Missing);
        return {{.image = missing}};
    }

    std::string_view name;
    // Shared by all loaders, since each nested Find makes a new one.
    inline static int depth = 0;
};
} // namespace

Atlas::Item& SharpImage(Atlas::Item& image, float pixels) {
    // Half the pixels on half the screen: the whole image is needed where none of its smaller copies would do.
    if (Atlas::CopyFor(image.place, pixels / 4).uv.Width() < image.place.uv.Width()) return image;
    // Images from Pictures::Add and the one for missing pictures have no whole counterpart and are
    // returned as they are.
    auto whole = WholeImages().find(&image);
    return whole != WholeImages().end() ? whole->second : image;
}

Rect Picture::Visible() const {
    Rect visible = Rect::None();
    for (const Layer& layer : layers) {
        const Rect area = (layer.matrix * layer.image->matrix).Around({{0, 0}, {1, 1}});
        visible = visible.With(area.min).With(area.max);
    }
    return visible;
}

// Nodes of a map never move, so the pointers that Find returns stay good while others are added.
// std::less<> allows lookups by string_view.
static std::map<std::string, Picture, std::less<>> pictures;

const Picture* Pictures::Find(std::string_view name) {
    if (name.empty()) return nullptr;
    if (auto known = pictures.find(name); known != pictures.end()) {
        for (const auto& layer : known->second.layers) layer.image->Ready(); // or on its way again
        return &known->second;
    }
    auto layers = Loader(name).Load();
    // If loading nested entries has already stored this name, emplace keeps that picture and drops
    // the new one.
    return &pictures.emplace(name, Picture{std::string(name), {256, 256}, std::move(layers)}).first->second;
}

const Picture* Pictures::Add(const std::string& name, Pixels pixels) {
    const Vec2 size{float(pixels.width), float(pixels.height)};
    // The atlas may read the image again, so the pixels are shared and each reading gets a copy.
    auto shared = std::make_shared<const Pixels>(std::move(pixels));
    // Assigning to an existing entry keeps its address: whoever holds the older picture sees the
    // new one.
    return &(pictures[name] = {name, size, {{.image = AddImage([shared] { return *shared; })}}});
}

// Asks the same three sources as Loader::Load, but loads nothing.
bool Pictures::Has(std::string_view name) {
    return Entries().contains(name) || std::filesystem::exists(ImageFile(name)) || !WithoutVariation(name).empty();
}

std::vector<std::string> Pictures::Names() {
    std::vector<std::string> names;
    for (auto& [name, entry] : Entries().items()) names.push_back(name);
    return names;
}

Atlas& Pictures::Images() {
    static Atlas atlas(Atlas::Kind::Pictures);
    return atlas;
}

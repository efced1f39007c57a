#include "engine/draw/Picture.h"

#include "engine/base/Background.h"
#include "engine/base/Content.h"
#include "engine/base/Log.h"
#include "engine/draw/Pixels.h"
#include "engine/text/RichText.h"

#include <cstring>
#include <deque>
#include <map>

namespace {
struct LayerEntry {
    RECORD(LayerEntry, picture, at, size, turn, tint, grey)
    std::string picture, tint = "#FFFFFF";
    std::array<float, 2> at{0.5f, 0.5f};
    Json size = 1;
    float turn = 0, grey = 0;
};

std::filesystem::path File() { return Content::Path("pictures.json"); }

const Json& Entries() {
    static const Json entries = Content::ReadJson(File());
    return entries;
}

std::filesystem::path ImageFile(std::string_view name) { return Content::Images() / fmt::format("{}.webp", name); }

// What becomes a source, made on another thread.
struct Prepared {
    std::optional<Atlas::Block> block; // none if there is nothing to be seen in it
    Matrix matrix;
};

// Without the empty margin, which would only cost memory and time, but with one transparent pixel for a smooth edge.
Prepared Prepare(const Pixels& image) {
    int left = image.width, top = image.height, right = 0, bottom = 0;
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x)
            if (image.At(x, y)[3] > 2)
                left = std::min(left, x), right = std::max(right, x + 1), top = std::min(top, y), bottom = y + 1;
    if (left >= right) return {};
    Pixels cut(right - left + 2, bottom - top + 2);
    for (int y = top; y < bottom; ++y) std::memcpy(cut.At(1, y - top + 1), image.At(left, y), size_t(right - left) * 4);

    Vec2 whole{float(image.width), float(image.height)}, size{float(cut.width), float(cut.height)};
    Vec2 corner{float(left - 1), float(image.height - bottom - 1)};
    return {Atlas::Block(Atlas::Kind::Pictures, cut.width, cut.height, cut.pixels),
            {{size.x / whole.x, 0}, {0, size.y / whole.y}, corner / whole}};
}

void Take(Picture::Source& source, Prepared prepared) {
    if (prepared.block)
        source = {Pictures::Images().Add(std::move(*prepared.block)).value_or(AtlasPlace()), prepared.matrix};
}

// What stands for a picture that is missing: nobody overlooks it, and nothing else suffers.
const Picture::Source& Gap() {
    static const Picture::Source gap = [] {
        Pixels image(64, 64);
        for (int y = 4; y < 60; ++y)
            for (int x = 4; x < 60; ++x) {
                const uint8_t pink[]{255, 0, 200, 255}, white[]{255, 255, 255, 255};
                std::memcpy(image.At(x, y), (x / 14 + y / 14) % 2 ? pink : white, 4);
            }
        Picture::Source source;
        Take(source, Prepare(image));
        return source;
    }();
    return gap;
}

int unread = 0; // images that were asked for

const Picture::Source& ReadImage(const std::filesystem::path& file) {
    static std::deque<Picture::Source> sources;
    auto& source = sources.emplace_back();
    source.coming = true;
    ++unread;
    RunInBackground(
        [file]() -> std::optional<Prepared> {
            auto pixels = Pixels::Load(file);
            if (!pixels) return {};
            return Prepare(*pixels);
        },
        [&source, file](std::optional<Prepared> prepared) {
            --unread;
            source.coming = false;
            if (prepared) return Take(source, std::move(*prepared));
            LogError("{} can't be read as an image", file.string());
            source = Gap();
        });
    return source;
}

class Loader {
public:
    explicit Loader(std::string_view name) : name(name) {}

    std::vector<Picture::Layer> Load() {
        if (Entries().contains(name)) return LoadEntry(Entries()[name]);
        if (auto file = ImageFile(name); std::filesystem::exists(file)) return {{.source = &ReadImage(file)}};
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
                ReadValue(part, its);
            } catch (const RecordError& error) {
                return Fail(fmt::format("{}: {}", error.path, error.problem));
            }
            auto tint = ParseColor(its.tint);
            bool twoSizes =
                its.size.is_array() && its.size.size() == 2 && its.size[0].is_number() && its.size[1].is_number();
            if (!tint) return Fail(fmt::format("'{}' is no colour like #FFE0A0", its.tint));
            if (!twoSizes && !its.size.is_number()) return Fail("size is neither a number nor [width, height]");
            Vec2 size = twoSizes ? Vec2{its.size[0], its.size[1]} : Vec2{its.size, its.size};
            Matrix matrix =
                Matrix::Place({its.at[0], its.at[1]}, its.turn, size) * Matrix{{1, 0}, {0, 1}, {-0.5f, -0.5f}};
            for (Picture::Layer layer : LoadPart(its.picture)) {
                layer.matrix = matrix * layer.matrix;
                layer.tint = layer.tint * *tint;
                layer.grey = std::max(layer.grey, its.grey);
                layers.push_back(layer);
            }
        }
        return layers;
    }

    std::vector<Picture::Layer> LoadPart(const std::string& part) {
        if (Entries().contains(part)) {
            if (depth == 8) return Fail("it contains itself");
            ++depth;
            auto layers = Pictures::Find(part)->layers;
            --depth;
            return layers;
        }
        if (!std::filesystem::exists(ImageFile(part)))
            return Fail(fmt::format("'{}' is neither a picture nor an image; similar ones are {}", part,
                                    Closest(part, Pictures::Names())));
        return Pictures::Find(part)->layers;
    }

    std::vector<Picture::Layer> Fail(const std::string& problem) {
        LogError("{}: \"{}\": {}", File().string(), name, problem);
        return {{.source = &Gap()}};
    }

    std::string_view name;
    inline static int depth = 0;
};
} // namespace

Rect Picture::Visible() const {
    Rect visible{{1, 1}, {0, 0}};
    for (const Layer& layer : layers)
        for (Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
            Vec2 at = layer.matrix * layer.source->matrix * corner;
            visible = {{std::min(visible.min.x, at.x), std::min(visible.min.y, at.y)},
                       {std::max(visible.max.x, at.x), std::max(visible.max.y, at.y)}};
        }
    return visible;
}

const Picture* Pictures::Find(std::string_view name) {
    static std::map<std::string, Picture, std::less<>> pictures;
    if (name.empty()) return nullptr;
    if (auto known = pictures.find(name); known != pictures.end()) return &known->second;
    auto layers = Loader(name).Load();
    return &pictures.emplace(name, Picture{std::string(name), {256, 256}, std::move(layers)}).first->second;
}

bool Pictures::Has(std::string_view name) {
    return Entries().contains(name) || std::filesystem::exists(ImageFile(name));
}

std::vector<std::string> Pictures::Names() {
    std::vector<std::string> names;
    for (auto& [name, entry] : Entries().items()) names.push_back(name);
    return names;
}

bool Pictures::AllRead() { return unread == 0; }

Atlas& Pictures::Images() {
    static Atlas atlas(Atlas::Kind::Pictures);
    return atlas;
}

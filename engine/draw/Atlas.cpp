/*
 * Packs pictures and glyphs into the layers of an array texture, shelf by shelf, and takes the
 * room back when they go unused. An item's Ready starts its making in the background; Add then
 * finds it a gap, notes it as a tenant and queues its pixels. They reach the graphics card at the
 * next call of Texture, which first fits the number of layers and needs the graphics context.
 * Shelves, tenants and waiting uploads describe the same room and have to change together. CopyFor
 * and ShadowOf find by arithmetic alone what Block laid beside a picture.
 */
#include "engine/draw/Atlas.h"

#include "engine/base/Background.h"
#include "engine/scene/Time.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <cstring>

namespace {
// A block must fit into one layer. The greatest picture that the header allows does: a width of
// 1360 gives a block of 2043 pixels, a height of 2040 one of 2044.
constexpr int pictureSide = 2048, glyphSide = 1024;
constexpr int gap = 1;    // transparent pixels around everything, so that nothing bleeds into its neighbours
constexpr int copies = 3; // of half, a quarter and an eighth of a picture's size

// The copies stand in a column to the right of the picture: where the first, second and third begin.
int CopyTop(int height, int copy) {
    int top = 0;
    for (int i = 1; i < copy; ++i) top += (height >> i) + gap;
    return top;
}

// Halves step by step, each copy from the one before; at an odd size the last column or row is
// left out. Plain averaging is right only because the colours are premultiplied, or the hidden
// colour of transparent pixels would bleed in.
void AddCopies(Atlas::Block& block) {
    const int width = block.innerWidth, height = block.innerHeight;
    int fromX = gap, fromY = gap;
    for (int copy = 1; copy <= copies; ++copy) {
        int toX = gap + width + gap, toY = gap + CopyTop(height, copy);
        for (int y = 0; y < height >> copy; ++y)
            for (int x = 0; x < width >> copy; ++x) {
                const uint8_t* upper = block.At(fromX + 2 * x, fromY + 2 * y);
                const uint8_t* lower = block.At(fromX + 2 * x, fromY + 2 * y + 1);
                uint8_t* to = block.At(toX + x, toY + y);
                for (int i = 0; i < 4; ++i)
                    to[i] = uint8_t((upper[i] + upper[i + 4] + lower[i] + lower[i + 4] + 2) / 4);
            }
        fromX = toX, fromY = toY;
    }
}

// Where the soft shadow stands: to the right of the second copy. It is as small as the third one, and has margins to
// fade out in, an eighth of each side rounded up.
struct Shadow {
    // Counted from the picture's own corner, without the gap before it. A picture of 256 x 128 has
    // its shadow at 322, 65, with a size of 32 x 16 and margins of 4 and 2, so 40 x 20 in all.
    int x, y, width, height, marginX, marginY;

    Shadow(int pictureWidth, int pictureHeight)
        : x(pictureWidth + gap + (pictureWidth >> 2) + gap),
          y(CopyTop(pictureHeight, 2)),
          width(std::max(pictureWidth >> copies, 1)),
          height(std::max(pictureHeight >> copies, 1)),
          marginX((width + 7) / 8),
          marginY((height + 7) / 8) {}
    int FullWidth() const { return width + 2 * marginX; }
    int FullHeight() const { return height + 2 * marginY; }
};

// With the copies and the shadow to the right of a picture.
int BlockWidth(int pictureWidth) {
    // At a width of 256 the first copy reaches farther, to 385, and the block is 387 wide; at 8
    // the shadow does, to 15 instead of 13.
    const Shadow shadow(pictureWidth, 0);
    return gap + std::max(pictureWidth + gap + pictureWidth / 2, shadow.x + shadow.FullWidth()) + gap;
}

// Takes the alpha of the third copy as its shape, so the copies must be there already.
void AddShadow(Atlas::Block& block) {
    const int width = block.innerWidth, height = block.innerHeight;
    const Shadow shadow(width, height);
    const int fromX = gap + width + gap, fromY = gap + CopyTop(height, copies);
    const int wide = shadow.FullWidth(), high = shadow.FullHeight();
    std::vector<int> shape(size_t(wide) * high), blurred(shape.size());
    for (int y = 0; y < shadow.height; ++y)
        for (int x = 0; x < shadow.width; ++x)
            shape[size_t(y + shadow.marginY) * wide + x + shadow.marginX] = block.At(fromX + x, fromY + y)[3];
    // Each pass carries the shape one pixel farther, so there are as many as the larger margin has
    // pixels. The outermost pixels are skipped and stay 0: the shadow ends in nothing, and no
    // neighbour read here lies outside the array.
    for (int pass = 0; pass < std::max(shadow.marginX, shadow.marginY); ++pass) {
        for (int y = 1; y + 1 < high; ++y)
            for (int x = 1; x + 1 < wide; ++x) {
                const int* at = &shape[size_t(y) * wide + x];
                blurred[size_t(y) * wide + x] = (4 * at[0] + at[-1] + at[1] + at[-wide] + at[wide]) / 8;
            }
        shape.swap(blurred);
    }
    for (int y = 0; y < high; ++y)
        for (int x = 0; x < wide; ++x)
            std::memset(block.At(gap + shadow.x + x, gap + shadow.y + y), shape[size_t(y) * wide + x], 4);
}
} // namespace

struct Atlas::Data {
    // A row of things of about the same height. Where nothing stands, rows are cut from what is left.
    struct Shelf {
        int layer, top, height;
        std::vector<std::pair<int, int>> gaps; // from where to where, the first at the left

        auto GapFor(int width) {
            return std::ranges::find_if(gaps, [&](auto& each) { return each.second - each.first >= width; });
        }
        // Joins the room with the gaps it touches, so that no two gaps ever meet; Empty depends on
        // that. With gaps 0-10 and 30-40, freeing 10-30 leaves the single gap 0-40.
        void Free(int from, int to) {
            auto next = std::ranges::lower_bound(gaps, std::pair(from, to));
            if (next != gaps.end() && next->first == to) to = next->second, next = gaps.erase(next);
            if (next != gaps.begin() && std::prev(next)->second == from)
                std::prev(next)->second = to;
            else
                gaps.insert(next, {from, to});
        }
    };
    struct Tenant {
        Item* item;
        int layer, top, from, to;
    };
    struct Upload {
        int x, y, layer;
        Block block;
    };

    bool pictures;
    int side;
    // Without holes: the heights of a layer's shelves add up to its side. Neighbours in the list
    // are thus neighbours in the layer, on which splitting and merging rely.
    std::vector<Shelf> shelves; // from the first layer's top down
    std::vector<Tenant> tenants;
    int layers = 0;
    std::vector<Upload> waiting;
    unsigned texture = 0;
    int textureLayers = 0;

    bool Empty(const Shelf& shelf) const { return !shelf.gaps.empty() && shelf.gaps[0] == std::pair(0, side); }

    // Prefers a shelf of which the block fills at least four fifths of the height: 80 goes into a
    // shelf of 100, 79 doesn't. Otherwise an empty shelf is split. Null means that no present
    // layer has room. The pointer holds only until the shelves change.
    Shelf* ShelfFor(int width, int height) {
        for (Shelf& shelf : shelves)
            if (height <= shelf.height && height * 5 >= shelf.height * 4 && shelf.GapFor(width) != shelf.gaps.end())
                return &shelf;
        auto free = std::ranges::find_if(shelves, [&](auto& each) { return Empty(each) && height <= each.height; });
        if (free == shelves.end()) return nullptr;
        if (free->height == height) return &*free;
        Shelf rest = *free;
        rest.top += height, rest.height -= height;
        free->height = height;
        // The insertion may move the whole list, so the shelf is found again from what it returns.
        return &*std::prev(shelves.insert(std::next(free), rest));
    }

    // Room for a block, on a new layer only if nothing else helps.
    Shelf& RoomFor(int width, int height) {
        const int cheap = pictures ? 3 : 8; // layers that are worth keeping full
        constexpr uint64_t longAgo = 600;   // frames; who keeps drawings renews them far more often
        if (Shelf* shelf = ShelfFor(width, height)) return *shelf;
        if (layers >= cheap) {
            // In the first 600 frames this gives 0 instead of wrapping round, and then nothing is
            // dropped.
            DropUnused(Time::frame - std::min(Time::frame, longAgo));
            if (Shelf* shelf = ShelfFor(width, height)) return *shelf;
        }
        shelves.push_back({layers++, 0, side, {{0, side}}});
        return *ShelfFor(width, height);
    }

    void DropUnused(uint64_t since) {
        std::erase_if(tenants, [&](const Tenant& tenant) {
            if (tenant.item->asked >= since) return false;
            tenant.item->state = Item::State::Away;
            auto shelf = std::ranges::find_if(
                shelves, [&](auto& each) { return each.layer == tenant.layer && each.top == tenant.top; });
            shelf->Free(tenant.from, tenant.to);
            // An upload that still waits must go too, or it would later overwrite whoever gets the
            // room.
            std::erase_if(waiting, [&](const Upload& upload) {
                return upload.layer == tenant.layer && upload.y == tenant.top && upload.x == tenant.from;
            });
            return true;
        });
        // Empty neighbours in a layer become one shelf, so that taller blocks fit again. After a
        // merge i stays, to compare the grown shelf with the next.
        for (size_t i = 1; i < shelves.size();)
            if (shelves[i].layer == shelves[i - 1].layer && Empty(shelves[i]) && Empty(shelves[i - 1])) {
                shelves[i - 1].height += shelves[i].height;
                shelves.erase(shelves.begin() + ptrdiff_t(i));
            } else {
                ++i;
            }
    }

    // A texture can't change its size, so another one takes over what the old one holds.
    void Resize() {
        unsigned old = texture;
        glGenTextures(1, &texture);
        glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
        const int wanted = std::max(layers, 1);
        glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, pictures ? GL_RGBA8 : GL_R8, side, side, wanted);
        for (auto [name, value] : {std::pair{GL_TEXTURE_MIN_FILTER, GL_LINEAR},
                                   {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
                                   {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE},
                                   {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE}})
            glTexParameteri(GL_TEXTURE_2D_ARRAY, name, value);
        if (old) {
            int reading = 0;
            unsigned frame = 0;
            glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &reading);
            glGenFramebuffers(1, &frame);
            glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
            // Copies into the new texture, which is still bound. When shrinking, the layers beyond
            // the new count are given up.
            for (int layer = 0; layer < std::min(textureLayers, wanted); ++layer) {
                glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, old, 0, layer);
                glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, side, side);
            }
            glBindFramebuffer(GL_READ_FRAMEBUFFER, unsigned(reading));
            glDeleteFramebuffers(1, &frame);
            glDeleteTextures(1, &old);
        }
        textureLayers = wanted;
    }
};

Atlas::Atlas(Kind kind) : data(std::make_unique<Data>()) {
    data->pictures = kind == Kind::Pictures;
    data->side = data->pictures ? pictureSide : glyphSide;
}

Atlas::~Atlas() {
    if (data->texture && SDL_GL_GetCurrentContext()) glDeleteTextures(1, &data->texture);
}

// A picture's block has two rows more than its border needs, for the shadow of very low ones: at
// height 2 the shadow begins in row 3 and ends in row 5, the last of six.
Atlas::Block::Block(Kind kind, int innerWidth, int innerHeight, std::span<const uint8_t> rows)
    : innerWidth(innerWidth),
      innerHeight(innerHeight),
      width(kind == Kind::Pictures ? BlockWidth(innerWidth) : innerWidth + 2 * gap),
      height(innerHeight + (kind == Kind::Pictures ? 4 : 2) * gap),
      bytes(kind == Kind::Pictures ? 4 : 1),
      pixels(size_t(width) * height * bytes) {
    const size_t row = size_t(innerWidth) * bytes;
    for (int y = 0; y < innerHeight; ++y) std::memcpy(At(gap, gap + y), &rows[y * row], row);
    if (kind == Kind::Glyphs) return;
    AddCopies(*this);
    AddShadow(*this);
}

static int coming = 0, timesForgotten = 0;

bool Atlas::AllThere() { return coming == 0; }
int Atlas::TimesForgotten() { return timesForgotten; }

bool Atlas::Item::Ready() {
    asked = Time::frame;
    if (state == State::Away) {
        // Set before the work starts, so that further calls don't start it again.
        state = State::Coming;
        ++coming;
        RunInBackground(make, [this](Made made) {
            --coming;
            atlas.Add(*this, std::move(made));
        });
    }
    return state == State::There;
}

void Atlas::Add(Item& item, Item::Made made) {
    item.state = Item::State::There;
    // An item with nothing to show, or too large for a layer, counts as there but takes no room.
    // Its matrix is left as it was, at first all zeros, which covers no area.
    if (!made.block || std::max(made.block->width, made.block->height) > data->side) return;
    Block& block = *made.block;
    const Vec2 size{float(block.innerWidth), float(block.innerHeight)};
    auto& shelf = data->RoomFor(block.width, block.height);
    const auto room = shelf.GapFor(block.width);
    const int x = room->first;
    room->first += block.width;
    if (room->first == room->second) shelf.gaps.erase(room);
    const Vec2 corner{float(x + gap), float(shelf.top + gap)};
    item.place = {{corner / float(data->side), (corner + size) / float(data->side)}, float(shelf.layer)};
    item.matrix = made.matrix;
    data->tenants.push_back({&item, shelf.layer, shelf.top, x, x + block.width});
    data->waiting.push_back({x, shelf.top, shelf.layer, std::move(block)});
}

void Atlas::Tidy(uint64_t since) {
    data->DropUnused(since);
    auto& shelves = data->shelves;
    // Only layers at the end can go, since tenants and places hold the numbers of the others.
    // DropUnused has merged an empty layer into one shelf that begins at the top, which is what
    // this looks for.
    for (; !shelves.empty() && shelves.back().top == 0 && data->Empty(shelves.back()); --data->layers)
        shelves.pop_back();
}

// The texture is gone with its context, so it is not deleted here. Items still coming are left
// alone and get their room in Add as usual.
void Atlas::Forget() {
    for (const auto& tenant : data->tenants) tenant.item->state = Item::State::Away;
    data->tenants.clear();
    data->shelves.clear();
    data->waiting.clear();
    data->layers = data->textureLayers = 0;
    data->texture = 0;
    ++timesForgotten;
}

AtlasPlace Atlas::CopyFor(const AtlasPlace& picture, float pixels) {
    const Vec2 size = picture.uv.Size() * pictureSide;
    const float shrunk = size.x * size.y / std::max(pixels, 1.f); // by how much, squared
    // A picture of 400 x 400 drawn with 10,000 pixels is shrunk to a 16th of its area. That lies
    // between 9 and 36, so it gets the second copy, which is just 100 x 100.
    int copy = shrunk < 1.5f * 1.5f ? 0 : shrunk < 3 * 3 ? 1 : shrunk < 6 * 6 ? 2 : copies;
    // A copy with less than 4 pixels on its shorter side gives way to a larger one: 40 x 20 never
    // goes beyond the second, 10 x 5.
    const int width = int(size.x + 0.5f), height = int(size.y + 0.5f);
    while (copy > 0 && std::min(width, height) >> copy < 4) --copy;
    if (copy == 0) return picture;
    const Vec2 min = picture.uv.min + Vec2{float(width + gap), float(CopyTop(height, copy))} / pictureSide;
    return {{min, min + Vec2{float(width >> copy), float(height >> copy)} / pictureSide}, picture.layer};
}

AtlasPlace Atlas::ShadowOf(const AtlasPlace& picture) {
    const Vec2 size = picture.uv.Size() * pictureSide;
    // Has to round to the very size that Block was given, or it would look for the shadow in the
    // wrong place.
    const Shadow shadow(int(std::lround(size.x)), int(std::lround(size.y)));
    const Vec2 min = picture.uv.min + Vec2{float(shadow.x), float(shadow.y)} / pictureSide;
    return {{min, min + Vec2{float(shadow.FullWidth()), float(shadow.FullHeight())} / pictureSide},
            picture.layer,
            Vec2{float(shadow.marginX), float(shadow.marginY)} / Vec2{float(shadow.width), float(shadow.height)}};
}

unsigned Atlas::Texture() {
    if (!data->texture && !data->layers) return 0; // the first frame needn't wait for its memory
    if (!data->texture || data->textureLayers != std::max(data->layers, 1)) data->Resize();
    if (data->waiting.empty()) return data->texture;
    glBindTexture(GL_TEXTURE_2D_ARRAY, data->texture);
    // By default OpenGL expects rows to start at multiples of four bytes, which packed glyph rows
    // of one byte a pixel needn't do.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    for (auto& [x, y, layer, block] : data->waiting)
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x, y, layer, block.width, block.height, 1,
                        data->pictures ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, block.pixels.data());
    data->waiting.clear();
    return data->texture;
}

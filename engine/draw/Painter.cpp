/*
 * Turns drawing calls into triangles for the screen: vertices, indices into them, and runs, which
 * are stretches of indices of one kind, layer and order. Clear starts afresh. The Draw methods
 * apply the state's place and colours, cut what crosses the clip, and pass their triangles to
 * AddTriangles, which extends the last run or begins another. A group sorts its own runs when it
 * ends, and Sort puts everything in drawing order, so it comes after the last group has ended.
 * While a text, an image or its sharp form is still missing, finished turns false.
 */
#include "engine/draw/Painter.h"

#include "engine/draw/Picture.h"
#include "engine/draw/SharpImage.h"
#include "engine/text/TextLayout.h"

#include <bit>
#include <tuple>

namespace {
using Vertex = Painter::Vertex;

// Shares from 0 to 1. Four single bytes in memory would take long to copy.
Vertex::Bytes ToBytes(float a, float b, float c, float d) {
    // Rounds to the nearest step, so 0.5 becomes 128.
    auto byte = [](float share) { return uint32_t(std::clamp(share, 0.f, 1.f) * 255 + 0.5f); };
    return std::bit_cast<Vertex::Bytes>(byte(a) | byte(b) << 8 | byte(c) << 16 | byte(d) << 24);
}

Vertex::Bytes ToBytes(const Color& color) {
    return ToBytes(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
}

Color Greyed(const Color& color, float share) {
    if (share <= 0) return color;
    const float light = color.r * 0.3f + color.g * 0.59f + color.b * 0.11f;
    return Mix(color, {light, light, light, color.a}, share);
}

// A colour of boxes and letters as the state leaves it. Pictures change theirs in the shader, where they can also
// dissolve grain by grain.
Color Shown(Color color, const Painter::State& state) {
    // The flash comes before the tint, so a tinted state tints its flash as well.
    color = Greyed(color, state.grey);
    if (state.flash > 0) color = Mix(color, {1, 1, 1, color.a}, state.flash);
    return (color * state.tint).Faded(state.alpha * (1 - state.dissolve));
}

// The corner where a cut meets an edge. Only place, texture coordinates and colour are mixed; the
// rest comes from one end, so the corners of a polygon must agree in it.
Vertex Between(const Vertex& from, const Vertex& to, float share) {
    Vertex vertex = from;
    vertex.at = Mix(from.at, to.at, share);
    vertex.uv = {Mix<float>(from.uv.x, to.uv.x, share), Mix<float>(from.uv.y, to.uv.y, share)};
    for (int i = 0; i < 4; ++i) vertex.color[i] = uint8_t(Mix(float(from.color[i]), float(to.color[i]), share) + 0.5f);
    return vertex;
}

// A convex polygon on its way to the screen. Cuts add a corner each at most.
struct Piece {
    // Enough for a quad, which has at most 10 corners after the two cuts of a clock and the four
    // of the clip.
    static constexpr size_t most = 16;
    std::array<Vertex, most> corners;
    size_t count = 0;

    Piece(std::span<const Vertex> from) : count(from.size()) { std::ranges::copy(from, corners.begin()); }
    operator std::span<const Vertex>() const { return {corners.data(), count}; }

    // Keeps what lies to the left of a line.
    void Cut(Vec2 start, Vec2 direction) {
        // Positive to the left of the line and zero on it, with y growing upwards.
        auto side = [&](Vec2 at) { return direction.x * (at.y - start.y) - direction.y * (at.x - start.x); };
        // The corners are written over in place, so they are read from a copy.
        const Piece old = *this;
        count = 0;
        for (size_t i = 0; i < old.count; ++i) {
            const Vertex &from = old.corners[i], &to = old.corners[(i + 1) % old.count];
            float here = side(from.at), there = side(to.at);
            if (here >= 0) corners[count++] = from;
            // The signs differ here, so the divisor can't be zero. Distances of 3 and -1 put the
            // new corner at 3 / 4 of the way.
            if ((here >= 0) != (there >= 0)) corners[count++] = Between(from, to, here / (here - there));
        }
    }
};

// What a fill leaves of a picture with these corners: one piece, or two of a clock that is past its half.
template <class Add>
void AddFilled(std::span<const Vertex> corners, const Matrix& square, const Fill& fill, Add add) {
    // Keeps what lies to the left of a line through the picture's square.
    const bool mirrored = square.right.x * square.up.y < square.right.y * square.up.x;
    // In a mirrored square left and right change places, so the line is turned round. Its length
    // doesn't matter, as only the signs and ratios of distances are used.
    auto cut = [&](Piece& polygon, Vec2 start, Vec2 direction) {
        polygon.Cut(square * start, square.Direction(direction) * (mirrored ? -1.f : 1.f));
    };
    Piece polygon(corners);
    // Left with 0.3 cuts upwards at x = 0.3 and keeps what is to the left; Right cuts downwards at
    // 0.7 and keeps the rest of the picture's right side.
    const float amount = fill.amount;
    switch (fill.kind) {
        case Fill::Kind::All:
            break;
        case Fill::Kind::Left:
            cut(polygon, {amount, 0}, {0, 1});
            break;
        case Fill::Kind::Right:
            cut(polygon, {1 - amount, 0}, {0, -1});
            break;
        case Fill::Kind::Bottom:
            cut(polygon, {0, amount}, {-1, 0});
            break;
        case Fill::Kind::Top:
            cut(polygon, {0, 1 - amount}, {1, 0});
            break;
        case Fill::Kind::Clockwise:
        case Fill::Kind::CounterClockwise: {
            // From twelve o'clock: the first half as it is, then the part of the half in which the hand stands.
            const float turn = fill.kind == Fill::Kind::Clockwise ? 1.f : -1.f;
            const float angle = amount * 2 * 3.14159265f;
            const Vec2 centre{0.5f, 0.5f}, hand{turn * std::sin(angle), std::cos(angle)};
            // More than half a turn isn't convex, so it takes two pieces. At 0.75 clockwise the
            // right half is added whole. The other piece is cut to the left half, then along the
            // hand, which points to {-1, 0}, and its lower part remains.
            if (amount > 0.5f) {
                Piece half = polygon;
                cut(half, centre, {0, -turn});
                if (half.count > 2) add(half);
            }
            cut(polygon, centre, {0, amount > 0.5f ? turn : -turn});
            cut(polygon, centre, hand * turn);
            break;
        }
    }
    // Fewer than three corners enclose nothing, as when a cut has taken it all.
    if (polygon.count > 2) add(polygon);
}

// Of a picture's square that lies there, with a margin around it.
std::array<Vec2, 4> CornersOf(const Matrix& square, Vec2 margin = {}) {
    // Lower left, lower right, upper right, upper left: SetCorners and the corners of glyphs keep
    // to the same order.
    const Vec2 low = -margin, high = Vec2{1, 1} + margin;
    return {square * low, square * Vec2{high.x, low.y}, square * high, square * Vec2{low.x, high.y}};
}

// Texture rows count downwards and the square upwards, so the lower corners get the larger v.
void SetCorners(std::span<Vertex, 4> vertices, const std::array<Vec2, 4>& corners, const Rect& uv) {
    for (size_t i = 0; i < 4; ++i) vertices[i].at = corners[i];
    vertices[0].uv = {uv.min.x, uv.max.y};
    vertices[1].uv = {uv.max.x, uv.max.y};
    vertices[2].uv = {uv.max.x, uv.min.y};
    vertices[3].uv = {uv.min.x, uv.min.y};
}

// Of the parallelogram with these sides.
float AreaBetween(Vec2 one, Vec2 other) { return std::abs(one.x * other.y - one.y * other.x); }

Rect Shrunk(const Rect& area, float by) { return area.Grown(-by); }
} // namespace

void Painter::Clear(Vec2 size) {
    state = {};
    screen = {{0, 0}, size};
    bounds = Rect::None();
    finished = true;
    vertices.clear();
    indices.clear();
    runs.clear();
    targets.clear();
    groups.clear();
}

void Painter::AddTarget(Graphic& graphic, const Rect& area) {
    // For a target, first is a place in targets and not in indices, so it must be taken before the
    // target is added.
    runs.push_back({uint32_t(targets.size()), 1, state.layer, state.order, Kind::Target, 0});
    targets.push_back({&graphic, area, state.place, state.clip});
    const Rect around = state.place.Around(area);
    bounds = bounds.With(around.min).With(around.max);
}

// Copies finished triangles instead of making them again. They aren't cut any more, so it refuses,
// before anything is added, if the clip would hide some of what the screen shows of them.
bool Painter::DrawAgain(const Painter& other, const Matrix& place) {
    const Rect area = place.Around(other.bounds);
    // Out of sight counts as done.
    if (!InSight(area)) return true;
    if (const Rect seen = area.Within(screen); seen.Within(state.clip) != seen) return false;
    const auto firstVertex = uint32_t(vertices.size()), firstIndex = uint32_t(indices.size()),
               firstTarget = uint32_t(targets.size());
    for (const Vertex& vertex : other.vertices) vertices.emplace_back(vertex).at = place * vertex.at;
    for (uint32_t index : other.indices) indices.push_back(firstVertex + index);
    for (Target target : other.targets) {
        target.place = place * target.place;
        target.clip = place.Around(target.clip).Within(state.clip);
        targets.push_back(target);
    }
    for (Run run : other.runs) {
        // Targets and indices are counted apart, so each needs its own shift.
        run.first += run.kind == Kind::Target ? firstTarget : firstIndex;
        // By foot, what stands lower is drawn later: with an order of 0, a place at height 120
        // gives -120 and one at 80 gives -80, which lies in front. Runs in other layers keep their
        // order.
        if (run.layer == state.layer)
            run.order = state.byFoot ? int(float(run.order) * place.Scale() - place.move.y) : run.order + state.order;
        runs.push_back(run);
    }
    return true;
}

// Inside the group, layers and orders count from 0 and are compared only with each other. Each
// call needs an EndGroup, which closes the latest open group.
void Painter::BeginGroup(int layer, int order) {
    groups.push_back({runs.size(), layer, order, state.layer, state.order});
    state.layer = state.order = 0;
}

static bool Below(const Painter::Run& a, const Painter::Run& b) {
    return std::tie(a.layer, a.order) < std::tie(b.layer, b.order);
}

void Painter::EndGroup() {
    const Group group = groups.back();
    groups.pop_back();
    const std::span own(runs.begin() + ptrdiff_t(group.firstRun), runs.end());
    // Once the runs stand in their inner order, they can share the group's layer and order,
    // because the stable sort in Sort leaves equal ones as they stand.
    std::ranges::stable_sort(own, Below);
    for (Run& run : own) run.layer = group.layer, run.order = group.order;
    state.layer = group.outerLayer, state.order = group.outerOrder;
}

// Solid runs come first, from the topmost down, so that what hides is drawn before what it hides.
// The rest follows from the bottom up, as blending needs. The height written to the vertices is
// the run's place in the plain order, which the new list no longer shows. Targets get a sorted
// list of their own and lose their runs, so DrawAgain has to copy from a painter before it is
// sorted.
void Painter::Sort() {
    std::ranges::stable_sort(runs, Below);
    // Kept for their memory.
    static std::vector<Target> sortedTargets;
    // These lists are shared by all painters, so only one may sort at a time.
    static std::vector<uint32_t> sortedIndices;
    static std::vector<Run> sortedRuns;
    sortedTargets.clear(), sortedIndices.clear(), sortedRuns.clear();
    auto add = [&](Run run, size_t height) {
        const auto from = indices.begin() + run.first;
        run.first = uint32_t(sortedIndices.size());
        sortedIndices.insert(sortedIndices.end(), from, from + run.count);
        sortedRuns.push_back(run);
        for (auto index = from; index != from + run.count; ++index) vertices[*index].height = uint16_t(height);
    };
    for (size_t i = runs.size(); i-- > 0;)
        if (runs[i].kind == Kind::Solid) add(runs[i], i);
    for (size_t i = 0; i < runs.size(); ++i) {
        if (runs[i].kind == Kind::Target)
            sortedTargets.push_back(targets[runs[i].first]);
        else if (runs[i].kind != Kind::Solid)
            add(runs[i], i);
    }
    runs.swap(sortedRuns);
    targets.swap(sortedTargets);
    indices.swap(sortedIndices);
}

static Rect AreaOf(std::span<const Vertex> vertices) {
    Rect area = Rect::None();
    for (const Vertex& vertex : vertices) area = area.With(vertex.at);
    return area;
}

// Half a parallelogram for each triangle; where triangles overlap, the area counts twice.
static float Covered(std::span<const Vertex> vertices, std::span<const uint16_t> triangles) {
    float pixels = 0;
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const Vec2 at = vertices[triangles[i]].at;
        pixels += AreaBetween(vertices[triangles[i + 1]].at - at, vertices[triangles[i + 2]].at - at) / 2;
    }
    return pixels;
}

// Whether it is worth while to ask what it hides.
static bool IsLarge(const Rect& pixels) { return pixels.Width() * pixels.Height() > 5'000; }

// Writes the corners straight to the end of the list, and takes them back only if the clip has to
// cut them.
void Painter::AddQuad(Kind kind, const Vertex& look, const std::array<Vec2, 4>& corners, const Rect& uv) {
    Rect area = Rect::None();
    for (Vec2 corner : corners) area = area.With(corner);
    if (!InSight(area)) return;
    const auto first = uint32_t(vertices.size());
    vertices.insert(vertices.end(), 4, look);
    const auto quad = std::span(vertices).last<4>();
    SetCorners(quad, corners, uv);
    if (area.Within(Clip()) == area) {
        static constexpr uint16_t triangles[] = {0, 1, 2, 0, 2, 3};
        return AddTriangles(kind, first, triangles, area,
                            AreaBetween(corners[1] - corners[0], corners[3] - corners[0]));
    }
    // This copy must be made before the list is shortened, as quad looks into it.
    const Piece whole(quad);
    vertices.resize(first);
    Add(kind, whole);
}

// The polygon must be convex and have 3 to 16 corners: it is cut as a Piece and split into a fan,
// 0 1 2, 0 2 3 and so on.
void Painter::Add(Kind kind, std::span<const Vertex> polygon) {
    static constexpr auto fan = [] {
        std::array<uint16_t, 3 * (Piece::most - 2)> triangles{};
        for (uint16_t i = 0; i < triangles.size() / 3; ++i)
            triangles[3 * i + 1] = uint16_t(i + 1), triangles[3 * i + 2] = uint16_t(i + 2);
        return triangles;
    }();
    const Rect area = AreaOf(polygon), clip = Clip();
    if (!InSight(area)) return;
    if (area.Within(clip) == area) return Append(kind, polygon, {fan.data(), 3 * (polygon.size() - 2)}, area);
    Piece cut(polygon);
    // Each direction has the inside of the clip at its left. Sides that the polygon doesn't cross
    // are skipped.
    if (area.min.x < clip.min.x) cut.Cut(clip.min, {0, -1});
    if (area.min.y < clip.min.y) cut.Cut(clip.min, {1, 0});
    if (area.max.x > clip.max.x) cut.Cut(clip.max, {0, 1});
    if (area.max.y > clip.max.y) cut.Cut(clip.max, {-1, 0});
    if (cut.count > 2) Append(kind, cut, {fan.data(), 3 * (cut.count - 2)}, area.Within(clip));
}

// A mesh needn't be convex, so when the clip crosses it, each triangle is cut by itself and brings
// its own corners. Otherwise they stay shared.
void Painter::Add(Kind kind, std::span<const Vertex> corners, std::span<const uint16_t> triangles) {
    const Rect area = AreaOf(corners);
    if (!InSight(area)) return;
    if (area.Within(state.clip) == area) return Append(kind, corners, triangles, area);
    for (size_t i = 0; i < triangles.size(); i += 3)
        Add(kind, std::array{corners[triangles[i]], corners[triangles[i + 1]], corners[triangles[i + 2]]});
}

void Painter::Append(Kind kind, std::span<const Vertex> corners, std::span<const uint16_t> triangles,
                     const Rect& area) {
    const auto first = uint32_t(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    AddTriangles(kind, first, triangles, area, Covered(corners, triangles));
}

void Painter::AddTriangles(Kind kind, uint32_t first, std::span<const uint16_t> triangles, const Rect& area,
                           float covered) {
    if (triangles.empty()) return;
    bounds = bounds.With(area.min).With(area.max);
    // EndGroup sorts the runs from the group's first one on, so nothing inside may join a run from
    // before it.
    const size_t mayExtend = groups.empty() ? 0 : groups.back().firstRun;
    const auto firstIndex = uint32_t(indices.size());
    // A run is one unbroken stretch of indices. After EndGroup has sorted, the last run needn't
    // end where the indices do, so that is compared too.
    if (runs.size() <= mayExtend || runs.back().kind != kind || runs.back().layer != state.layer ||
        runs.back().order != state.order || runs.back().first + runs.back().count != firstIndex)
        runs.push_back({firstIndex, 0, state.layer, state.order, kind, 0});
    for (uint16_t corner : triangles) indices.push_back(first + corner);
    runs.back().count += uint32_t(triangles.size());
    // An estimate of what is filled. The surrounding box is too much for a slanted shape, the
    // covered area for one that is partly off the screen, so the smaller one counts.
    const Vec2 seen = area.Within(screen).Size();
    runs.back().pixels += std::min(seen.x * seen.y, covered);
}

// The shadow comes first and a twentieth of the height lower, so that the picture lies over it.
void Painter::DrawPicture(const Picture& picture, const Rect& area, const PictureStyle& style, Fill fill) {
    if (style.shadow > 0)
        AddShadow(
            picture,
            state.place * Matrix{{area.Width(), 0}, {0, area.Height()}, area.min - Vec2{0, area.Height() * 0.05f}},
            {0.25f, 0.14f, 0.03f, style.shadow});
    AddPicture(picture, state.place * Matrix{{area.Width(), 0}, {0, area.Height()}, area.min}, style, fill);
}

// Leaves finished alone when an image is missing, since AddPicture follows with the same picture
// and sees to that.
void Painter::AddShadow(const Picture& picture, const Matrix& square, const Color& color) {
    for (const auto& layer : picture.layers) {
        if (!layer.image->Ready()) continue;
        const Matrix place = square * layer.matrix * layer.image->matrix;
        Atlas::Item& sharp = SharpImage(*layer.image, AreaBetween(place.right, place.up));
        // Until the sharp image has come, the shadow of the ordinary one serves.
        const AtlasPlace shadow = Atlas::ShadowOf(sharp.Ready() ? sharp.place : layer.image->place);
        Vertex vertex{};
        vertex.color = ToBytes(color.Faded(layer.tint.a * state.alpha));
        vertex.layer = uint8_t(shadow.layer);
        // The square grows by the margin, so the shape of the shadow keeps the picture's size and
        // only its blur reaches beyond.
        AddQuad(Kind::Picture, vertex, CornersOf(place, shadow.margin), shadow.uv);
    }
}

void Painter::AddPicture(const Picture& picture, const Matrix& square, const PictureStyle& style, const Fill& fill) {
    if (fill.kind != Fill::Kind::All && fill.amount <= 0) return;
    for (const auto& layer : picture.layers) {
        if (!layer.image->Ready()) {
            // The layers that are there are drawn all the same.
            finished = false;
            continue;
        }
        const Matrix place = square * layer.matrix * layer.image->matrix;
        const float pixels = AreaBetween(place.right, place.up);
        // An image with nothing to show has no area and ends here. Checking before the sharp image
        // is asked for also keeps that from being made for pictures out of sight.
        if (pixels == 0 || !InSight(place.Around({{0, 0}, {1, 1}}))) continue;
        Atlas::Item& sharp = SharpImage(*layer.image, pixels);
        const bool isSharp = sharp.Ready();
        // The ordinary image is drawn meanwhile, but the painter isn't finished before the sharp
        // one is there.
        finished = finished && isSharp;
        const AtlasPlace copy = Atlas::CopyFor(isSharp ? sharp.place : layer.image->place, pixels);

        Vertex vertex{};
        const Color own = style.tint * Greyed(layer.tint, style.grey); // a layer's grey is there to be tinted
        vertex.color = ToBytes((Greyed(own, state.grey) * state.tint).Faded(state.alpha));
        // Of each effect the strongest source counts; they don't add up. A picture greyed by half
        // in a state greyed by half stays half grey.
        vertex.extra = ToBytes(std::max({style.grey, layer.grey, state.grey}), std::max(style.flash, state.flash),
                               std::max(style.dissolve, state.dissolve), 0);
        vertex.layer = uint8_t(copy.layer);
        const Kind kind = vertex.extra == Vertex::Bytes{} ? Kind::Picture : Kind::Mixed;
        const auto corners = CornersOf(place);
        if (fill.kind == Fill::Kind::All || fill.amount >= 1) {
            AddQuad(kind, vertex, corners, copy.uv);
            continue;
        }
        std::array<Vertex, 4> whole{vertex, vertex, vertex, vertex};
        SetCorners(whole, corners, copy.uv);
        // Cut along the square of the whole picture, not of this layer, so that all layers end at
        // the same line.
        AddFilled(whole, square, fill, [&](const Piece& piece) { Add(kind, piece); });
    }
}

// One of the rounded rectangles that a box is made of.
struct Painter::Shape {
    Rect area;
    float radius = 0;
    Color top, bottom;
    float soft = 0;      // how far the edge fades to either side
    float ring = 0;      // above 0 only a frame this wide is filled
    bool hollow = false; // only what fades outwards
    bool solid = false;  // hides what lies below
    float stripes = 0;
    Color stripeColor{0, 0, 0, 0};
};

void Painter::AddShape(const Shape& shape) {
    const Rect& area = shape.area;
    if (area.Empty() || (shape.top.a <= 0 && shape.bottom.a <= 0)) return;
    // Keeps the division possible when the state shrinks everything to nothing.
    const float scale = std::max(state.place.Scale(), 1e-4f), pixel = 1 / scale;
    const float radius = std::clamp(shape.radius, 0.f, std::min(area.Width(), area.Height()) / 2);
    // The shader eases over this width, which looks as sharp as a linear step over one pixel.
    const float soft = std::max(2 * shape.soft, 1.5f * pixel);
    // Half of the fade lies outside the area: a softness of 8 at scale 1 makes it 16 wide and the
    // quad larger by 8 on each side.
    const Rect outer = area.Grown(soft / 2);

    Vertex look{};
    look.extra = ToBytes(Shown(shape.stripeColor, state));
    // A dim cover around a hole may be larger than any `Length`. Then all that is told of it is smaller, and fits
    // again.
    static const float longest = Length(1e9f);
    // Usually the scale itself, which turns units into pixels. All lengths given to the shader
    // share this factor, so their proportions hold either way.
    const float told = std::min(scale, longest / std::max({area.Width() / 2, area.Height() / 2, soft}));
    look.a = area.Width() / 2 * told, look.b = area.Height() / 2 * told;
    look.c = radius * told, look.d = soft * told;
    look.ring = shape.ring * told, look.stripes = shape.stripes * told;
    // Boxes take nothing from the atlas, so layer is free to say whether they are hollow.
    look.layer = shape.hollow;
    look.kind = uint8_t(Kind::Box);
    // The texture coordinates run from 0 to 1 across the quad with its fade, also for points
    // within it, so the inner corners of a frame belong to the same box. The gradient spans only
    // the area itself and is held at its ends in the fade.
    auto vertex = [&](Vec2 at) {
        Vertex its = look;
        its.at = state.place * at;
        const Vec2 share = (at - outer.min) / outer.Size();
        its.uv = {share.x, share.y};
        Color color = Mix(shape.bottom, shape.top, std::clamp((at.y - area.min.y) / area.Height(), 0.f, 1.f));
        its.color = ToBytes(Shown(color, state));
        return its;
    };
    auto corners = [&](const Rect& r) {
        return std::array{vertex(r.min), vertex({r.max.x, r.min.y}), vertex(r.max), vertex({r.min.x, r.max.y})};
    };

    const auto out = corners(outer);
    const float rim = std::max(shape.ring, 0.f);
    // Corners 0 and 2 hold the bottom and top colours as the state leaves them; at less than 255
    // something would shine through.
    const bool isSolid = shape.solid && IsLarge(state.place.Around(area)) && out[0].color[3] == 255 &&
                         out[2].color[3] == 255; // and not fading
    // Inside the rim and the fade, the hole must also stay clear of round corners. On the diagonal
    // an arc lies about 0.293 of its radius inside the corner, so 0.3 is enough: a radius of 20
    // takes 6.
    const Rect hole = isSolid || rim > 0 ? Shrunk(area, rim + soft + std::max(radius - rim, 0.f) * 0.3f) : Rect{};
    if (hole.Width() * hole.Height() < 1000) return Add(Kind::Box, out);
    // A pixel larger than the hole, so that no seam shows between it and the frame. The middle of
    // a ring is simply left out.
    if (isSolid) Add(Kind::Solid, corners(hole.Grown(pixel)));
    const auto in = corners(hole);
    // Corners 0 to 3 are the outer ones and 4 to 7 the inner ones, with two triangles for each
    // side.
    static constexpr uint16_t frame[] = {0, 1, 5, 0, 5, 4, 1, 2, 6, 1, 6, 5, 2, 3, 7, 2, 7, 6, 3, 0, 4, 3, 4, 7};
    Add(Kind::Box, std::array{out[0], out[1], out[2], out[3], in[0], in[1], in[2], in[3]}, frame);
}

// Paints from back to front: shadow, edge, border, shine, fill, dashes. Later ones lie over
// earlier ones, so the order matters.
void Painter::DrawBox(const Rect& area, const BoxStyle& style) {
    const float pixel = 1 / std::max(state.place.Scale(), 1e-4f);
    // Only such a fill hides all that lies under it, and lets the shadow and border reach below
    // it.
    const bool solid = style.top.a >= 1 && style.bottom.a >= 1 && style.ring <= 0 && style.soft <= 0;
    const Rect whole{{area.min.x, area.min.y - style.edge}, area.max};
    // How far the shadow may reach outside, so that a box isn't dropped while its shadow can still
    // be seen.
    const float reach = std::max(std::abs(style.shadowOffset.x), std::abs(style.shadowOffset.y)) + style.shadow;
    if (!Sees(whole.Grown(2 * pixel + std::max(style.soft, style.shadow > 0 ? reach : 0)))) return;
    const float border = style.dash > 0 ? 0 : style.border; // dashes lie on the fill
    const Rect inner = Shrunk(area, border);
    // Keeps the border equally wide around the corners: a radius of 12 with a border of 4 leaves
    // 8.
    const float innerRadius = std::max(style.radius - border, 0.f);

    // A shadow isn't seen through its own box, so that a box without a fill can glow.
    if (style.shadow > 0)
        AddShape({.area = whole.Moved(style.shadowOffset),
                  .radius = style.radius + (solid ? style.shadow / 2 : 0),
                  .top = style.shadowColor,
                  .bottom = style.shadowColor,
                  .soft = style.shadow,
                  .hollow = !solid});
    // It begins below the upper corners, where it would shine through the smooth edge.
    if (style.edge > 0)
        AddShape({.area = area.Moved({0, -style.edge}),
                  .radius = style.radius,
                  .top = style.edgeColor,
                  .bottom = style.edgeColor});
    // Under an opaque fill the ring reaches a pixel farther inwards, so that nothing shines
    // through between the two.
    if (border > 0)
        AddShape({.area = area,
                  .radius = style.radius,
                  .top = style.borderColor,
                  .bottom = style.borderColor,
                  .ring = border + (solid ? pixel : 0)});
    if (style.shine > 0) {
        // The rim is what the fill proper, a little lower, leaves of it.
        Color light = Mix(style.top, {style.shineColor.r, style.shineColor.g, style.shineColor.b, style.top.a},
                          style.shineColor.a);
        AddShape({.area = inner, .radius = innerRadius, .top = light, .bottom = light});
    }
    AddShape({.area = {inner.min, inner.max - Vec2{0, style.shine}},
              .radius = innerRadius,
              .top = style.top,
              .bottom = style.bottom,
              .soft = style.soft,
              .ring = style.ring,
              .solid = solid && style.stripes <= 0,
              .stripes = style.stripes,
              .stripeColor = style.stripes > 0 ? style.stripeColor : Color{0, 0, 0, 0}});
    // The dashes are centred on a line half a border inside the edge, which keeps them within the
    // area.
    if (style.dash > 0)
        AddDashes(Shrunk(area, style.border / 2), std::max(style.radius - style.border / 2, 0.f), style);
}

// Lays short lines along a rounded rectangle, evenly spaced all around.
void Painter::AddDashes(const Rect& line, float radius, const BoxStyle& style) {
    // With a larger radius the straight parts of the sides would become negative.
    radius = std::min(radius, std::min(line.Width(), line.Height()) / 2);
    const float quarter = radius * 3.14159265f / 2;
    const float sides[] = {line.Width() - 2 * radius, line.Height() - 2 * radius};
    const float length = 2 * (sides[0] + sides[1]) + 4 * quarter;
    // The gaps are about 0.7 of a dash, adjusted so that a whole number fits: a line of 600 with
    // dashes of 10 gets 35 of them, 17.14 apart.
    const int count = std::max(4, int(std::lround(length / (style.dash * 1.7f))));
    // AddShape goes by the state's place, so this is borrowed for each dash and must be put back
    // at the end.
    const Matrix place = state.place;
    for (int i = 0; i < count; ++i) {
        // Counterclockwise from the lower side's left end; each corner belongs to the side before it.
        float along = length * (float(i) + 0.5f) / float(count);
        // With sides of 200 and 100 and no radius, a dash at 250 lies 50 along side 1.
        int side = 0;
        while (side < 3 && along > sides[side % 2] + quarter) along -= sides[side++ % 2] + quarter;
        // Turned by a quarter for each side, so that the rest can treat each as if it were the
        // lower one.
        const Matrix turned = Matrix::Place(line.Centre(), float(side) * 90, {1, 1});
        const float half = sides[side % 2] / 2, low = -sides[(side + 1) % 2] / 2 - radius;
        // What goes beyond the straight part is a way along the arc; divided by the radius it is
        // the angle by which the dash turns too.
        float angle = std::max(along - 2 * half, 0.f) / std::max(radius, 1e-4f);
        Vec2 at = angle > 0 ? Vec2{half + radius * std::sin(angle), low + radius * (1 - std::cos(angle))}
                            : Vec2{along - half, low};
        state.place = place * turned * Matrix::Place(at, angle * 180 / 3.14159265f, {1, 1});
        AddShape({.area = Rect::Around({}, {style.dash, style.border}),
                  .radius = style.border * 0.4f,
                  .top = style.borderColor,
                  .bottom = style.borderColor});
    }
    state.place = place;
}

void Painter::DrawMesh(std::span<const Corner> corners, std::span<const uint16_t> triangles) {
    static std::vector<Vertex> mesh; // kept for its memory: a hill has hundreds
    mesh.clear();
    for (const Corner& corner : corners) {
        Vertex vertex{};
        vertex.at = state.place * corner.at;
        vertex.color = ToBytes(Shown(corner.color, state));
        // In the middle of its box.
        vertex.uv = {0.5f, 0.5f};
        // Half sides of 100 and a fade of 1 keep the edge of this box far from its middle, so the
        // mesh isn't faded.
        vertex.a = vertex.b = 100;
        vertex.d = 1;
        vertex.kind = uint8_t(Kind::Box);
        mesh.push_back(vertex);
    }
    const Rect area = AreaOf(mesh);
    if (!InSight(area)) return;
    const bool isLarge = IsLarge(area);
    // Static like the mesh itself, so two meshes can't be drawn at the same time.
    static std::vector<uint16_t> solid, rest;
    solid.clear(), rest.clear();
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const auto triangle = triangles.subspan(i, 3);
        auto isOpaque = [](uint16_t corner) { return mesh[corner].color[3] == 255; };
        // A triangle is solid only if all three corners are opaque, since its colour is blended
        // between them.
        auto& its = isLarge && std::ranges::all_of(triangle, isOpaque) ? solid : rest;
        its.insert(its.end(), triangle.begin(), triangle.end());
    }
    // When the clip cuts the mesh, the triangles get corners of their own; otherwise both lists
    // use the ones added below.
    if (area.Within(state.clip) != area) return Add(Kind::Solid, mesh, solid), Add(Kind::Box, mesh, rest);
    const auto first = uint32_t(vertices.size());
    vertices.insert(vertices.end(), mesh.begin(), mesh.end());
    AddTriangles(Kind::Solid, first, solid, area, Covered(mesh, solid));
    AddTriangles(Kind::Box, first, rest, area, Covered(mesh, rest));
}

// False means that the text isn't ready and nothing was drawn. Out of sight gives true, as there
// is nothing left to wait for.
bool Painter::DrawText(const TextLayout& text, Vec2 at) {
    if (!text.Ready()) return finished = false;
    Rect area = Rect::None();
    float reach = 0;
    for (const TextGlyph& glyph : text.glyphs) {
        for (Vec2 corner : glyph.corners) area = area.With(corner + at);
        // A shadow may be in sight when its letter isn't.
        reach = std::max(reach, std::max(std::abs(glyph.shadowOffset.x), std::abs(glyph.shadowOffset.y)));
    }
    if (!Sees(area.Grown(reach))) return true;
    const float scale = state.place.Scale();
    auto draw = [&](const TextGlyph& glyph, Vec2 move, const Color& color, const Color& outline) {
        Vertex vertex{};
        vertex.color = ToBytes(Shown(color, state));
        vertex.extra = ToBytes(Shown(outline, state));
        vertex.layer = uint8_t(glyph.field->place.layer);
        vertex.a = glyph.unitsPerStep * scale;
        vertex.b = outline.a > 0 ? glyph.outlineWidth * scale : 0;
        vertex.kind = uint8_t(Kind::Glyph);
        std::array<Vec2, 4> corners;
        for (size_t i = 0; i < 4; ++i) corners[i] = state.place * (glyph.corners[i] + move);
        // An outline needs a second colour and with it the mixed kind of run; the vertex itself
        // still says that it is a glyph.
        AddQuad(outline.a > 0 ? Kind::Mixed : Kind::Glyph, vertex, corners, glyph.field->place.uv);
    };
    // What is visible without a field is a picture or a plain bar, and waits for the last pass.
    auto isLetter = [](const TextGlyph& glyph) { return glyph.visible && glyph.field; };

    // All shadows first, or they would darken the letters before them.
    for (const TextGlyph& glyph : text.glyphs)
        if (isLetter(glyph) && glyph.shadow.a > 0)
            draw(glyph, at + glyph.shadowOffset, glyph.shadow,
                 glyph.outlineWidth > 0 ? glyph.shadow : Color{0, 0, 0, 0});
    // All outlines next, or each would cut into the letter before it.
    for (const TextGlyph& glyph : text.glyphs)
        if (isLetter(glyph) && glyph.outlineWidth > 0) draw(glyph, at, glyph.color, glyph.outline);
    // The letters are filled last, over the outlines that reach into them from their neighbours.
    for (const TextGlyph& glyph : text.glyphs) {
        if (isLetter(glyph)) {
            draw(glyph, at, glyph.color, {0, 0, 0, 0});
        } else if (glyph.visible) {
            const auto& [lowerLeft, lowerRight, upperRight, upperLeft] = glyph.corners;
            if (!glyph.picture) {
                // With neither field nor picture, a glyph is a bar in its colour.
                AddShape({.area = Rect{lowerLeft, upperRight}.Moved(at), .top = glyph.color, .bottom = glyph.color});
                continue;
            }
            // Built from the sides of the glyph, so that a slanted or turned one takes its picture
            // along.
            const Matrix square = state.place * Matrix{lowerRight - lowerLeft, upperLeft - lowerLeft, at + lowerLeft};
            if (glyph.shadow.a > 0) AddShadow(*glyph.picture, square, glyph.shadow);
            AddPicture(*glyph.picture, square, {.tint = glyph.color}, {});
        }
    }
    return true;
}

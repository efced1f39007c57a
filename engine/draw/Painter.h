#pragma once

#include "engine/base/Math.h"
#include "engine/draw/Atlas.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

class Graphic;
struct Picture;
struct TextLayout;

// A rounded box: everything that panels, buttons, bars, slots and holes are made of.
struct BoxStyle {
    Color top, bottom; // the fill, a gradient from top to bottom
    float radius = 0;
    float border = 0; // drawn inside the box's area
    Color borderColor;
    float edge = 0; // the lower lip that makes a thing look thick; it hangs below the area
    Color edgeColor;
    float shine = 0; // a light rim along the upper edge
    Color shineColor{1, 1, 1, 0.35f};
    float shadow = 0; // how soft; 0 is none
    Vec2 shadowOffset{0, -8};
    Color shadowColor{0.25f, 0.14f, 0.06f, 0.22f};
    float dash = 0;    // above 0 the border is a dashed line with dashes this long
    float stripes = 0; // above 0 slanting stripes this wide lie over the fill
    Color stripeColor{0, 0, 0, 0.08f};
    float ring = 0; // above 0 only a frame this wide is filled: a glow, or a dim cover with a hole
    float soft = 0; // how far the fill fades to either side of its edge: mist, lamplight, a shadow on the ground

    bool operator==(const BoxStyle&) const = default;
};

// How a picture's colours are changed as it is drawn.
struct PictureStyle {
    Color tint;
    float grey = 0;     // 1 takes all colour out
    float flash = 0;    // 1 is the picture's shape in plain tint
    float dissolve = 0; // 1 is gone
    float shadow = 0;   // how dark the soft shadow below it is
    bool operator==(const PictureStyle&) const = default;
};

// Which share of a picture shows: for gauges and timers.
struct Fill {
    enum class Kind { All, Left, Right, Bottom, Top, Clockwise, CounterClockwise };
    Kind kind = Kind::All;
    float amount = 1;
};

// Collects what a frame draws. The scene walks its tree and sets the state; components say what they look like, in
// their own space. Everything is sorted once: by layer, then order, then the place in the tree.
class Painter {
public:
    // Copied for each object, which takes longer from odd places.
    struct alignas(16) State {
        Matrix place; // from the component's space to the screen's pixels, y up
        float alpha = 1;
        float grey = 0, flash = 0, dissolve = 0; // as in PictureStyle
        Color tint;
        Rect clip = Rect::All();  // in the screen's pixels
        int layer = 0, order = 0; // what is drawn is sorted under them
        bool touchable = true;
        bool below = true;   // off, what hangs below the object isn't drawn
        bool byFoot = false; // what lies right below takes its place in the order by how low it stands

        bool operator==(const State&) const = default;
    };
    State state;

    // Whether some of an area can be seen. Who draws much asks first.
    bool Sees(const Rect& area) const { return InSight(state.place.Around(area)); }

    void DrawPicture(const Picture& picture, const Rect& area, const PictureStyle& style = {}, Fill fill = {});
    void DrawBox(const Rect& area, const BoxStyle& style);
    // False, and nothing drawn, while some of its letters are still to be made.
    bool DrawText(const TextLayout& text, Vec2 at = {});
    // Triangles, three corners each, with a colour at every corner: what no box can be.
    struct Corner {
        Vec2 at;
        Color color;
    };
    void DrawMesh(std::span<const Corner> corners, std::span<const uint16_t> triangles);

    // What is drawn between the two is sorted among itself and takes one place outside.
    void BeginGroup(int layer, int order);
    void EndGroup();
    size_t GroupDepth() const { return groups.size(); }

    // Where a graphic can be touched. It takes its place in the order like what is drawn.
    struct Target {
        Graphic* graphic;
        Rect area;
        Matrix place;
        Rect clip;
    };
    void AddTarget(Graphic& graphic, const Rect& area);
    const std::vector<Target>& Targets() const { return targets; } // the lowest first, once all is sorted

    // Forgets everything. What lies outside the screen won't be collected.
    void Clear(Vec2 screen);

    // Adds all that another painter has collected, from its pixels to those of this one, and from order 0 to the
    // present one. False if a mask would have to cut it.
    bool DrawAgain(const Painter& other, const Matrix& place);
    const Rect& Bounds() const { return bounds; } // of all that was collected, in pixels
    // Whether it can be drawn again: no picture or letter in it was still to come, and all are where they were.
    bool Finished() const { return finished && timesForgotten == Atlas::TimesForgotten(); }
    // Brings runs, indices and targets into their order. Solid runs stand first, the topmost before the others.
    void Sort();

    // `Solid` is plain colour that hides all below it.
    enum class Kind : uint8_t { Picture, Glyph, Box, Mixed, Solid, Target };

    // A number from 0 up in two bytes, with so many steps from one whole number to the next.
    template <int steps>
    struct Short {
        uint16_t value = 0;
        Short() = default;
        Short(float number) : value(uint16_t(std::clamp(number * steps + 0.5f, 0.f, 65535.f))) {}
        operator float() const { return float(value) / steps; }
    };
    using Share = Short<0x8000>; // from 0 to 1, exact at each pixel of an atlas
    using Length = Short<16>;    // in pixels

    // A vertex carries all that the shader needs, so that boxes, pictures and letters share a draw call. It is small,
    // since phones pay for each byte in battery.
    struct Vertex {
        Vec2 at; // the screen's pixels
        struct {
            Share x, y;
        } uv;                // the place in the atlas, or across a box, from its lower left corner
        uint16_t height;     // above what lies below it, once all is sorted
        uint8_t layer, kind; // of the atlas; a box is hollow on layer 1
        using Bytes = std::array<uint8_t, 4>;
        Bytes color; // premultiplied
        Bytes extra; // a second colour: outline or stripes. Picture: grey, flash, dissolve
        // Box: half its width and height, radius, how wide the edge fades. Glyph: what the field spans, outline.
        Length a, b, c, d;
        Length ring, stripes; // of a box
    };

    // Triangles that follow each other in one place of the order. Plain ones of one kind have a short shader of their
    // own.
    struct Run {
        uint32_t first, count; // of `indices`, or of the targets until all is sorted
        int32_t layer, order;
        Kind kind;
        float pixels; // about how many it covers
    };
    const std::vector<Vertex>& Vertices() const { return vertices; }
    const std::vector<uint32_t>& Indices() const { return indices; }
    const std::vector<Run>& Runs() const { return runs; }

private:
    struct Group {
        size_t firstRun;
        int layer, order; // of the group, then of what lies around it
        int outerLayer, outerOrder;
    };
    struct Shape;

    void AddPicture(const Picture& picture, const Matrix& square, const PictureStyle& style, const Fill& fill);
    void AddShadow(const Picture& picture, const Matrix& square, const Color& color);
    void AddShape(const Shape& shape);
    void AddDashes(const Rect& line, float radius, const BoxStyle& style);
    bool InSight(const Rect& pixels) const { return pixels.Overlaps(screen) && pixels.Overlaps(state.clip); }
    // Also cuts what sticks out of the screen, a hair inside: one such corner would make a driver look at all of them.
    Rect Clip() const { return state.clip.Within(screen.Grown(-0.01f)); }
    // A picture or a letter: one look, and four corners from the lower left one against the clock.
    void AddQuad(Kind kind, const Vertex& look, const std::array<Vec2, 4>& corners, const Rect& uv);
    void Add(Kind kind, std::span<const Vertex> polygon); // that turns one way only
    void Add(Kind kind, std::span<const Vertex> corners, std::span<const uint16_t> triangles);
    void Append(Kind kind, std::span<const Vertex> corners, std::span<const uint16_t> triangles, const Rect& area);
    // The first corner's number is that among `vertices`.
    void AddTriangles(Kind kind, uint32_t first, std::span<const uint16_t> triangles, const Rect& area, float covered);

    Rect screen = Rect::All();
    Rect bounds = Rect::None(); // of all that was collected
    bool finished = true;
    int timesForgotten = Atlas::TimesForgotten();
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Run> runs;
    std::vector<Target> targets;
    std::vector<Group> groups;
};

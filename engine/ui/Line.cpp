/*
 * Paints a path of points as a thick line whose color runs with height. A smooth path becomes one
 * mesh with discs at its ends and sharp turns, a straight one a turned box with round ends for
 * each segment. The painter's place is changed for those boxes and put back at the end.
 */
#include "engine/ui/Line.h"

#include "engine/draw/Outline.h"
#include "engine/draw/Painter.h"

REGISTER(Line, points, smooth, width, top, bottom)

// All in one piece: many short ones would paint a road ten times over.
static void PaintBand(Painter& painter, const std::vector<Vec2>& path, float width, auto colorAt) {
    // Four corners stand across the path at each point, and three strips join them to the four
    // before: soft edge, core, soft edge. 0 to 3 are the previous point's, 4 to 7 this one's,
    // which are pushed just after.
    static constexpr uint16_t stretch[] = {0, 1, 5, 0, 5, 4, 1, 2, 6, 1, 6, 5, 2, 3, 7, 2, 7, 6};
    static std::vector<Painter::Corner> corners; // kept for their memory
    static std::vector<uint16_t> triangles;
    corners.clear(), triangles.clear();
    // At a scale of 2 soft is 0.25, so an edge that fades over 2 * soft covers one unit after
    // scaling.
    const float half = width / 2, soft = 0.5f / std::max(painter.state.place.Scale(), 1e-4f);
    for (size_t i = 0, last = path.size() - 1; i <= last; ++i) {
        const Vec2 at = path[i], before = path[i ? i - 1 : 0], after = path[std::min(i + 1, last)],
                   along = after - before;
        const Color color = colorAt(at);
        // Ends are round, and so are sharp turns.
        if (i == 0 || i == last || (at - before).Length() + (after - at).Length() > 1.1f * along.Length())
            painter.DrawBox(Rect::Around(at, {width, width}), {.top = color, .bottom = color, .radius = half});
        if (i)
            for (uint16_t corner : stretch) triangles.push_back(uint16_t(corners.size() - 4 + corner));
        const Vec2 side = Vec2{-along.y, along.x} / std::max(along.Length(), 1e-6f);
        for (float out : {-half - soft, soft - half, half - soft, half + soft})
            corners.push_back({at + side * out, std::abs(out) > half ? color.Faded(0) : color});
    }
    painter.DrawMesh(corners, triangles);
}

void Line::Paint(Painter& painter) {
    // Without a point minmax would have nothing to return.
    if (points.empty()) return;
    const Matrix place = painter.state.place;
    const auto path = smooth ? SmoothLine(points) : points;
    const auto [lowest, highest] = std::ranges::minmax(path, {}, &Vec2::y);
    auto colorAt = [&](Vec2 at) {
        return Mix(bottom, top, (at.y - lowest.y) / std::max(highest.y - lowest.y, 1e-6f)) * Opaque();
    };
    if (smooth) return PaintBand(painter, path, width, colorAt);
    for (size_t i = 1; i < path.size(); ++i) {
        const Vec2 from = path[i - 1], to = path[i], along = to - from;
        // The box's height lies along the segment: straight up gives 0 degrees, to the right -90.
        const float turn = std::atan2(-along.x, along.y) * 180 / 3.14159265f;
        painter.state.place = place * Matrix::Place((from + to) / 2, turn, {1, 1});
        painter.DrawBox(Rect::Around({}, {width, along.Length() + width}),
                        {.top = colorAt(to), .bottom = colorAt(from), .radius = width / 2});
    }
    painter.state.place = place;
}

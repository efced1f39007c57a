#include "engine/ui/Line.h"

#include "engine/draw/Outline.h"
#include "engine/draw/Painter.h"

REGISTER(Line, points, smooth, width, top, bottom)

void Line::Paint(Painter& painter) {
    if (points.empty()) return;
    const Matrix place = painter.state.place;
    const auto path = smooth ? SmoothLine(points) : points;
    const auto [lowest, highest] = std::ranges::minmax(path, {}, &Vec2::y);
    auto colorAt = [&](Vec2 at) {
        return Mix(bottom, top, (at.y - lowest.y) / std::max(highest.y - lowest.y, 1e-6f)) * Opaque();
    };
    for (size_t i = 1; i < path.size(); ++i) {
        const Vec2 from = path[i - 1], to = path[i], along = to - from;
        const float turn = std::atan2(-along.x, along.y) * 180 / 3.14159265f;
        painter.state.place = place * Matrix::Place((from + to) / 2, turn, {1, 1});
        painter.DrawBox(Rect::Around({}, {width, along.Length() + width}),
                        {.top = colorAt(to), .bottom = colorAt(from), .radius = width / 2});
    }
    painter.state.place = place;
}

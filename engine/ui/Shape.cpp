#include "engine/ui/Shape.h"

#include "engine/draw/Outline.h"
#include "engine/draw/Painter.h"

REGISTER(Shape, points, smooth, top, bottom, border, borderColor)

void Shape::Paint(Painter& painter) {
    if (points.size() < 3) return;
    if (shownPoints != points) {
        shownPoints = points;
        outline = smooth ? SmoothOutline(points) : points;
        triangles = Triangles(outline);
        bounds = {outline[0], outline[0]};
        float area = 0;
        for (size_t i = 0; i < outline.size(); ++i) {
            Vec2 at = outline[i], next = outline[(i + 1) % outline.size()];
            bounds = {{std::min(bounds.min.x, at.x), std::min(bounds.min.y, at.y)},
                      {std::max(bounds.max.x, at.x), std::max(bounds.max.y, at.y)}};
            area += at.x * next.y - at.y * next.x;
        }
        outward.clear();
        for (size_t i = 0; i < outline.size(); ++i) {
            Vec2 along = outline[(i + 1) % outline.size()] - outline[(i + outline.size() - 1) % outline.size()];
            outward.push_back(Vec2{along.y, -along.x} / (std::max(along.Length(), 1e-6f) * (area > 0 ? 1.f : -1.f)));
        }
    }

    auto corner = [&](size_t i) {
        float height = (outline[i].y - bounds.min.y) / std::max(bounds.Height(), 1e-6f);
        return Painter::Corner{outline[i], Mix(bottom, top, height)};
    };
    // A pixel's width beyond the edge it fades out, so that it looks smooth.
    const float pixel = 1 / std::max(painter.state.place.right.Length(), 1e-4f);
    auto around = [&](float from, float to, auto colorAt, float fade) {
        for (size_t i = 0; i < outline.size(); ++i) {
            size_t next = (i + 1) % outline.size();
            Color here = colorAt(i), there = colorAt(next);
            painter.DrawPolygon(std::array<Painter::Corner, 4>{{{outline[i] + outward[i] * from, here},
                                                                {outline[next] + outward[next] * from, there},
                                                                {outline[next] + outward[next] * to, there.Faded(fade)},
                                                                {outline[i] + outward[i] * to, here.Faded(fade)}}});
        }
    };
    auto rim = [&](size_t) { return borderColor; };
    if (border > 0) {
        around(0, border, rim, 1);
        around(border, border + pixel, rim, 0);
    }
    for (size_t i = 0; i < triangles.size(); i += 3)
        painter.DrawPolygon(std::array{corner(triangles[i]), corner(triangles[i + 1]), corner(triangles[i + 2])});
    around(
        0, pixel, [&](size_t i) { return corner(i).color; }, 0);
}

/*
 * Keeps the triangles of the outline and draws them with fresh corners: the border first, then the
 * gradient fill over its inner edge. Paint rebuilds triangles, bounds and outward directions only
 * when the points differ from those last shown. The corners are made anew each time, as they
 * depend on the colours, the border and the painter's scale.
 */
#include "engine/ui/Shape.h"

#include "engine/draw/Outline.h"
#include "engine/draw/Painter.h"

REGISTER(Shape, points, smooth, top, bottom, sideways, border, borderColor)

void Shape::Paint(Painter& painter) {
    if (points.size() < 3) return;
    if (shownPoints != points) {
        shownPoints = points;
        outline = smooth ? SmoothOutline(points) : points;
        // The outline is drawn several times, each time further out, with strips of triangles between.
        const auto count = uint16_t(outline.size());
        // Two triangles for each edge between one ring and the next, whose corners lie count
        // further on. With 4 points and first 0, the last edge joins 3, 0, 4 and 7, so the rings
        // must be added from the inside out.
        auto addStrip = [&](std::vector<uint16_t>& to, uint16_t first) {
            for (uint16_t i = 0; i < count; ++i) {
                const auto in = uint16_t(first + i), next = uint16_t(first + (i + 1) % count);
                to.insert(to.end(),
                          {in, next, uint16_t(next + count), in, uint16_t(next + count), uint16_t(in + count)});
            }
        };
        fill = Triangles(outline);
        addStrip(fill, 0);
        rim.clear();
        addStrip(rim, 0);
        addStrip(rim, count);
        bounds = Rect::None();
        // Twice the signed area, positive if the points go counterclockwise with y up. Its sign
        // turns the directions below outward for either way round.
        float area = 0;
        for (size_t i = 0; i < outline.size(); ++i) {
            Vec2 at = outline[i], next = outline[(i + 1) % outline.size()];
            bounds = bounds.With(at);
            area += at.x * next.y - at.y * next.x;
        }
        outward.clear();
        for (size_t i = 0; i < outline.size(); ++i) {
            Vec2 along = outline[(i + 1) % outline.size()] - outline[(i + outline.size() - 1) % outline.size()];
            outward.push_back(Vec2{along.y, -along.x} / (std::max(along.Length(), 1e-6f) * (area > 0 ? 1.f : -1.f)));
        }
    }

    static std::vector<Painter::Corner> corners; // kept for its memory
    corners.clear();
    auto addOutline = [&](float out, auto colorAt) {
        for (size_t i = 0; i < outline.size(); ++i)
            corners.push_back({outline[i] + outward[i] * out, colorAt(outline[i])});
    };
    // A pixel's width beyond the edge it fades out, so that it looks smooth.
    const float pixel = 1 / std::max(painter.state.place.Scale(), 1e-4f);
    if (!painter.Sees(bounds.Grown(border + pixel))) return;
    if (border > 0) {
        addOutline(0, [&](Vec2) { return borderColor; });
        addOutline(border, [&](Vec2) { return borderColor; });
        addOutline(border + pixel, [&](Vec2) { return borderColor.Faded(0); });
        painter.DrawMesh(corners, rim);
        corners.clear();
    }
    // A flat shape would divide by zero.
    const Vec2 size{std::max(bounds.Width(), 1e-6f), std::max(bounds.Height(), 1e-6f)};
    auto gradient = [&](Vec2 at) {
        const Vec2 share = (at - bounds.min) / size;
        return Mix(bottom, top, sideways ? 1 - share.x : share.y) * Opaque();
    };
    addOutline(0, gradient);
    // The colour is taken at the outline, not at the moved corner, so the share stays between 0
    // and 1.
    addOutline(pixel, [&](Vec2 at) { return gradient(at).Faded(0); });
    painter.DrawMesh(corners, fill);
}

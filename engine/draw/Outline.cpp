/*
 * Makes smooth lines of a few points and triangles of outlines. Each piece of curve leaves out its
 * end, as the next piece begins there, so SmoothLine adds its last point itself. It needs at least
 * one point.
 */
#include "engine/draw/Outline.h"

// In as few steps as leave it within a tenth of a unit of the true curve.
static void AddCurve(std::vector<Vec2>& line, Vec2 before, Vec2 from, Vec2 to, Vec2 after, int mostSteps) {
    // The second derivatives of a Catmull-Rom curve at its two ends; in between they change
    // evenly, so the larger one is the greatest. A chord over 1 / n of the curve strays by at most
    // bend / (8 * n * n): a bend of 20 takes 5 steps and strays by 0.1.
    const float bend =
        std::max((before * 2 - from * 5 + to * 4 - after).Length(), (after * 2 - to * 5 + from * 4 - before).Length());
    const int steps = std::clamp(int(std::ceil(std::sqrt(bend / 0.8f))), 1, mostSteps);
    for (int step = 0; step < steps; ++step)
        line.push_back(OnCurve(before, from, to, after, float(step) / float(steps)));
}

std::vector<Vec2> SmoothOutline(const std::vector<Vec2>& points) {
    std::vector<Vec2> outline;
    const size_t count = points.size();
    for (size_t i = 0; i < count; ++i)
        AddCurve(outline, points[(i + count - 1) % count], points[i], points[(i + 1) % count], points[(i + 2) % count],
                 10);
    return outline;
}

std::vector<Vec2> SmoothLine(const std::vector<Vec2>& points) {
    std::vector<Vec2> line;
    const size_t last = points.size() - 1;
    for (size_t i = 0; i < last; ++i)
        AddCurve(line, points[i ? i - 1 : 0], points[i], points[i + 1], points[std::min(i + 2, last)], 6);
    line.push_back(points[last]);
    return line;
}

static float Turn(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

std::vector<uint16_t> Triangles(const std::vector<Vec2>& outline) {
    float area = 0;
    for (size_t i = 0; i < outline.size(); ++i) area += Turn({}, outline[i], outline[(i + 1) % outline.size()]);
    std::vector<uint16_t> left(outline.size()), triangles;
    // Brings the corners into the order in which a positive Turn means one that points outwards,
    // whichever way the line was given.
    for (size_t i = 0; i < left.size(); ++i) left[i] = uint16_t(area > 0 ? i : left.size() - 1 - i);

    // Cuts off one corner after the other in which no other point lies.
    auto isEar = [&](size_t i) {
        const size_t count = left.size();
        Vec2 a = outline[left[(i + count - 1) % count]], b = outline[left[i]], c = outline[left[(i + 1) % count]];
        if (Turn(a, b, c) <= 0) return false;
        // Points in the same place as a corner don't count as inside, so a repeated point doesn't
        // block the cut.
        return std::ranges::none_of(left, [&](uint16_t index) {
            Vec2 p = outline[index];
            return p != a && p != b && p != c && Turn(a, b, p) >= 0 && Turn(b, c, p) >= 0 && Turn(c, a, p) >= 0;
        });
    };
    while (left.size() > 2) {
        const size_t count = left.size();
        size_t ear = 0;
        while (ear < count && !isEar(ear)) ++ear;
        ear %= count; // a line that crosses itself has none; cut anywhere then
        triangles.insert(triangles.end(), {left[(ear + count - 1) % count], left[ear], left[(ear + 1) % count]});
        left.erase(left.begin() + ptrdiff_t(ear));
    }
    return triangles;
}

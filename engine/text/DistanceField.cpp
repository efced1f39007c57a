/*
 * Turns a letter's coverage into a field of distances from its edge. The constructor seeds two
 * grids with squared distances, one to the letter and one to the space around it, Spread carries
 * them across columns and rows, and their difference becomes a byte per pixel.
 */
#include "engine/text/DistanceField.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float far = 1e10f;

// Squared distances along one row or column: the lower envelope of parabolas that stand on its values
// (Felzenszwalb and Huttenlocher, "Distance Transforms of Sampled Functions").
void Spread(float* values, int count, int stride) {
    static thread_local std::vector<float> old, start;
    static thread_local std::vector<int> roots;
    old.resize(count), start.resize(count + 1), roots.resize(count);
    for (int i = 0; i < count; i++) old[i] = values[i * stride];

    int last = 0;
    roots[0] = 0, start[0] = -far, start[1] = far;
    for (int i = 1; i < count; i++) {
        auto meeting = [&] {
            int root = roots[last];
            return (old[i] - old[root] + float(i * i - root * root)) / float(2 * (i - root));
        };
        // A parabola that the new one undercuts from its very start is dropped. No meeting lies as
        // low as start[0], so the first entry stops the loop.
        float from = meeting();
        while (from <= start[last]) last--, from = meeting();
        roots[++last] = i, start[last] = from, start[last + 1] = far;
    }
    for (int i = 0, k = 0; i < count; i++) {
        while (start[k + 1] < float(i)) k++;
        float step = float(i - roots[k]);
        values[i * stride] = step * step + old[roots[k]];
    }
}

void Spread(std::vector<float>& values, int width, int height) {
    // Columns first; the rows then add their squared steps to those results, which makes dx² +
    // dy².
    for (int x = 0; x < width; x++) Spread(&values[x], height, width);
    for (int y = 0; y < height; y++) Spread(&values[y * width], width, 1);
}
} // namespace

DistanceField::DistanceField(std::span<const uint8_t> coverage, int inWidth, int inHeight, int pitch)
    : width(inWidth + 2 * reach), height(inHeight + 2 * reach), pixels(width * height) {
    // Half covered pixels lie on the edge, others up to half a pixel beside it.
    std::vector<float> outside(pixels.size(), far), inside(pixels.size(), 0);
    for (int y = 0; y < inHeight; y++)
        for (int x = 0; x < inWidth; x++) {
            int covered = coverage[y * pitch + x], at = (y + reach) * width + x + reach;
            if (covered == 0) continue;
            // Coverage 64 gives about 0.25, so outside gets 0.06 and inside 0; coverage 191 gives
            // the reverse.
            float beside = 0.5f - float(covered) / 255;
            outside[at] = beside > 0 ? beside * beside : 0;
            inside[at] = covered == 255 ? far : beside < 0 ? beside * beside : 0;
        }
    Spread(outside, width, height);
    Spread(inside, width, height);
    for (size_t i = 0; i < pixels.size(); i++) {
        // Three pixels outside the edge give 0.5 - 3 / 24 = 0.375, stored as 96. From 12 pixels
        // on, the value stays at 0 or 255.
        float share = 0.5f + (std::sqrt(inside[i]) - std::sqrt(outside[i])) / (2 * reach);
        pixels[i] = uint8_t(std::lround(std::clamp(share, 0.f, 1.f) * 255));
    }
}

#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

// Places, sizes and colours. The y axis points up everywhere, in the world as in the UI.
struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(Vec2 o) const { return {x / o.x, y / o.y}; }
    constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr bool operator==(const Vec2&) const = default;
    float Length() const { return std::hypot(x, y); }
};

// An upright rectangle from its lower left corner to its upper right one.
struct Rect {
    Vec2 min, max;

    static constexpr Rect Around(Vec2 centre, Vec2 size) { return {centre - size * 0.5f, centre + size * 0.5f}; }
    constexpr Vec2 Size() const { return max - min; }
    constexpr float Width() const { return max.x - min.x; }
    constexpr float Height() const { return max.y - min.y; }
    constexpr Vec2 Centre() const { return (min + max) * 0.5f; }
    constexpr Vec2 At(Vec2 share) const { return min + Size() * share; }
    constexpr bool Contains(Vec2 p) const { return p.x >= min.x && p.y >= min.y && p.x < max.x && p.y < max.y; }
    constexpr bool Overlaps(const Rect& o) const {
        return min.x < o.max.x && o.min.x < max.x && min.y < o.max.y && o.min.y < max.y;
    }
    // The smallest one around this and a point. `None` is what it grows from.
    constexpr Rect With(Vec2 p) const {
        return {{std::min(min.x, p.x), std::min(min.y, p.y)}, {std::max(max.x, p.x), std::max(max.y, p.y)}};
    }
    static constexpr Rect None() { return {{1e9f, 1e9f}, {-1e9f, -1e9f}}; }
    static constexpr Rect All() { return {{-1e9f, -1e9f}, {1e9f, 1e9f}}; }
    constexpr Rect Grown(float by) const { return {min - Vec2{by, by}, max + Vec2{by, by}}; }
    constexpr Rect Moved(Vec2 by) const { return {min + by, max + by}; }
    constexpr Rect Within(const Rect& o) const {
        return {{std::max(min.x, o.min.x), std::max(min.y, o.min.y)},
                {std::min(max.x, o.max.x), std::min(max.y, o.max.y)}};
    }
    constexpr bool Empty() const { return max.x <= min.x || max.y <= min.y; }
    constexpr bool operator==(const Rect&) const = default;
};

// Red, green, blue and opacity from 0 to 1, not premultiplied.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    // 0xRRGGBB
    static constexpr Color Hex(uint32_t rgb, float a = 1) {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, a};
    }
    constexpr Color Faded(float by) const { return {r, g, b, a * by}; }
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr bool operator==(const Color&) const = default;
};

template <class T>
constexpr T Mix(T from, T to, float share) {
    return from + (to - from) * share;
}
constexpr Color Mix(const Color& from, const Color& to, float share) {
    return {Mix(from.r, to.r, share), Mix(from.g, to.g, share), Mix(from.b, to.b, share), Mix(from.a, to.a, share)};
}

// On a soft path from one point to the next, through each in the direction of its neighbours (Catmull-Rom).
constexpr Vec2 OnCurve(Vec2 before, Vec2 from, Vec2 to, Vec2 after, float share) {
    const float t = share;
    return from + (to - before) * (t / 2) + (before * 2 - from * 5 + to * 4 - after) * (t * t / 2) +
           (from * 3 - before - to * 3 + after) * (t * t * t / 2);
}

// Turns, scales and moves: what takes a point of an object into the space around it.
struct Matrix {
    Vec2 right{1, 0}, up{0, 1}, move;

    static Matrix Place(Vec2 move, float degrees, Vec2 scale) {
        if (degrees == 0) return {{scale.x, 0}, {0, scale.y}, move};
        float angle = degrees * 3.14159265f / 180, c = std::cos(angle), s = std::sin(angle);
        return {{c * scale.x, s * scale.x}, {-s * scale.y, c * scale.y}, move};
    }
    // How long a unit becomes.
    float Scale() const { return std::sqrt(std::abs(right.x * up.y - right.y * up.x)); }
    constexpr Vec2 Direction(Vec2 d) const { return right * d.x + up * d.y; }
    constexpr Vec2 operator*(Vec2 p) const { return Direction(p) + move; }
    constexpr Matrix operator*(const Matrix& inner) const {
        return {Direction(inner.right), Direction(inner.up), *this * inner.move};
    }
    // A flattened object has no way back: everything maps to its origin.
    constexpr Matrix Inverse() const {
        float d = right.x * up.y - right.y * up.x;
        if (d == 0) return {{0, 0}, {0, 0}, {0, 0}};
        Matrix m{{up.y / d, -right.y / d}, {-up.x / d, right.x / d}, {}};
        m.move = -m.Direction(move);
        return m;
    }
    // The upright rectangle around where an area comes to lie.
    constexpr Rect Around(const Rect& area) const {
        const Vec2 centre = *this * area.Centre(), half = area.Size() * 0.5f;
        auto size = [](float value) { return value < 0 ? -value : value; };
        const Vec2 reach{size(right.x) * half.x + size(up.x) * half.y, size(right.y) * half.x + size(up.y) * half.y};
        return {centre - reach, centre + reach};
    }
    constexpr bool operator==(const Matrix&) const = default;
};

#pragma once
// Points, colours and the two-dimensional transform.
// x runs right, y runs up; z is carried along and never drawn.
#include <algorithm>
#include <cmath>
#include <cstdint>

struct Vec2 {
    float x = 0, y = 0;

    friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }
    friend constexpr Vec2 operator/(Vec2 a, float s) { return {a.x / s, a.y / s}; }
    constexpr Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    constexpr Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    constexpr bool operator==(const Vec2&) const = default;

    constexpr float LengthSquared() const { return x * x + y * y; }
    float Length() const { return std::sqrt(LengthSquared()); }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float ax, float ay, float az = 0) : x(ax), y(ay), z(az) {}
    constexpr Vec3(Vec2 p, float az = 0) : x(p.x), y(p.y), z(az) {}
    constexpr Vec2 XY() const { return {x, y}; }

    friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
    constexpr Vec3& operator+=(Vec3 b) { return *this = *this + b; }
    constexpr bool operator==(const Vec3&) const = default;  // bit for bit; see Near

    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(LengthSquared()); }
};

// Two places count as the same when their squared distance is below 1e-10.
constexpr bool Near(Vec3 a, Vec3 b) { return (a - b).LengthSquared() < 1e-10f; }
constexpr bool Near(Vec2 a, Vec2 b) { return (a - b).LengthSquared() < 1e-10f; }

// At most `step` along the straight line to the goal; lands exactly on it.
inline Vec3 MoveTowards(Vec3 from, Vec3 goal, float step) {
    const Vec3 way = goal - from;
    const float length = way.Length();
    return length <= step || length == 0 ? goal : from + way * (step / length);
}

// The direction of a vector; zero for one that has none.
inline Vec3 Direction(Vec3 v) {
    const float length = v.Length();
    return length > 1e-5f ? v * (1 / length) : Vec3{};
}

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color Bytes(int r, int g, int b, int a = 255) {
        return {float(r) / 255, float(g) / 255, float(b) / 255, float(a) / 255};
    }
    friend constexpr Color operator*(Color p, Color q) {
        return {p.r * q.r, p.g * q.g, p.b * q.b, p.a * q.a};
    }
    constexpr bool operator==(const Color&) const = default;
};

struct Rect {
    float left = 0, bottom = 0, right = 0, top = 0;

    constexpr float Width() const { return right - left; }
    constexpr float Height() const { return top - bottom; }
    constexpr Vec2 Center() const { return {(left + right) / 2, (bottom + top) / 2}; }
    constexpr bool Contains(Vec2 p) const {
        return p.x >= left && p.x <= right && p.y >= bottom && p.y <= top;
    }
    constexpr bool Overlaps(const Rect& o) const {
        return left < o.right && o.left < right && bottom < o.top && o.bottom < top;
    }
    constexpr bool operator==(const Rect&) const = default;

    // The least rectangle around both. It starts from None, which lies nowhere.
    constexpr Rect With(const Rect& o) const {
        return {std::min(left, o.left), std::min(bottom, o.bottom), std::max(right, o.right),
                std::max(top, o.top)};
    }
    static constexpr Rect None() { return {1e30f, 1e30f, -1e30f, -1e30f}; }
    constexpr bool IsNone() const { return left > right; }
};

// Maps a point of one space to another: x' = a·x + c·y + tx, y' = b·x + d·y + ty.
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    constexpr Vec2 Point(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    constexpr Vec2 Vector(Vec2 v) const { return {a * v.x + c * v.y, b * v.x + d * v.y}; }  // no translation

    // This one first, then `outer`.
    constexpr Transform Then(const Transform& outer) const {
        return {outer.a * a + outer.c * b,
                outer.b * a + outer.d * b,
                outer.a * c + outer.c * d,
                outer.b * c + outer.d * d,
                outer.a * tx + outer.c * ty + outer.tx,
                outer.b * tx + outer.d * ty + outer.ty};
    }
    // A flattened space has no way back: it gives the zero transform, never infinity.
    constexpr Transform Inverse() const {
        const float det = a * d - b * c;
        if (det == 0) return {0, 0, 0, 0, 0, 0};
        const float s = 1 / det;
        return {d * s, -b * s, -c * s, a * s, (c * ty - d * tx) * s, (b * tx - a * ty) * s};
    }
    constexpr bool operator==(const Transform&) const = default;
};

// The upright rectangle around a transformed one.
inline Rect Around(const Transform& transform, const Rect& rect) {
    const Vec2 center = transform.Point(rect.Center());
    const float x = (std::abs(transform.a) * rect.Width() + std::abs(transform.c) * rect.Height()) / 2;
    const float y = (std::abs(transform.b) * rect.Width() + std::abs(transform.d) * rect.Height()) / 2;
    return {center.x - x, center.y - y, center.x + x, center.y + y};
}

// Rounds halves to the even neighbour, as the rules of the game do.
inline int RoundEven(double value) { return static_cast<int>(std::nearbyint(value)); }

inline float Clamp01(float value) { return value > 0 ? std::min(value, 1.0f) : 0.0f; }  // NaN gives 0

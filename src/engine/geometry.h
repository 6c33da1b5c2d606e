#pragma once

#include <cmath>
#include <cstdint>

namespace engine {

// Points of the design, 960 by 640, from the lower left, y upwards.
struct Point {
    float x = 0, y = 0;

    friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
    friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
    friend Point operator*(Point a, float factor) { return {a.x * factor, a.y * factor}; }
    friend bool operator==(Point a, Point b) = default;
};

inline float distance(Point a, Point b) {
    return std::hypot(a.x - b.x, a.y - b.y);
}

struct Size {
    float width = 0, height = 0;
    friend bool operator==(Size a, Size b) = default;
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    bool contains(Point p) const { return p.x >= x && p.y >= y && p.x <= x + width && p.y <= y + height; }
    friend bool operator==(const Rect& a, const Rect& b) = default;
};

inline bool overlap(const Rect& one, const Rect& other) {
    return one.x < other.x + other.width && other.x < one.x + one.width && one.y < other.y + other.height &&
           other.y < one.y + one.height;
}

struct Color {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;
    friend bool operator==(Color a, Color b) = default;
};

// What a colour looks like in coloured light: white leaves it as it is.
constexpr Color inLight(Color light, Color colour) {
    const auto both = [](int one, int other) { return static_cast<std::uint8_t>(one * other / 255); };
    return {both(light.r, colour.r), both(light.g, colour.g), both(light.b, colour.b),
            both(light.a, colour.a)};
}

// From one colour to the other: 0 is the first, 1 the second.
inline Color mixed(Color one, Color other, float share) {
    const auto mix = [share](int a, int b) {
        return static_cast<std::uint8_t>(
            std::lround(static_cast<float>(a) + static_cast<float>(b - a) * share));
    };
    return {mix(one.r, other.r), mix(one.g, other.g), mix(one.b, other.b), mix(one.a, other.a)};
}

// Moves, turns and scales: a point (x, y) comes to (a x + c y + tx, b x + d y + ty).
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Point operator()(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }

    // First `inner`, then this one.
    Transform operator*(const Transform& inner) const {
        return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
                a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }

    // Everything comes from a point when something was scaled to nothing.
    Transform inverse() const {
        const float determinant = a * d - b * c;
        if (determinant == 0) return {0, 0, 0, 0, 0, 0};
        const float f = 1 / determinant;
        return {d * f, -b * f, -c * f, a * f, (c * ty - d * tx) * f, (b * tx - a * ty) * f};
    }
};

}  // namespace engine

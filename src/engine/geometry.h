// Lengths are design pixels. Layouts are made for a screen of 1334 by 750, with the origin at its lower left, y upwards. A window of
// another shape shows more on two sides of this area: visibleArea() in stage.h.
#pragma once
#include <cmath>
#include <cstdint>

struct Vec2 {
  float x = 0, y = 0;
  bool operator==(const Vec2&) const = default;
};
constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vec2 operator*(Vec2 a, float factor) { return {a.x * factor, a.y * factor}; }
inline float length(Vec2 a) { return std::hypot(a.x, a.y); }

struct Size {
  float width = 0, height = 0;
  bool operator==(const Size&) const = default;
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  bool operator==(const Rect&) const = default;
  float right() const { return x + width; }
  float top() const { return y + height; }
  bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < right() && p.y < top(); }
};

inline constexpr Size designSize{1334, 750};

struct Colour {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;
  bool operator==(const Colour&) const = default;
};

// An affine transformation: (x, y) becomes (a x + c y + dx, b x + d y + dy).
struct Transform {
  float a = 1, b = 0, c = 0, d = 1, dx = 0, dy = 0;
  constexpr Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + dx, b * p.x + d * p.y + dy}; }
  // Applies `inner` first, then this one.
  constexpr Transform operator*(const Transform& inner) const {
    return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
            b * inner.c + d * inner.d, a * inner.dx + c * inner.dy + dx, b * inner.dx + d * inner.dy + dy};
  }
  Transform inverse() const {
    const float determinant = a * d - b * c;
    if (determinant == 0) return {0, 0, 0, 0, -1e9f, -1e9f};  // scaled to 0: no point is inside
    const float f = 1 / determinant;
    return {d * f, -b * f, -c * f, a * f, (c * dy - d * dx) * f, (b * dx - a * dy) * f};
  }
};

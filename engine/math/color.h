#pragma once

#include <cstdint>
#include <string>

namespace game {

/// Red, green, blue and opacity, each from 0 to 1.
struct Color {
  float r = 0, g = 0, b = 0, a = 0;
  bool operator==(const Color&) const = default;
};

/// A colour with one byte for each channel, as in the vertices of a mesh.
struct Color32 {
  uint8_t r = 0, g = 0, b = 0, a = 0;
  bool operator==(const Color32&) const = default;

  /// From 0xRRGGBBAA.
  static Color32 Unpack(uint32_t bits);
  /// As 0xRRGGBBAA.
  uint32_t Pack() const;
};

inline constexpr Color WHITE{1, 1, 1, 1};

/// Clamps each channel and rounds it down, so 0.5 becomes 127. NaN becomes 0.
Color32 ToColor32(Color color);
Color ToColor(Color32 bytes);

/// Tints one colour with the other.
constexpr Color operator*(Color x, Color y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
/// `t` is clamped to 0..1.
Color Lerp(Color from, Color to, float t);
/// The grey that looks as bright, with the same opacity.
Color Luminance(Color color);

/// "#FF7F00", as in the colour tags of rich text.
std::string ToRGBHex(Color color);

/// One of 24 colours that are easy to tell apart, always the same for a seed. Throws std::out_of_range for a negative
/// seed.
Color GetRandomColor(int seed);

}  // namespace game

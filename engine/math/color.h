#pragma once

namespace game {

/// Red, green, blue and opacity, each from 0 to 1.
struct Color {
  float r = 0, g = 0, b = 0, a = 0;
  bool operator==(const Color&) const = default;
};

inline constexpr Color WHITE{1, 1, 1, 1};

}  // namespace game

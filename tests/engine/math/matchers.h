#pragma once

#include <gmock/gmock.h>

#include <ostream>

#include "engine/math/vectors.h"

namespace glm {

template <length_t Length, class Number>
void PrintTo(const vec<Length, Number>& vector, std::ostream* out) {
  for (length_t i = 0; i < Length; ++i) *out << (i == 0 ? "(" : ", ") << vector[i];
  *out << ")";
}

}  // namespace glm

namespace game {

/// Matches a vector that differs by rounding at most.
MATCHER_P(IsNear, expected, "") { return glm::distance(arg, expected) < 1e-3f; }

}  // namespace game

#pragma once

#include <array>
#include <utility>

#include "simulation/math/fixed.h"

namespace game {

/// The one source of chance: the same seed gives the same numbers on every device. How often and in which order numbers
/// are drawn is part of a match.
class RNG {
 public:
  explicit RNG(int32_t seed);

  /// From zero to 2^31 - 2.
  int32_t InternalSample();
  /// Draws a number from zero to just below one.
  Fixed Value() { return Fixed::FromRaw(2 * int64_t{InternalSample()}); }

 private:
  int32_t inext_ = 0;
  int32_t inextp_ = 21;
  std::array<int32_t, 56> seedArray_{};  // the first is never used
};

namespace RNGUtils {

/// From min to just below max. Draws also where both are the same.
inline Fixed RandomBetween(RNG& rng, Fixed min, Fixed max) { return min + (max - min) * rng.Value(); }
inline int32_t RandomBetween(RNG& rng, int32_t min, int32_t max) {
  return Fixed::FloorToInt(RandomBetween(rng, Fixed(min), Fixed(max)));
}

/// An empty list gives an empty value, and nothing is drawn.
template <class List>
typename List::value_type PickRandom(RNG& rng, const List& list) {
  if (list.empty()) return {};
  return list[static_cast<size_t>(RandomBetween(rng, 0, static_cast<int32_t>(list.size())))];
}

template <class List>
void Shuffle(RNG& rng, List& list) {
  for (size_t count = list.size(); count > 1; --count) {
    const auto i = static_cast<size_t>(RandomBetween(rng, 0, static_cast<int32_t>(count)));
    std::swap(list[i], list[count - 1]);
  }
}

}  // namespace RNGUtils

}  // namespace game

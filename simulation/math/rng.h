#pragma once

#include <array>
#include <utility>

#include "simulation/math/fixed.h"

namespace game {

/// The simulation's random number generator: the same seed gives the same numbers on every device. Changing the number
/// or order of draws changes the outcome of matches.
class RNG {
 public:
  explicit RNG(int32_t seed);

  /// From zero to 2^31 - 2.
  int32_t InternalSample();
  /// Draws a number in [0, 1).
  Fixed Value() { return Fixed::FromRaw(2 * int64_t{InternalSample()}); }

 private:
  int32_t inext_ = 0;
  int32_t inextp_ = 21;
  std::array<int32_t, 56> seedArray_{};  // element 0 is unused
};

namespace RNGUtils {

/// A number in [min, max). Consumes a random number even if min equals max.
inline Fixed RandomBetween(RNG& rng, Fixed min, Fixed max) { return min + (max - min) * rng.Value(); }
inline int32_t RandomBetween(RNG& rng, int32_t min, int32_t max) {
  return Fixed::FloorToInt(RandomBetween(rng, Fixed(min), Fixed(max)));
}

/// For an empty list, returns a default value and consumes no random number.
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

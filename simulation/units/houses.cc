/*
 * Treats the four houses as two opposing pairs, Rage with Will and Spirit with Entropy, and draws
 * a friendly house from the pair that the given house isn't in.
 */
#include "simulation/units/houses.h"

#include <fmt/format.h>

namespace game {

core::House GetOpposingHouse(core::House house) {
  switch (house) {
    case core::NoHouse:
      return core::NoHouse;
    case core::Rage:
      return core::Will;
    case core::Will:
      return core::Rage;
    case core::Spirit:
      return core::Entropy;
    case core::Entropy:
      return core::Spirit;
    default:
      // Unlike GetRandomFriendlyHouse, which answers NoHouse for an unknown value, this throws.
      throw std::invalid_argument(fmt::format("House {} has no definition for opposing house.", int{house}));
  }
}

core::House GetRandomFriendlyHouse(core::House house, RNG& random) {
  switch (house) {
    case core::Rage:
    case core::Will:
      // A value of exactly one half gives Spirit.
      return random.Value() > Fixed::Half ? core::Entropy : core::Spirit;
    case core::Spirit:
    case core::Entropy:
      return random.Value() > Fixed::Half ? core::Will : core::Rage;
    default:
      return core::NoHouse;
  }
}

}  // namespace game

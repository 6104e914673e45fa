#pragma once

#include <cstdint>

#include "base/hash.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

/// A hash that also takes the numbers and vectors of the simulation.
class FixedHash : public Hash {
 public:
  using Hash::Add;
  void Add(Fixed v) { Fold(static_cast<uint64_t>(v.RawValue)); }
  void Add(const Fixed2& v) {
    Add(v.X);
    Add(v.Y);
  }
  void Add(const Fixed3& v) {
    Add(v.X);
    Add(v.Y);
    Add(v.Z);
  }
};

}  // namespace game

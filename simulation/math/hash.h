#pragma once

#include <cstdint>
#include <string_view>

#include "simulation/math/fixed_vectors.h"

namespace game {

/// Folds results into one number that changes with every bit of them.
class Hash {
 public:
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
  void Add(std::string_view text) {
    for (const char c : text) Fold(static_cast<uint8_t>(c));
  }
  void Fold(uint64_t bits) { hash_ = (hash_ ^ bits) * 0x100000001B3; }
  uint64_t Value() const { return hash_; }

 private:
  uint64_t hash_ = 0xCBF29CE484222325;
};

}  // namespace game

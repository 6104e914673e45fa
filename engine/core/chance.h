#pragma once

#include <cstddef>
#include <cstdint>
#include <random>

namespace game {

/// Random numbers for what is seen and heard. Nothing that changes a match may use them.
class Chance {
 public:
  explicit Chance(uint32_t seed) : generator_(seed) {}

  /// At least 0 and below 1.
  float Value() { return static_cast<float>(generator_() >> 8) * 0x1p-24f; }
  float Between(float min, float max) { return min + (max - min) * Value(); }
  /// At least 0 and below the count. 0 if the count is 0.
  size_t Index(size_t count) { return static_cast<size_t>(uint64_t{generator_()} * count >> 32); }

 private:
  std::mt19937 generator_;
};

/// The random numbers of the current `App`.
Chance& Random();

}  // namespace game

#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "server/environment.h"

namespace game::server {

class Random {
 public:
  explicit Random(RandomSource source) : source_(std::move(source)) {}

  /// From `min` to `max`, both included. Returns `min` if `max` is lower.
  int32_t Between(int32_t min, int32_t max);
  /// In [0, 1).
  double Fraction();
  std::string Text(size_t length, std::string_view alphabet);
  /// Letters and digits that nobody can guess.
  std::string Token();

 private:
  RandomSource source_;
};

/// The operating system's cryptographic random numbers, as a `RandomSource`.
uint64_t SecureRandomBits();

}  // namespace game::server

/*
 * Runs a subtractive generator whose state is 55 numbers, mixed from the seed by the constructor
 * and replaced one per draw.
 */
#include "simulation/math/rng.h"

namespace game {
namespace {

constexpr int32_t MBIG = INT32_MAX;
constexpr int32_t MSEED = 161803398;

/// Subtraction modulo MBIG.
int32_t Subtract(int32_t a, int32_t b) {
  // Unsigned, because a large seed makes element 55 negative, and the first mixing round could
  // then overflow int32_t.
  const uint32_t difference = static_cast<uint32_t>(a) - static_cast<uint32_t>(b);
  return static_cast<int32_t>(static_cast<int32_t>(difference) < 0 ? difference + MBIG : difference);
}

}  // namespace

RNG::RNG(int32_t seed) {
  int32_t mj = MSEED - (seed == INT32_MIN ? INT32_MAX : seed < 0 ? -seed : seed);
  int32_t mk = 1;
  seedArray_[55] = mj;
  for (size_t i = 1; i < 55; ++i) {
    // 21 and 55 share no factor, so this visits elements 1 to 54 once each.
    int32_t& entry = seedArray_[21 * i % 55];
    entry = mk;
    mk = Subtract(mj, mk);
    mj = entry;
  }
  for (int round = 0; round < 4; ++round) {
    for (size_t i = 1; i < 56; ++i) seedArray_[i] = Subtract(seedArray_[i], seedArray_[1 + (i + 30) % 55]);
  }
}

int32_t RNG::InternalSample() {
  inext_ = inext_ == 55 ? 1 : inext_ + 1;
  inextp_ = inextp_ == 55 ? 1 : inextp_ + 1;
  int32_t& entry = seedArray_[static_cast<size_t>(inext_)];
  entry = Subtract(entry, seedArray_[static_cast<size_t>(inextp_)]);
  // The lowered value stays in the state, so it affects later draws too.
  if (entry == MBIG) --entry;
  return entry;
}

}  // namespace game

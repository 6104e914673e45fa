#pragma once

#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <vector>

namespace game {

/// The seeds that a random test plays: those of an environment variable, such as RANKED_SEEDS=100-199, or else the
/// first few.
inline std::vector<unsigned> GetSeeds(const char* variable, unsigned usualCount) {
  unsigned first = 1, last = usualCount;
  const char* range = std::getenv(variable);
  if (range && std::sscanf(range, "%u-%u", &first, &last) != 2) {
    throw std::invalid_argument(std::string(variable) + " must be like 100-199");
  }
  std::vector<unsigned> seeds;
  for (unsigned seed = first; seed <= last; ++seed) seeds.push_back(seed);
  return seeds;
}

}  // namespace game

/*
 * Four 32-bit draws, each zero-padded to eight digits, keep the length fixed.
 */
#include "engine/device/random_id.h"

#include <fmt/format.h>

#include <random>

namespace game {

std::string RandomId() {
  std::random_device random;
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

}  // namespace game

#pragma once

#include <span>

#include "schemas/protocol/rewards.pb.h"

namespace game {

/// Merges rewards into one: sums the currencies and unit counts, and keeps the first non-empty key id.
dtos::inventory::GachaReward CreateMerged(std::span<const dtos::inventory::GachaReward> rewards);

}  // namespace game

#pragma once

#include <span>

#include "schemas/protocol/rewards.pb.h"

namespace game {

/// All rewards as one: the currencies and units together, with the first key that one of them names.
dtos::inventory::GachaReward CreateMerged(std::span<const dtos::inventory::GachaReward> rewards);

}  // namespace game

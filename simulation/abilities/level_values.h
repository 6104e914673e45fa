#pragma once

#include "simulation/math/stored_fixed.h"
#include "simulation/units/level_component.h"

namespace game {

/// Picks from the numbers of an ability, which has a level of its own.
inline Fixed GetFixedForLevel(const google::protobuf::RepeatedPtrField<core::SFixed>& values, int32_t level) {
  return ToFixed(LevelComponent::GetValueForLevel(values, level));
}

}  // namespace game

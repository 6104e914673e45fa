#pragma once

#include <algorithm>

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// The level of a unit, a building or a power. Nearly every number that describes them is a list with one value a
/// level.
class LevelComponent final : public ComponentOf<LevelComponent, core::LevelComponent>,
                             public IObservable,
                             public IViewComponent {
 public:
  static constexpr int32_t MIN_LEVEL = 1;

  int32_t Level() const { return std::max(Stored().slevel(), MIN_LEVEL); }
  void SetLevel(int32_t level) {
    MutableStored()->set_slevel(std::max(level, MIN_LEVEL));
    Changed.Raise(this);
  }

  /// The value for the level: the first for level 1 and below, the last for all levels behind the list. An empty list
  /// gives an empty value. Stored numbers come as Fixed.
  template <class Values>
  static auto GetValueForLevel(const Values& values, int32_t level) {
    static const typename Values::value_type NOTHING{};
    const auto& value = values.empty() ? NOTHING : values[std::clamp(level, 1, values.size()) - 1];
    if constexpr (std::is_same_v<typename Values::value_type, core::SFixed>) {
      return ToFixed(value);
    } else {
      return value;
    }
  }
};

/// How far a unit can be upgraded.
class UpgradableComponent final : public ComponentOf<UpgradableComponent, core::UpgradableComponent> {
 public:
  int32_t MaxLevel() const { return Stored().smaxlevel(); }
};

}  // namespace game

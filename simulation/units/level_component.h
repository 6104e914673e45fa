#pragma once

#include <algorithm>

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// The level of a unit, building or power. Most of their stats are lists with one value for each level.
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

  /// The list's value for the level, clamped to the first and last entries. An empty list gives a default value. SFixed
  /// values are returned as Fixed.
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

/// The maximum level to which a unit can be upgraded.
class UpgradableComponent final : public ComponentOf<UpgradableComponent, core::UpgradableComponent> {
 public:
  int32_t MaxLevel() const { return Stored().smaxlevel(); }
};

}  // namespace game

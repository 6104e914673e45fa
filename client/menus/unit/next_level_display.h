#pragma once

#include "client/units/upgradeable_unit_display.h"

namespace game {

class Label;

/// The number of the next level. It hides its object if that level brings a new rank, which a `RankDisplay` shows, if
/// there is none, or if the unit isn't the player's.
///
///     NextLevelDisplay: {level: Number}
class NextLevelDisplay final : public UpgradeableUnitDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<Label> level_;
};

}  // namespace game

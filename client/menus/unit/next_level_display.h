#pragma once

#include "client/toolkit/displays/style_libraries.h"
#include "client/units/upgradeable_unit_display.h"

namespace game {

class Image;
class Label;

/// What the next upgrade leads to: the icon of a new rank, or the number of the level. It hides its object if there is
/// no next level, or the unit isn't the player's.
///
///     NextLevelDisplay: {badge: Badge, level: Badge/Number, rank: Rank, styles: styles/ranks.yaml}
class NextLevelDisplay final : public UpgradeableUnitDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<SceneObject> badge_;
  Ref<Label> level_;
  Ref<Image> rank_;
  Ref<RankStyleLibrary> styles_;
};

}  // namespace game

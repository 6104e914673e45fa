#pragma once

#include "client/toolkit/displays/style_libraries.h"
#include "client/units/upgradeable_unit_display.h"

namespace game {

class Image;
class Tooltip;

/// The icon of the unit's rank, and what ranks are good for. It hides its object if there is no such rank.
///
///     RankDisplay: {rankStyleLibrary: styles/ranks.yaml, rankIcon: ., help: Help}
///     RankDisplay: {..., isNext: true}      # the rank that the next upgrade brings
class RankDisplay final : public UpgradeableUnitDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<RankStyleLibrary> rankStyleLibrary_;
  Ref<Image> rankIcon_;
  Ref<Tooltip> help_;
  bool isNext_ = false;
};

}  // namespace game

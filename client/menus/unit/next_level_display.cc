#include "client/menus/unit/next_level_display.h"

#include "client/units/unit_progression_display.h"
#include "engine/text/label.h"

namespace game {

void NextLevelDisplay::Describe(Fields& fields) {
  UpgradeableUnitDisplay::Describe(fields);
  fields.Add("level", level_);
}

void NextLevelDisplay::OnDataChanged() {
  const UnitProgress progress = GetUnitProgress(data_.get());
  Owner().SetActive(progress.Availabillity == UnitAvailabillity::Owned && !progress.IsAtMaxLevel() &&
                    !progress.IsRankUp);
  level_->SetText(std::to_string(progress.CurrentLevel + 1));
}

}  // namespace game

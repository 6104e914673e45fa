#include "client/menus/unit/next_level_display.h"

#include "client/player/units/unit_lookups.h"
#include "client/units/unit_progression_display.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"

namespace game {

void NextLevelDisplay::Describe(Fields& fields) {
  UpgradeableUnitDisplay::Describe(fields);
  fields.Add("badge", badge_);
  fields.Add("level", level_);
  fields.Add("rank", rank_);
  fields.Add("styles", styles_);
}

void NextLevelDisplay::OnDataChanged() {
  const UnitProgress progress = GetUnitProgress(data_.get());
  Owner().SetActive(progress.Availabillity == UnitAvailabillity::Owned && !progress.IsAtMaxLevel());
  badge_->SetActive(!progress.IsRankUp);
  level_->SetText(std::to_string(progress.CurrentLevel + 1));
  const RankStyle* style = progress.IsRankUp ? styles_->GetEntry(GetRank(data_.get()) + 1) : nullptr;
  rank_->SetSprite(style ? style->Icon : nullptr);
  rank_->SetEnabled(style != nullptr);
}

}  // namespace game

#include "client/menus/unit/rank_display.h"

#include "client/player/units/unit_lookups.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/canvas/image.h"

namespace game {

void RankDisplay::Describe(Fields& fields) {
  UpgradeableUnitDisplay::Describe(fields);
  fields.Add("rankStyleLibrary", rankStyleLibrary_);
  fields.Add("rankIcon", rankIcon_);
  fields.Add("help", help_);
  fields.Add("isNext", isNext_);
}

void RankDisplay::OnDataChanged() {
  const int32_t rank = GetRank(data_.get()) + (isNext_ ? 1 : 0);
  const bool isShown = !isNext_ || RequiresRankUp(data_.get());
  const RankStyle* style = isShown ? rankStyleLibrary_->GetEntry(rank) : nullptr;
  Owner().SetActive(style != nullptr);
  if (!style) return;
  rankIcon_->SetSprite(style->Icon);
  TooltipData& help = *help_->ContentData();
  help.TooltipHeaderTerm = style->Name;
  help.TooltipTextTerm = {isNext_ ? "unit_rank_next" : "unit_rank_reached"};
  help.TextVariables = {{"NUM", style->Level}};
}

}  // namespace game

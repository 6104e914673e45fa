#include "client/menus/leagues/league_rows.h"

#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/number_text.h"
#include "client/toolkit/text/player_name_display.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

void LeaderboardEntryDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("rank", rank_);
  fields.Add("playerName", playerName_);
  fields.Add("rating", rating_);
  fields.Add("highlightColor", highlightColor_);
  fields.Add("highlightChanged", highlightChanged_);
}

void LeaderboardEntryDisplay::OnDataChanged() {
  ShowNumber(*rank_, data_.rank());
  playerName_->SetPlayerName(data_.nic());
  ShowNumber(*rating_, data_.elo());
}

void LeaderboardEntryDisplay::SetHighlighted(bool isHighlighted) {
  highlighted_ = isHighlighted;
  Label* const labels[] = {rank_.Get(), &playerName_->TextComponent(), rating_.Get()};
  for (size_t i = 0; i < std::size(labels); ++i) {
    if (i == normalColors_.size()) normalColors_.push_back(labels[i]->GetColor());
    labels[i]->SetColor(isHighlighted ? highlightColor_ : normalColors_[i]);
  }
  // A gradient would tint the highlight.
  rank_->SetGradientEnabled(!isHighlighted);
  rating_->SetGradientEnabled(!isHighlighted);
  highlightChanged_.Raise(isHighlighted);
}

void LeagueMemberCollectionDisplay::OnRebuilt() {
  for (const Ref<LeaderboardEntryDisplay>& row : displays_) {
    row->SetHighlighted(row->Data().playerid() == Services::Get<PlayerDataService>().PlayerID());
  }
}

}  // namespace game

#include "client/menus/alliance/member_list.h"

#include "client/menus/alliance/alliance_click_handler.h"
#include "client/menus/alliance/alliance_popups.h"
#include "client/player/alliances/alliance_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "client/toolkit/text/player_name_display.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

// ---- One member

void AllianceRoleDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("colors", colors_);
}

void AllianceRoleDisplay::OnDataChanged() {
  GetComponent<DynamicLocalize>()->SetTerm(AllianceService::GetRoleLocalizationTerm(data_));
  const auto rank = static_cast<size_t>(data_);
  if (rank < colors_.size()) GetComponent<Label>()->SetColor(colors_[rank]);
}

void AllianceMemberListEntryDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("rank", rank_);
  fields.Add("memberName", memberName_);
  fields.Add("memberRole", memberRole_);
  fields.Add("rating", rating_);
  fields.Add("highlightColor", highlightColor_);
  fields.Add("highlightOn", highlightOn_);
  fields.Add("highlightOff", highlightOff_);
  fields.Add("ShowPlayer", &AllianceMemberListEntryDisplay::ShowPlayer);
  fields.Add("Assign", &AllianceMemberListEntryDisplay::Assign);
}

void AllianceMemberListEntryDisplay::OnDataChanged() {
  memberName_->SetPlayerName(Services::Get<AllianceService>().GetPlayerName(data_->id()));
  memberRole_->SetData(data_->role());
  if (rating_) ShowNumber(*rating_, data_->elo());
}

void AllianceMemberListEntryDisplay::SetRank(int rank) {
  if (rank_) ShowNumber(*rank_, rank);
}

void AllianceMemberListEntryDisplay::SetHighlighted(bool isHighlighted) {
  isHighlighted_ = isHighlighted;
  if (rank_ && rating_) {
    Label* const labels[] = {rank_.Get(), &memberName_->TextComponent(), rating_.Get()};
    for (size_t i = 0; i < std::size(labels); ++i) {
      if (i == normalColors_.size()) normalColors_.push_back(labels[i]->GetColor());
      labels[i]->SetColor(isHighlighted ? highlightColor_ : normalColors_[i]);
    }
    // A gradient would tint the highlight.
    rank_->SetGradientEnabled(!isHighlighted);
    rating_->SetGradientEnabled(!isHighlighted);
  }
  (isHighlighted ? highlightOn_ : highlightOff_).Raise();
}

void AllianceMemberListEntryDisplay::ShowPlayer() {
  GetComponentInParents<AllianceClickHandler>()->OnPlayerClicked(data_->id());
}

void AllianceMemberListEntryDisplay::Assign() {
  GetComponentInParents<AllianceAssignLeaderPopup>()->AssignNewLeader(*data_);
}

// ---- All of them

void AllianceMemberListDisplay::Describe(Fields& fields) {
  BaseObjectCollectionDisplay::Describe(fields);
  fields.Add("nameColumn", nameColumn_);
  fields.Add("scoreColumn", scoreColumn_);
}

int AllianceMemberListDisplay::Compare(const Shared<AllianceMember>& a, const Shared<AllianceMember>& b) const {
  // As they are shown. The records have them in Base64.
  const auto getName = [](const auto& member) { return Services::Get<AllianceService>().GetPlayerName(member->id()); };
  if (const int order = CompareBy(nameColumn_, a, b, getName)) return order;
  if (const int order = CompareBy(scoreColumn_, a, b, [](const auto& member) { return member->elo(); })) return order;
  return CompareValues(b->elo(), a->elo());
}

void AllianceMemberListDisplay::OnRebuilt() {
  const std::string& playerId = Services::Get<AllianceService>().LocalPlayerId();
  int rank = 0;
  for (const Ref<AllianceMemberListEntryDisplay>& row : displays_) {
    row->SetRank(++rank);
    row->SetHighlighted(row->Data()->id() == playerId);
  }
}

}  // namespace game

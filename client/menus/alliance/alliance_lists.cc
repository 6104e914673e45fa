#include "client/menus/alliance/alliance_lists.h"

#include "client/menus/alliance/alliance_click_handler.h"
#include "client/menus/alliance/alliance_searches.h"
#include "client/toolkit/text/number_text.h"
#include "engine/canvas/graphic.h"
#include "engine/text/label.h"
#include "engine/text/unicode.h"
#include "engine/widgets/button.h"
#include "protocol/player_names.h"

namespace game {
namespace {

/// So that capitals don't matter.
template <class T>
std::string GetSortedName(const Shared<T>& each) {
  return FoldCase(each->name());
}

}  // namespace

// ---- Alliances

void AllianceListDisplay::Describe(Fields& fields) {
  BaseSortedList::Describe(fields);
  fields.Add("nameColumn", nameColumn_);
  fields.Add("memberCountColumn", memberCountColumn_);
  fields.Add("scoreColumn", scoreColumn_);
}

int AllianceListDisplay::Compare(const Shared<AllianceInfo>& x, const Shared<AllianceInfo>& y) const {
  if (const int order = CompareBy(nameColumn_, x, y, GetSortedName<AllianceInfo>)) return order;
  if (const int order = CompareBy(memberCountColumn_, x, y, [](const auto& each) { return each->size(); }))
    return order;
  return CompareBy(scoreColumn_, x, y, [](const auto& each) { return each->score(); });
}

void AllianceInfoBanner::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("button", button_);
}

void AllianceInfoBanner::OnCreated() {
  button_->Clicked.Subscribe(this, [this] {
    if (data_) GetComponentInParents<AllianceClickHandler>()->OnAllianceClicked(data_->id());
  });
}

void AllianceListEntryDisplay::Describe(Fields& fields) {
  BaseAllianceCompoundObjectDisplay::Describe(fields);
  fields.Add("background", background_);
  fields.Add("normalBackgroundColor", normalBackgroundColor_);
  fields.Add("unavailableBackgroundColor", unavailableBackgroundColor_);
}

void AllianceListEntryDisplay::OnCreated() {
  BaseAllianceCompoundObjectDisplay::OnCreated();
  Services::Get<AllianceService>().AlliancePlayerInvitationsChangedEvent.Subscribe(this, [this] {
    if (data_) OnAllianceInfoChanged();
  });
}

void AllianceListEntryDisplay::OnAllianceInfoChanged() {
  const AllianceService& alliances = Services::Get<AllianceService>();
  const bool canJoin = alliances.GetJoinAllianceStatus(*data_) == JoinAllianceStatus::CanJoin &&
                       (data_->open() || alliances.HasInvitationToAlliance(data_->id()));
  background_->SetColor(canJoin ? normalBackgroundColor_ : unavailableBackgroundColor_);
}

void AllianceInvitationEntryDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("Join", &AllianceInvitationEntryDisplay::Join);
  fields.Add("Reject", &AllianceInvitationEntryDisplay::Reject);
}

void AllianceInvitationEntryDisplay::Join() {
  GetComponentInParents<AllianceInvitationsTabScreen>()->Join(data_->id());
}

void AllianceInvitationEntryDisplay::Reject() {
  GetComponentInParents<AllianceInvitationsTabScreen>()->RejectInvitation(data_->id());
}

// ---- Players

void AllianceSearchPlayerResultsDisplay::Describe(Fields& fields) {
  BaseSortedList::Describe(fields);
  fields.Add("nameColumn", nameColumn_);
  fields.Add("scoreColumn", scoreColumn_);
}

int AllianceSearchPlayerResultsDisplay::Compare(const FoundPlayer& x, const FoundPlayer& y) const {
  if (const int order = CompareBy(nameColumn_, x, y, GetSortedName<dtos::search::Player>)) return order;
  return CompareBy(scoreColumn_, x, y, [](const auto& each) { return each->elo(); });
}

void AllianceSearchPlayerResultEntryDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("playerNameText", playerNameText_);
  fields.Add("playerTagText", playerTagText_);
  fields.Add("playerScoreText", playerScoreText_);
}

void AllianceSearchPlayerResultEntryDisplay::OnCreated() {
  GetComponent<Button>()->Clicked.Subscribe(
      this, [this] { GetComponentInParents<AllianceClickHandler>()->OnPlayerClicked(data_->id()); });
}

void AllianceSearchPlayerResultEntryDisplay::OnDataChanged() {
  playerNameText_->SetText(ToUpperCase(data_->name()));
  playerTagText_->SetText("#" + data_->id());
  ShowNumber(*playerScoreText_, data_->elo());
}

}  // namespace game

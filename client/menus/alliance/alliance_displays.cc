#include "client/menus/alliance/alliance_displays.h"

#include <fmt/format.h>

#include "client/player/alliances/alliance_service.h"
#include "client/player/flow_steps/server_step.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"
#include "engine/text/unicode.h"
#include "engine/widgets/button.h"

namespace game {
namespace {

AllianceService& Alliances() { return Services::Get<AllianceService>(); }

void ShowMemberCount(Label& label, const AllianceInfo& info) {
  ShowNumbers(label, "{}/{}", {info.size(), Alliances().Config()->maxmembers()});
}

}  // namespace

// ---- The bases

void BaseAllianceObjectDisplay::OnCreated() {
  Alliances().AllianceInfoUpdatedEvent.Subscribe<&BaseAllianceObjectDisplay::OnAllianceInfoUpdated>(this);
}

void BaseAllianceObjectDisplay::OnDataChanged() {
  if (data_ && data_->size() > 0) UpdateVisuals();
}

void BaseAllianceObjectDisplay::OnAllianceInfoUpdated(const Shared<AllianceInfo>& info) {
  if (data_ && info->id() == data_->id() && info->fullinfo()) SetData(info);
}

void BaseAllianceCompoundObjectDisplay::ShowAlliance(const std::string& allianceId) {
  allianceId_ = allianceId;
  SetData(Alliances().GetAllianceInfo(allianceId));
  if (!data_) Start(AwaitRecord());
}

Routine BaseAllianceCompoundObjectDisplay::AwaitRecord() {
  SendEvent(ServerStep::SPINNER_EVENT);
  while (!data_) co_await NextFrame();
  SendEvent(ServerStep::SPINNER_CLOSE_EVENT);
}

void BaseAllianceCompoundObjectDisplay::OnCreated() {
  Alliances().AllianceInfoUpdatedEvent.Subscribe<&BaseAllianceCompoundObjectDisplay::OnAllianceInfoUpdated>(this);
}

void BaseAllianceCompoundObjectDisplay::OnDataChanged() {
  CompoundObjectDisplay::OnDataChanged();
  OnAllianceInfoChanged();
}

void BaseAllianceCompoundObjectDisplay::OnAllianceInfoUpdated(const Shared<AllianceInfo>& info) {
  const std::string& shownId = data_ ? data_->id() : allianceId_;
  if (info->id() == shownId && info->fullinfo()) SetData(info);
}

// ---- One fact each

void AllianceNameDisplay::Describe(Fields& fields) {
  BaseAllianceObjectDisplay::Describe(fields);
  fields.Add("allianceName", allianceName_);
}

void AllianceNameDisplay::UpdateVisuals() { allianceName_->SetText(ToUpperCase(data_->name())); }

void AllianceDescriptionDisplay::Describe(Fields& fields) {
  BaseAllianceObjectDisplay::Describe(fields);
  fields.Add("allianceDescription", allianceDescription_);
}

void AllianceDescriptionDisplay::UpdateVisuals() { allianceDescription_->SetText(data_->description()); }

void AllianceMemberCountDisplay::Describe(Fields& fields) {
  BaseAllianceObjectDisplay::Describe(fields);
  fields.Add("memberCount", memberCount_);
}

void AllianceMemberCountDisplay::UpdateVisuals() { ShowMemberCount(*memberCount_, *data_); }

void AllianceActivityAndTypeDisplay::Describe(Fields& fields) {
  BaseAllianceObjectDisplay::Describe(fields);
  fields.Add("allianceType", allianceType_);
}

void AllianceActivityAndTypeDisplay::UpdateVisuals() {
  const std::string type = AllianceService::GetAllianceTypeLocalizationTerm(data_->open());
  allianceType_->SetLocalizedString({"Alliance/alliance_in_brackets", {{"TEXT", type, true}}});
}

void AllianceStatsDisplay::Describe(Fields& fields) {
  BaseAllianceObjectDisplay::Describe(fields);
  fields.Add("memberCount", memberCount_);
  fields.Add("score", score_);
  fields.Add("requiredScore", requiredScore_);
  fields.Add("location", location_);
  fields.Add("allianceTag", allianceTag_);
}

void AllianceStatsDisplay::UpdateVisuals() {
  if (memberCount_) ShowMemberCount(*memberCount_, *data_);
  if (score_) ShowNumber(*score_, data_->score());
  if (requiredScore_) ShowNumbers(*requiredScore_, "{}+", {data_->minelo()});
  if (location_) location_->SetTerm(AllianceService::GetLocationLocalizationTerm(data_->location()));
  if (allianceTag_) allianceTag_->SetText("#" + data_->id());
}

// ---- Joining

void AllianceJoinButtonDisplay::Describe(Fields& fields) {
  BaseAllianceObjectDisplay::Describe(fields);
  fields.Add("joinButton", joinButton_);
}

void AllianceJoinButtonDisplay::OnCreated() {
  BaseAllianceObjectDisplay::OnCreated();
  Alliances().AlliancePlayerInvitationsChangedEvent.Subscribe(this, [this] { Redraw(); });
}

void AllianceJoinButtonDisplay::UpdateVisuals() {
  const JoinAllianceStatus status = Alliances().GetJoinAllianceStatus(*data_);
  SetDisabledReason(*joinButton_, status == JoinAllianceStatus::AllianceFull ? "Alliance/alliance_join_reason_full"
                                  : status == JoinAllianceStatus::NoEnoughScore
                                      ? "Alliance/alliance_join_reason_low_score"
                                      : "");
}

void SetDisabledReason(SceneObject& button, std::string_view term) {
  button.GetComponent<Button>()->SetInteractable(term.empty());
  const Ref<Tooltip> reason = button.GetComponentInChildren<Tooltip>(Inactive::Include);
  reason->Owner().SetActive(!term.empty());
  reason->ContentData()->TooltipTextTerm = {std::string(term)};
}

}  // namespace game

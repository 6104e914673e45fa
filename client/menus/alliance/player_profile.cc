#include "client/menus/alliance/player_profile.h"

#include <fmt/format.h>

#include "client/content/documents.h"
#include "client/menus/alliance/alliance_click_handler.h"
#include "client/menus/alliance/alliance_displays.h"
#include "client/player/alliances/alliance_service.h"
#include "client/player/campaigns/cached_data_service.h"
#include "client/player/units/unit_lookups.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "client/toolkit/text/player_name_display.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/entity_library.h"
#include "simulation/units/deployment_components.h"

namespace game {
namespace {

/// How many units the player could own by now.
int64_t CountUnits() {
  const auto library = GetDocument<EntityLibrary>();
  int64_t count = 0;
  for (size_t position = 0; const Entity* entity = library->Next(&position);) {
    if (!entity->TryGetComponent<InventoryUnitComponent>()) continue;
    if (GetUnitAvailabillity(entity) != UnitAvailabillity::Unavailable) ++count;
  }
  return count;
}

}  // namespace

// ---- The screen

void PlayerProfileScreen::Describe(Fields& fields) {
  CompoundObjectDisplay::Describe(fields);
  fields.Add("views", views_);
  fields.Add("loadingIndicator", loadingIndicator_);
  fields.Add("SendAction", &PlayerProfileScreen::SendAction);
}

void PlayerProfileScreen::OnStart() {
  AllianceService& alliances = Services::Get<AllianceService>();
  playerId_ = dataChannel_->Get(PLAYER_ID_DATA_KEY);
  if (playerId_.empty()) playerId_ = alliances.LocalPlayerId();
  alliances.RefreshPlayerAllianceInfo();
  alliances.LoadPublicPlayerProfile(playerId_);
  Follow<&PlayerProfileScreen::Refresh>(alliances.AllianceInfoUpdatedEvent, alliances.PlayerAllianceChanged,
                                        alliances.AllianceSentInvitesEvent);
}

void PlayerProfileScreen::OnFrame() {
  AllianceService& alliances = Services::Get<AllianceService>();
  const Shared<PublicPlayerProfile> latest = alliances.GetPublicPlayerProfile(playerId_);
  if (latest == profile_) return;
  if (profile_ && !latest->Statistics) return;  // it couldn't be fetched again
  profile_ = latest;
  alliances.RefreshAllianceInfo(profile_->AllianceID, 60);
  Refresh();
}

void PlayerProfileScreen::Refresh() {
  if (!profile_) return;
  const AllianceService& alliances = Services::Get<AllianceService>();
  // The record of the player's own alliance is newer than a profile.
  const bool isFellow = alliances.FindOwnMember(playerId_) != nullptr;
  const std::string& allianceId = isFellow ? alliances.PlayerAllianceID() : profile_->AllianceID;
  const Shared<AllianceInfo> alliance = alliances.GetAllianceInfo(allianceId);
  if (!allianceId.empty() && !alliance) return;  // it is on its way

  auto profile = std::make_shared<PublicPlayerProfile>(*profile_);
  if (alliance && FindMember(*alliance, playerId_)) profile->Alliance = alliance;
  SetData(profile);
  views_->SetActive(true);
  loadingIndicator_->SetActive(false);
}

void PlayerProfileScreen::SendAction(std::string eventName) {
  SendEvent(std::move(eventName), {{PLAYER_ID_DATA_KEY, playerId_}});
}

// ---- Its parts

void PlayerProfileName::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("nameLabel", nameLabel_);
  fields.Add("roleLabel", roleLabel_);
  fields.Add("kickButton", kickButton_);
  fields.Add("promoteButton", promoteButton_);
  fields.Add("demoteButton", demoteButton_);
  fields.Add("inviteButton", inviteButton_);
  fields.Add("cancelInvitationButton", cancelInvitationButton_);
}

void PlayerProfileName::OnDataChanged() {
  const AllianceService& alliances = Services::Get<AllianceService>();
  const std::string& playerId = data_->PlayerID;
  // A profile that couldn't be fetched has no name, but the player's alliance may know it.
  nameLabel_->SetPlayerName(alliances.HasPlayerName(playerId) ? alliances.GetPlayerName(playerId) : data_->Name);

  const Shared<AllianceMember> member = alliances.FindOwnMember(playerId);
  roleLabel_->Owner().SetActive(member != nullptr);
  if (member) {
    const std::string role = AllianceService::GetRoleLocalizationTerm(member->role());
    roleLabel_->SetLocalizedString({"Alliance/alliance_in_brackets", {{"TEXT", role, true}}});
  }

  const bool isOther = playerId != alliances.LocalPlayerId();
  const auto setUp = [&](const Ref<SceneObject>& button, AllianceAction action, bool isPossible) {
    const AllianceActionCheck check = alliances.IsAllowedActionOnMember(playerId, action);
    button->SetActive(isOther && isPossible && check.Availability != AllianceActionAvailability::Hidden);
    SetDisabledReason(*button, check.Tooltip);
  };
  setUp(kickButton_, AllianceAction::Kick, member != nullptr);
  setUp(promoteButton_, AllianceAction::Promote, member != nullptr);
  setUp(demoteButton_, AllianceAction::Demote, member != nullptr);
  setUp(inviteButton_, AllianceAction::Invite, !data_->Alliance);
  setUp(cancelInvitationButton_, AllianceAction::CancelInvite, !data_->Alliance);
}

void PlayerProfileAlliance::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("ShowAlliance", &PlayerProfileAlliance::ShowAlliance);
}

void PlayerProfileAlliance::ShowAlliance() {
  GetComponentInParents<AllianceClickHandler>()->OnAllianceClicked(data_->Alliance->id());
}

void PlayerProfileUserStats::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("unitsFound", unitsFound_);
  fields.Add("playerTag", playerTag_);
  fields.Add("pveCampaignsCompleted", pveCampaignsCompleted_);
  fields.Add("pveSiegesCompleted", pveSiegesCompleted_);
}

void PlayerProfileUserStats::OnDataChanged() {
  playerTag_->SetText("#" + data_->PlayerID);
  if (!data_->Statistics) return;
  const auto& [units, campaigns, sieges] = *data_->Statistics;
  const auto& cache = Services::Get<CachedDataService>();
  ShowNumbers(*unitsFound_, "{}/{}", {units, CountUnits()});
  ShowNumbers(*pveCampaignsCompleted_, "{}/{}", {campaigns, cache.GetCampaignCount(CampaignType::PVECampaign) - 1});
  ShowNumbers(*pveSiegesCompleted_, "{}/{}", {sieges, cache.GetZozizCount(CampaignType::PVECampaign)});
}

}  // namespace game

#include "client/player/alliances/alliance_service.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/text.h"
#include "client/content/resource_manager_service.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/text/string_extensions.h"
#include "protocol/campaign_progress.h"
#include "schemas/protocol/account.pb.h"

namespace game {
namespace {

constexpr AllianceTimestamp TIMESTAMPS[] = {AllianceTimestamp::Invitations, AllianceTimestamp::Chat};

/// The entry of the client data.
std::string GetKey(AllianceTimestamp type) {
  return type == AllianceTimestamp::Chat ? "AllianceTimestampChat" : "AllianceTimestampInvitations";
}

}  // namespace

AllianceService::AllianceService(ResourceManagerService& resources, PlayerDataService& player, LeagueService& leagues)
    : AllianceDirectory(player),
      AllianceMembership(this),
      AllianceInvitations(this),
      AllianceFeed(this),
      leagues_(&leagues) {
  resources.LoadConfiguration<core::AllianceConfig>()->Finished(
      this, [this](const auto& config) { allianceConfig_ = config; });
  player.ClientDataChanged.Subscribe(this, [this](const auto&) { ReadTimestamps(); });
  ReadTimestamps();

  using Self = AllianceService;
  MainConnection& connection = Connection();
  // What came before this service is delivered now. The player's own record has to be the first.
  connection.Subscribe<&Self::OnAllianceInfo>(msgtypes::AllianceInfo, this);
  connection.Subscribe<&Self::OnCreated>(msgtypes::AllianceCreated, this);
  connection.Subscribe<&Self::OnCreateFailed>(msgtypes::AllianceCreateFailed, this);
  connection.Subscribe<&Self::OnJoined>(msgtypes::AllianceJoined, this);
  connection.Subscribe<&Self::OnJoinFailed>(msgtypes::AllianceJoinFailed, this);
  connection.Subscribe<&Self::OnMemberLeft>(msgtypes::AllianceMemberLeft, this);
  connection.Subscribe<&Self::OnLeaveFailed>(msgtypes::AllianceLeaveFailed, this);
  connection.Subscribe<&Self::OnAllianceSearched>(msgtypes::AllianceSearched, this);
  connection.Subscribe<&Self::OnMemberKicked>(msgtypes::AllianceMemberKicked, this);
  connection.Subscribe<&Self::OnMemberKickFailed>(msgtypes::AllianceMemberKickFailed, this);
  connection.Subscribe<&Self::OnMemberRoleChanged>(msgtypes::AllianceMemberRoleChanged, this);
  connection.Subscribe<&Self::OnMemberRoleChangeFailed>(msgtypes::AllianceMemberRoleChangeFailed, this);
  connection.Subscribe<&Self::OnInformKicked>(msgtypes::AllianceInformKicked, this);
  connection.Subscribe<&Self::OnInformRoleChanged>(msgtypes::AllianceInformRoleChanged, this);
  connection.Subscribe<&Self::OnInformInvited>(msgtypes::AllianceInformInvited, this);
  connection.Subscribe<&Self::OnInformInviteCancelled>(msgtypes::AllianceInformInviteCanceled, this);
  connection.Subscribe<&Self::OnSettingsChanged>(msgtypes::AllianceSettingsChanged, this);
  connection.Subscribe<&Self::OnSettingsChangeFailed>(msgtypes::AllianceSettingsChangeFailed, this);
  connection.Subscribe<&Self::OnInvited>(msgtypes::AllianceInvited, this);
  connection.Subscribe<&Self::OnInviteFailed>(msgtypes::AllianceInviteFailed, this);
  connection.Subscribe<&Self::OnInviteCancelled>(msgtypes::AllianceInviteCancelled, this);
  connection.Subscribe<&Self::OnCancelInviteFailed>(msgtypes::AllianceCancelInviteFailed, this);
  connection.Subscribe<&Self::OnPlayerInvites>(msgtypes::AlliancePlayerInvites, this);
  connection.Subscribe<&Self::OnSentInvites>(msgtypes::AllianceSentInvites, this);
  connection.Subscribe<&Self::OnInviteRejected>(msgtypes::AllianceInviteRejected, this);
  connection.Subscribe<&Self::OnPlayersFound>(msgtypes::SearchPlayersResult, this);
  connection.Subscribe<&Self::OnFeed>(msgtypes::AllianceCommsMsgs, this);
  connection.Subscribe<&Self::OnFeedEntry>(msgtypes::AllianceCommsMsg, this);
  connection.Subscribe<&Self::OnChatSuccess>(msgtypes::AllianceSendChatSuccess, this);
  connection.Subscribe<&Self::OnChatFailure>(msgtypes::AllianceSendChatFailure, this);
}

Shared<core::AllianceBadge> AllianceService::GetBadgeById(std::string_view badgeId) const {
  const auto& badges = Config()->badges();
  const auto found = std::ranges::find(badges, badgeId, &core::AllianceBadge::id);
  return found != badges.end() ? Shared<core::AllianceBadge>(Config(), &*found) : nullptr;
}

// ---- What the player may do

bool AllianceService::IsAlliancesUnlocked() const {
  return GetHighestUnlockedCampaignId(Player().Data().CampaignProgress()) >=
         REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_ALLIANCES;
}

bool AllianceService::HasEnoughSoftCurrencyToCreate() const {
  return Player().Data().GetWealth().Gold >= Config()->alliancecreationprice();
}

JoinAllianceStatus AllianceService::GetJoinAllianceStatus(const AllianceInfo& info) const {
  if (leagues_->PlayerRating() < info.minelo() && !HasInvitationToAlliance(info.id())) {
    return JoinAllianceStatus::NoEnoughScore;
  }
  return info.size() < Config()->maxmembers() ? JoinAllianceStatus::CanJoin : JoinAllianceStatus::AllianceFull;
}

AllianceActionCheck AllianceService::IsAllowedActionOnMember(const std::string& targetPlayerId,
                                                             AllianceAction action) const {
  const Shared<AllianceInfo> own = GetPlayerAllianceInfo();
  if (!own) return {};
  return CheckAllianceAction(*own, LocalPlayerId(), targetPlayerId, action, HasPlayerBeenInvited(targetPlayerId),
                             *Config());
}

// ---- What the player hasn't read

void AllianceService::ReadTimestamps() {
  const auto& clientData = Player().Data().ClientData();
  if (!clientData) return;
  for (const AllianceTimestamp type : TIMESTAMPS) {
    const auto entry = clientData->data().find(GetKey(type));
    if (entry == clientData->data().end()) continue;
    if (const auto seconds = ParseNumber<int64_t>(entry->second)) timestamps_[type] = *seconds;
  }
}

// The marker is the time of the newest thing to read, by the server's clock. The device's may be wrong: slow, and the
// player could never mark the latest lines as read; fast, and they would miss the next ones. The player's open lines
// have the device's time.
void AllianceService::SetTimestamp(AllianceTimestamp type) {
  int64_t newest = 0;
  if (type == AllianceTimestamp::Chat) {
    for (const auto& entry : CommsFeedMessages()) {
      if (!IsOpen(entry)) newest = std::max(newest, entry->utcepoch());
    }
  } else {
    for (const auto& invitation : PlayerInvitations()) newest = std::max(newest, invitation->createdutcepoch());
  }
  if (newest == 0 || newest == GetTimestamp(type)) return;
  timestamps_[type] = newest;
  Player().SetClientData(GetKey(type), std::to_string(newest));
}

int64_t AllianceService::GetTimestamp(AllianceTimestamp type) const {
  const auto found = timestamps_.find(type);
  return found != timestamps_.end() ? found->second : 0;
}

int AllianceService::GetUnreadCommsFeedCount(AllianceTimestamp type) const {
  return static_cast<int>(std::ranges::count_if(CommsFeedMessages(), [&](const auto& entry) {
    return entry->utcepoch() > GetTimestamp(type) && entry->playerid() != LocalPlayerId();
  }));
}

int AllianceService::PlayerInvitationCount() const {
  return static_cast<int>(std::ranges::count_if(PlayerInvitations(), [&](const auto& invitation) {
    return invitation->createdutcepoch() > GetTimestamp(AllianceTimestamp::Invitations);
  }));
}

int AllianceService::MainMenuNotificationCount() const {
  if (!CanAccessAlliances()) return 0;  // others may invite the player already
  return HasPlayerAlliance() ? GetUnreadCommsFeedCount(AllianceTimestamp::Chat) : PlayerInvitationCount();
}

// ---- Terms

std::string AllianceService::GetRoleLocalizationTerm(AllianceMemberRole role) {
  return "Alliance/alliance_role_" + ToLowerCase(dtos::alliance::AllianceMemberRole_Name(role));
}

std::string AllianceService::GetCommsFeedMsgTypeLocalization(dtos::alliancemessaging::CommsFeedMsgType type) {
  return "Alliance/alliance_commsfeed_type_" + ToLowerCase(dtos::alliancemessaging::CommsFeedMsgType_Name(type));
}

std::string AllianceService::GetAllianceTypeLocalizationTerm(bool open) {
  return open ? "Alliance/alliance_type_open" : "Alliance/alliance_type_inviteonly";
}

}  // namespace game

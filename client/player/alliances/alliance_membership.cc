#include "client/player/alliances/alliance_membership.h"

#include <utility>

namespace game {
namespace {

const std::string& GetTarget(const AllianceNotice& notice) {
  return std::visit([](const auto& each) -> const std::string& { return each.targetplayerid(); }, notice);
}

/// The fields that a new alliance and changed settings share.
template <class Message>
Message MakeSettings(const std::string& description, const std::string& location, int32_t requiredScore, bool open,
                     const std::string& badgeId) {
  Message message;
  message.set_description(description);
  message.set_location(location);
  message.set_minelo(requiredScore);
  message.set_open(open);
  message.set_badge(badgeId);
  return message;
}

}  // namespace

AllianceMembership::AllianceMembership(AllianceDirectory* directory) : directory_(directory) {
  directory_->MissedNotice.Subscribe(directory_, [this](const AllianceNotice& notice) {
    if (const auto* kick = std::get_if<dtos::alliance::AllianceInformKicked>(&notice)) return OnInformKicked(*kick);
    OnInformRoleChanged(std::get<dtos::alliance::AllianceInformRoleChanged>(notice));
  });
}

// ---- Requests

void AllianceMembership::CreateAlliance(const std::string& allianceName, const std::string& description,
                                        const std::string& location, int32_t requiredScore, bool open,
                                        const std::string& badgeId, ServerRequest* request) {
  auto wish = MakeSettings<dtos::alliance::AllianceCreate>(description, location, requiredScore, open, badgeId);
  wish.set_name(allianceName);
  directory_->Send(msgtypes::AllianceCreate, std::move(wish), msgtypes::AllianceCreateFailed, request);
}

void AllianceMembership::ChangeSettings(const std::string& description, const std::string& location,
                                        int32_t requiredScore, bool open, const std::string& badgeId,
                                        ServerRequest* request) {
  auto wish = MakeSettings<dtos::alliance::AllianceChangeSettings>(description, location, requiredScore, open, badgeId);
  directory_->Send(msgtypes::AllianceChangeSettings, std::move(wish), msgtypes::AllianceSettingsChangeFailed, request);
}

void AllianceMembership::JoinAlliance(const std::string& allianceId, ServerRequest* request) {
  allianceToJoin_ = allianceId;
  dtos::alliance::AllianceJoin wish;
  wish.set_id(allianceId);
  directory_->Send(msgtypes::AllianceJoin, std::move(wish), msgtypes::AllianceJoinFailed, request);
}

void AllianceMembership::LeaveAlliance(const std::string& newLeader, ServerRequest* request) {
  dtos::alliance::AllianceLeave wish;
  wish.set_id(directory_->PlayerAllianceID());
  wish.set_newleaderid(newLeader);
  directory_->Send(msgtypes::AllianceLeave, std::move(wish), msgtypes::AllianceLeaveFailed, request);
}

void AllianceMembership::KickMember(const AllianceMember& member, ServerRequest* request) {
  dtos::alliance::AllianceKickMember wish;
  wish.set_targetplayerid(member.id());
  directory_->Send(msgtypes::AllianceKickMember, std::move(wish), msgtypes::AllianceMemberKickFailed, request);
}

// Both directions have the same body.
void AllianceMembership::SendRoleChange(msgtypes::MsgType kind, const AllianceMember& member, ServerRequest* request) {
  dtos::alliance::AlliancePromoteMember wish;
  wish.set_id(directory_->PlayerAllianceID());
  wish.set_player(member.id());
  wish.set_currentrole(member.role());
  directory_->Send(kind, std::move(wish), msgtypes::AllianceMemberRoleChangeFailed, request);
}

// ---- Answers

void AllianceMembership::OnCreated(const dtos::alliance::AllianceCreated& created) {
  const std::string& id = created.info().id();
  directory_->SetPlayerAlliance(id);
  AllianceCreatedEvent.Raise(true, id);
  directory_->RequestFullAllianceInfo(id);
}

void AllianceMembership::OnCreateFailed(const dtos::alliance::AllianceCreateFailed&) {
  AllianceCreatedEvent.Raise(false, "");
}

void AllianceMembership::OnSettingsChanged(const dtos::alliance::AllianceSettingsChanged& changed) {
  const std::string& id = changed.info().id();
  directory_->SetPlayerAlliance(id);
  directory_->Store(changed.info());
  directory_->AllianceInfoUpdatedEvent.Raise(directory_->GetAllianceInfo(id));
  AllianceSettingsChangedEvent.Raise(true, id);
}

void AllianceMembership::OnSettingsChangeFailed(const dtos::alliance::AllianceChangeSettingsFailed&) {
  AllianceSettingsChangedEvent.Raise(false, directory_->PlayerAllianceID());
}

void AllianceMembership::OnJoined(const dtos::alliance::AllianceJoined& joined) {
  directory_->SetPlayerAlliance(joined.id());
  directory_->RequestFullAllianceInfo(joined.id());
  AllianceJoinedEvent.Raise(true, joined.id());
}

void AllianceMembership::OnJoinFailed(const dtos::alliance::AllianceJoinFailed&) {
  AllianceJoinedEvent.Raise(false, allianceToJoin_);
  directory_->RequestFullAllianceInfo(allianceToJoin_);  // it has changed since the player saw it
}

void AllianceMembership::OnMemberLeft(const dtos::alliance::AllianceMemberLeft& left) {
  directory_->RemoveMember(left.player());
  if (left.player() != directory_->LocalPlayerId()) return AllianceMemberLeftEvent.Raise(left.player());
  const std::string previousId = directory_->PlayerAllianceID();
  directory_->SetPlayerAlliance("");
  AllianceLeftEvent.Raise(true, previousId);
}

void AllianceMembership::OnLeaveFailed(const dtos::alliance::AllianceLeaveFailed&) {
  AllianceLeftEvent.Raise(false, directory_->PlayerAllianceID());
}

void AllianceMembership::OnMemberKicked(const dtos::alliance::AllianceMemberKicked& kicked) {
  directory_->RemoveMember(kicked.targetplayerid());
  AllianceMemberKickedEvent.Raise(true, kicked.targetplayerid());
  directory_->RequestFullAllianceInfo(directory_->PlayerAllianceID());
}

void AllianceMembership::OnMemberKickFailed(const dtos::alliance::AllianceMemberKickFailed& failed) {
  AllianceMemberKickedEvent.Raise(false, failed.player());
}

void AllianceMembership::OnMemberRoleChanged(const dtos::alliance::AllianceMemberRoleChanged& changed) {
  directory_->ChangeRole(changed.player(), changed.newrole());
  AllianceMemberRoleChangedEvent.Raise(true, changed.player(), changed.newrole());
}

void AllianceMembership::OnMemberRoleChangeFailed(const dtos::alliance::AllianceMemberRoleChangeFailed& failed) {
  const Shared<AllianceMember> member = directory_->FindOwnMember(failed.player());
  AllianceMemberRoleChangedEvent.Raise(false, failed.player(), member ? member->role() : dtos::alliance::MEMBER);
}

// ---- Notices

void AllianceMembership::OnInformKicked(const dtos::alliance::AllianceInformKicked& notice) {
  directory_->RemoveMember(notice.targetplayerid());
  if (notice.targetplayerid() == directory_->LocalPlayerId()) directory_->SetPlayerAlliance("");
  Enqueue(notice);
  AllianceInformKickedEvent.Raise(notice.targetplayerid());
}

void AllianceMembership::OnInformRoleChanged(const dtos::alliance::AllianceInformRoleChanged& notice) {
  directory_->ChangeRole(notice.targetplayerid(), notice.newrole());
  Enqueue(notice);
  AllianceInformRoleChangedEvent.Raise(notice.targetplayerid(), notice.newrole());
}

void AllianceMembership::Enqueue(AllianceNotice notice) {
  if (GetTarget(notice).empty()) return;  // no name would ever come, and the others wait behind it
  // Only the latest news of a player still hold.
  std::erase_if(queuedNotificationMessages_,
                [&](const AllianceNotice& older) { return GetTarget(older) == GetTarget(notice); });
  queuedNotificationMessages_.push_back(std::move(notice));
}

bool AllianceMembership::CanShowNewNotification() {
  if (ShowingNotification || !NotificationsAllowed || queuedNotificationMessages_.empty()) return false;
  const std::string& playerId = GetTarget(queuedNotificationMessages_.front());
  // If the profile can't be fetched, the notice has to do with the id.
  if (directory_->HasPlayerName(playerId) || directory_->GetPublicPlayerProfile(playerId)) return true;
  directory_->LoadPublicPlayerProfile(playerId);
  return false;
}

std::optional<AllianceNotice> AllianceMembership::DequeueNotificationMessage() {
  if (queuedNotificationMessages_.empty()) return std::nullopt;
  AllianceNotice next = std::move(queuedNotificationMessages_.front());
  queuedNotificationMessages_.pop_front();
  return next;
}

}  // namespace game

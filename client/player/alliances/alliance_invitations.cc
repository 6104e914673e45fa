#include "client/player/alliances/alliance_invitations.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "base/log.h"
#include "engine/app/app.h"
#include "protocol/message_kinds.h"

namespace game {
namespace {

using dtos::alliance::AllianceInvitation;

void RemoveInvitations(AllianceInvitations::Invitations* invitations,
                       const std::string& (AllianceInvitation::*id)() const, const std::string& value) {
  std::erase_if(*invitations, [&](const auto& each) { return (*each.*id)() == value; });
}

/// Whether what arrives now was found by an earlier search than the latest, which is still open.
bool IsOutdated(const MainConnection& connection, const std::optional<int32_t>& latestSearch) {
  return latestSearch && connection.RequestUnderWay() != latestSearch;
}

}  // namespace

AllianceInvitations::AllianceInvitations(AllianceDirectory* directory) : directory_(directory) {
  directory->PlayerAllianceChanged.Subscribe(directory, [this] {
    sentInvitations_.clear();
    // The invitation is used up.
    RemoveInvitations(&playerInvitations_, &AllianceInvitation::allianceid, directory_->PlayerAllianceID());
  });
  // The connection repeats a request until the server has acknowledged it, so no search is under way for ever.
  directory->Connection().RequestAcknowledged.Subscribe(directory, [this](int32_t id) {
    if (allianceSearch_ == id) allianceSearch_.reset();
    if (playerSearch_ == id) playerSearch_.reset();
  });
}

// ---- Invitations

// Both kinds have the same body.
void AllianceInvitations::Send(msgtypes::MsgType kind, const std::string& playerId, msgtypes::MsgType failure,
                               ServerRequest* request) {
  dtos::alliance::AllianceInvite wish;
  wish.set_playerid(playerId);
  directory_->Send(kind, std::move(wish), failure, request);
}

void AllianceInvitations::RejectInvitation(const std::string& allianceId, ServerRequest* request) {
  dtos::alliance::AllianceRejectInvite wish;
  wish.set_id(allianceId);
  directory_->Send(msgtypes::AllianceRejectInvite, std::move(wish), msgtypes::AllianceInviteFailed, request);
}

bool AllianceInvitations::HasInvitationToAlliance(const std::string& allianceId) const {
  return std::ranges::any_of(playerInvitations_, [&](const auto& each) { return each->allianceid() == allianceId; });
}

bool AllianceInvitations::HasPlayerBeenInvited(const std::string& playerId) const {
  return std::ranges::any_of(sentInvitations_, [&](const auto& each) { return each->playerid() == playerId; });
}

void AllianceInvitations::OnInvited(const dtos::alliance::AllianceInvited& invited) {
  std::erase_if(foundPlayers_, [&](const auto& player) { return player->id() == invited.playerid(); });
  RemoveInvitations(&sentInvitations_, &AllianceInvitation::playerid, invited.playerid());
  const auto invitation = std::make_shared<AllianceInvitation>(invited.invitation());
  invitation->set_playerid(invited.playerid());  // the answer may come without the invitation
  sentInvitations_.push_back(invitation);
  AllianceSentInvitesEvent.Raise();
  AllianceInvitedEvent.Raise(true, invited.playerid());
  AllianceSearchPlayerResultsEvent.Raise();
}

void AllianceInvitations::OnInviteFailed(const dtos::alliance::AllianceInviteFailed& failed) {
  Log::Error("OnAllianceInviteFailed {}", ToText(failed.reason()));
  AllianceInvitedEvent.Raise(false, failed.playerid());
}

void AllianceInvitations::OnInviteCancelled(const dtos::alliance::AllianceInviteCancelled& cancelled) {
  RemoveInvitations(&sentInvitations_, &AllianceInvitation::playerid, cancelled.playerid());
  AllianceSentInvitesEvent.Raise();
  AllianceInviteCancelledEvent.Raise(true, cancelled.playerid());
}

void AllianceInvitations::OnCancelInviteFailed(const dtos::alliance::AllianceCancelInviteFailed& failed) {
  AllianceInviteCancelledEvent.Raise(false, failed.playerid());
}

void AllianceInvitations::OnPlayerInvites(const dtos::alliance::AllianceInvitations& invitations) {
  playerInvitations_ = Share(invitations.invites());
  for (const auto& each : playerInvitations_) directory_->NameAlliance(each->allianceid(), each->alliancename());
  AlliancePlayerInvitesEvent.Raise();
  AlliancePlayerInvitationsChangedEvent.Raise();
}

void AllianceInvitations::OnSentInvites(const dtos::alliance::AllianceInvitations& invitations) {
  sentInvitations_ = Share(invitations.invites());
  AllianceSentInvitesEvent.Raise();
}

void AllianceInvitations::OnInviteRejected(const dtos::alliance::AllianceInviteRejected& rejected) {
  RemoveInvitations(&playerInvitations_, &AllianceInvitation::allianceid, rejected.id());
  AllianceInviteRejectedEvent.Raise(rejected.id());
  AlliancePlayerInvitationsChangedEvent.Raise();
}

void AllianceInvitations::OnInformInvited(const dtos::alliance::AllianceInformInvited& notice) {
  if (!notice.has_invitation()) return;
  const AllianceInvitation& invitation = notice.invitation();
  directory_->NameAlliance(invitation.allianceid(), invitation.alliancename());
  RemoveInvitations(&playerInvitations_, &AllianceInvitation::allianceid, invitation.allianceid());
  playerInvitations_.push_back(std::make_shared<AllianceInvitation>(invitation));
  AllianceInformInvitedEvent.Raise(invitation);
  AlliancePlayerInvitationsChangedEvent.Raise();
}

void AllianceInvitations::OnInformInviteCancelled(const dtos::alliance::AllianceInformInviteCancelled& notice) {
  RemoveInvitations(&playerInvitations_, &AllianceInvitation::allianceid, notice.id());
  AllianceInformInvitationCancelledEvent.Raise(notice.id());
  AlliancePlayerInvitationsChangedEvent.Raise();
}

// ---- Searches

void AllianceInvitations::SearchAlliances(const std::string& name, const std::string& location, int32_t requiredScore,
                                          int32_t minMemberCount) {
  dtos::alliancesearch::Search request;
  request.set_query(name);
  if (location != "any") request.set_location(location);
  request.set_minscore(requiredScore);
  request.set_minsize(minMemberCount);
  request.set_maxsize(std::numeric_limits<int32_t>::max());  // an empty request would be for a recommendation
  Search(std::move(request), false);
}

void AllianceInvitations::RequestRecommendedAlliance() { Search({}, true); }

void AllianceInvitations::Search(dtos::alliancesearch::Search request, bool isRecommending) {
  allianceSearch_ = directory_->Connection().SendMsg(msgtypes::AllianceSearch, std::move(request));
  isRecommending_ = isRecommending;
}

bool AllianceInvitations::HasNewRecommendations() const {
  constexpr double JUST_NOW = 10;
  return isRecommending_ && !IsSearchingForAlliances() && Time().RealTime() - foundTime_ < JUST_NOW;
}

void AllianceInvitations::OnAllianceSearched(const dtos::alliancesearch::SearchResult& result) {
  if (IsOutdated(directory_->Connection(), allianceSearch_)) return;
  found_ = Share(result.alliances());
  allianceSearch_.reset();
  foundTime_ = Time().RealTime();
  if (isRecommending_) recommendedAllianceId_ = found_.empty() ? "" : found_[Random().Index(found_.size())]->id();
  AllianceSearchResultsEvent.Raise();
}

void AllianceInvitations::SearchPlayers(const std::string& query) {
  dtos::search::SearchPlayers request;
  request.set_query(query);
  playerSearch_ = directory_->Connection().SendMsg(msgtypes::SearchPlayers, std::move(request));
}

void AllianceInvitations::OnPlayersFound(const dtos::search::SearchPlayersResult& result) {
  if (IsOutdated(directory_->Connection(), playerSearch_)) return;
  foundPlayers_ = Share(result.players());
  for (const auto& player : foundPlayers_) directory_->NamePlayer(player->id(), player->name());
  playerSearch_.reset();
  AllianceSearchPlayerResultsEvent.Raise();
}

}  // namespace game

#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/player/alliances/alliance_directory.h"
#include "schemas/protocol/alliance_search.pb.h"
#include "schemas/protocol/player_search.pb.h"

namespace game {

/// Invitations, and the searches for alliances to join and for players to invite.
class AllianceInvitations {
 public:
  using Invitations = std::vector<Shared<dtos::alliance::AllianceInvitation>>;

  explicit AllianceInvitations(AllianceDirectory* directory);

  // ---- Invitations. The requests are like those of `AllianceMembership`.

  void Invite(const std::string& playerId, ServerRequest* request = nullptr) {
    Send(msgtypes::AllianceInvite, playerId, msgtypes::AllianceInviteFailed, request);
  }
  void CancelInvitation(const std::string& playerId, ServerRequest* request = nullptr) {
    Send(msgtypes::AllianceCancelInvite, playerId, msgtypes::AllianceCancelInviteFailed, request);
  }
  /// It can't be refused.
  void RejectInvitation(const std::string& allianceId, ServerRequest* request = nullptr);

  /// To the player.
  const Invitations& PlayerInvitations() const { return playerInvitations_; }
  bool HasInvitationToAlliance(const std::string& allianceId) const;
  /// From the player's alliance.
  const Invitations& SentInvitations() const { return sentInvitations_; }
  bool HasPlayerBeenInvited(const std::string& playerId) const;

  Signal<> AlliancePlayerInvitationsChangedEvent;  // also after each of the next three
  Signal<> AlliancePlayerInvitesEvent;             // the whole list has arrived
  Signal<const dtos::alliance::AllianceInvitation&> AllianceInformInvitedEvent;
  Signal<const std::string& /*allianceId*/> AllianceInformInvitationCancelledEvent;
  Signal<> AllianceSentInvitesEvent;  // whenever they have changed
  Signal<bool /*success*/, const std::string& /*playerId*/> AllianceInvitedEvent;
  Signal<bool /*success*/, const std::string& /*playerId*/> AllianceInviteCancelledEvent;
  Signal<const std::string& /*allianceId*/> AllianceInviteRejectedEvent;

  // ---- Searches. Without a result so far, the lists are empty.

  /// The location may be "any".
  void SearchAlliances(const std::string& name, const std::string& location, int32_t requiredScore,
                       int32_t minMemberCount);
  /// Looks for alliances that the player can join now, and recommends one of them.
  void RequestRecommendedAlliance();
  /// Whether the results are such alliances, and have just arrived.
  bool HasNewRecommendations() const;
  bool IsSearchingForAlliances() const { return allianceSearch_.has_value(); }
  const std::vector<Shared<dtos::alliancesearch::SearchResultAlliance>>& SearchResults() const { return found_; }
  /// Empty if there is none. Other searches don't change it.
  const std::string& RecommendedAllianceId() const { return recommendedAllianceId_; }
  bool HasRecommendedAlliance() const { return !recommendedAllianceId_.empty(); }

  void SearchPlayers(const std::string& query);
  bool IsSearchingForPlayers() const { return playerSearch_.has_value(); }
  const std::vector<Shared<dtos::search::Player>>& SearchPlayerResults() const { return foundPlayers_; }

  Signal<> AllianceSearchResultsEvent;
  Signal<> AllianceSearchPlayerResultsEvent;

 protected:
  void OnInvited(const dtos::alliance::AllianceInvited& invited);
  void OnInviteFailed(const dtos::alliance::AllianceInviteFailed& failed);
  void OnInviteCancelled(const dtos::alliance::AllianceInviteCancelled& cancelled);
  void OnCancelInviteFailed(const dtos::alliance::AllianceCancelInviteFailed& failed);
  void OnPlayerInvites(const dtos::alliance::AllianceInvitations& invitations);
  void OnSentInvites(const dtos::alliance::AllianceInvitations& invitations);
  void OnInviteRejected(const dtos::alliance::AllianceInviteRejected& rejected);
  void OnInformInvited(const dtos::alliance::AllianceInformInvited& notice);
  void OnInformInviteCancelled(const dtos::alliance::AllianceInformInviteCancelled& notice);
  void OnAllianceSearched(const dtos::alliancesearch::SearchResult& result);
  void OnPlayersFound(const dtos::search::SearchPlayersResult& result);

 private:
  void Send(msgtypes::MsgType kind, const std::string& playerId, msgtypes::MsgType failure, ServerRequest* request);
  void Search(dtos::alliancesearch::Search request, bool isRecommending);

  AllianceDirectory* directory_;
  Invitations playerInvitations_;
  Invitations sentInvitations_;
  std::vector<Shared<dtos::alliancesearch::SearchResultAlliance>> found_;
  std::vector<Shared<dtos::search::Player>> foundPlayers_;
  std::string recommendedAllianceId_;
  bool isRecommending_ = false;  // whether the latest search is for a recommendation
  double foundTime_ = 0;         // when the results arrived, in real time
  // The ids of the messages whose answers are awaited.
  std::optional<int32_t> allianceSearch_;
  std::optional<int32_t> playerSearch_;
};

}  // namespace game

// Who is in which alliance, and what alliances have: settings, invitations and a feed. This only stores; who may do
// what is decided in server/features/alliance*.cc.
#pragma once

#include <optional>
#include <string>

#include "base/utc_time.h"
#include "protocol/alliances.h"
#include "schemas/protocol/alliance_chat.pb.h"
#include "schemas/protocol/alliance_search.pb.h"
#include "schemas/protocol/player_search.pb.h"
#include "server/database.h"

namespace game::server {

/// The database itself allows a player only one alliance, and an alliance only one leader.
class Alliances {
 public:
  static constexpr int64_t MAX_SEARCH_RESULTS = 20;

  static void CreateTables(Database& database);

  Alliances(Database& database, UtcTime now) : database_(database), now_(ToEpochSeconds(now)) {}

  // ---- Alliances and their members

  /// The full record, with the highest roles first. One that doesn't exist (any more) has no members.
  AllianceInfo Get(const std::string& id);
  /// The player's own. It has no id if they are in none.
  AllianceInfo GetOf(const std::string& playerId);

  bool HasPlayer(const std::string& playerId);

  /// Returns its id. It needs a leader in the same transaction.
  std::string Create(const dtos::alliance::AllianceCreate& wish);
  void ChangeSettings(const std::string& id, const dtos::alliance::AllianceChangeSettings& settings);
  void Delete(const std::string& id);

  /// For a player who is in none.
  void AddMember(const std::string& id, const std::string& playerId, AllianceMemberRole role);
  void RemoveMember(const std::string& id, const std::string& playerId);
  void SetRole(const std::string& playerId, AllianceMemberRole role);
  /// Returns false if the player has had the gift for their first alliance before.
  bool TakeGift(const std::string& playerId);

  // ---- Invitations, oldest first

  dtos::alliance::AllianceInvitations GetInvitationsTo(const std::string& playerId);
  dtos::alliance::AllianceInvitations GetInvitationsFrom(const std::string& id);
  /// Nullopt if there is none.
  std::optional<dtos::alliance::AllianceInvitation> FindInvitation(const std::string& id, const std::string& playerId);
  void Invite(const std::string& id, const std::string& playerId);
  /// Returns whether there was one.
  bool RemoveInvitation(const std::string& id, const std::string& playerId);

  // ---- The feed, oldest first

  /// Gives the entry its number and time. The oldest entries make room for it.
  void AddToFeed(const std::string& id, dtos::alliancemessaging::CommsFeedMsg* entry);
  dtos::alliancemessaging::CommsFeedMsgs GetFeed(const std::string& id);

  // ---- Searches

  // Alliances that were active last come first, behind one with just that name. Their scores are missing.

  dtos::alliancesearch::SearchResult Search(const dtos::alliancesearch::Search& wish);
  /// Open ones that have room, and take players of that rating.
  dtos::alliancesearch::SearchResult FindOpen(int32_t rating, int32_t maxMembers);

  /// Players in no alliance whose names begin with the text.
  dtos::search::SearchPlayersResult SearchPlayers(const std::string& text);

 private:
  dtos::alliance::AllianceInvitations GetInvitations(const char* column, const std::string& value);

  Database& database_;
  int64_t now_;
};

}  // namespace game::server

/*
 * Keeps alliances in the database and turns its rows into protocol messages. Membership is in the
 * rows of `players`, while `alliances.size` is a separate count that `AddMember` and
 * `RemoveMember` move, so that searches can filter by it without counting. `AddToFeed` also
 * refreshes `active`, by which `Find` orders the alliances for both of their searches. Methods
 * with several statements open no transaction themselves, so the caller needs one to keep the
 * tables in step. Times come from `now_`, which is fixed at construction.
 */
#include "server/alliances.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <vector>

#include "protocol/player_names.h"
#include "simulation/entities/any_utils.h"

namespace game::server {
namespace {

using dtos::alliance::AllianceInvitation;
using dtos::alliance::AllianceInvitations;
using dtos::alliancemessaging::CommsFeedMsg;
using dtos::alliancemessaging::CommsFeedMsgs;
using dtos::alliancesearch::SearchResult;

/// What a search looks for: the names from `First` to `Last` are those that begin with the text.
struct NameRange {
  // U+10FFFF is the highest code point, so whatever follows the prefix sorts before `Last`: for
  // "Wolf", the range goes from "wolf" past "wolfpack" but ends before "wolg". An empty text gives
  // a range from "" that takes in practically all names.
  explicit NameRange(const std::string& text)
      : First(FoldCase(TrimText(text, true, true, false))), Last(First + "\U0010FFFF") {}

  // Has to be declared before `Last`, whose initial value is made from it.
  std::string First;
  std::string Last;
};

// Expects the columns alliance, alliance name, player and time of creation, in this order. Both
// queries for invitations must keep to it.
AllianceInvitation ReadInvitation(const Database::Row& row) {
  AllianceInvitation invitation;
  invitation.set_allianceid(row.Text(0));
  invitation.set_alliancename(row.Text(1));
  invitation.set_playerid(row.Text(2));
  invitation.set_createdutcepoch(row.Int64(3));
  return invitation;
}

constexpr int64_t NO_LIMIT = std::numeric_limits<int32_t>::max();

// The defaults let everything through, so a search names only the limits that it needs. Both ends
// of a range are included.
struct AllianceFilter {
  std::string_view Location = {};  // anywhere if it is empty
  int64_t MinRating = 0;           // that the alliance asks for
  int64_t MaxRating = NO_LIMIT;
  int64_t MinSize = 0;
  int64_t MaxSize = NO_LIMIT;
  bool IsOpen = false;
};

/// Everybody on the server waits for a search, so it looks only at the first 2,000 alliances in the order of their
/// names if there is a text, and otherwise at the most active ones. One whose whole name is the text is always among
/// them. Both indexes have all that the filter needs, without which this would take twenty times as long.
SearchResult Find(Database& database, const std::string& text, const AllianceFilter& filter) {
  const NameRange names(text);
  const bool hasName = !names.First.empty();
  // The comparison yields 1 or 0, so the alliance with exactly this name comes before those that
  // merely begin with it.
  const std::string_view order = hasName ? "search_name = ?1 DESC, active DESC" : "active DESC";
  // The innermost query takes the candidates from an index, the next one filters them and keeps
  // the best, and the outermost reads the full rows of those few. It has to sort again, because
  // `IN` doesn't preserve an order. An empty ?3 matches any location, and `open >= 0` accepts
  // closed alliances too. Without a text, `?1 < ?2` compares "" with U+10FFFF, which is true for
  // all rows.
  const std::string sql = fmt::format(
      "SELECT id, name, description, size, created, min_rating, active FROM alliances WHERE id IN"
      " (SELECT id FROM (SELECT id, {}active, location, open, min_rating, size FROM alliances WHERE {} LIMIT 2000)"
      " WHERE ?3 IN ('', location) AND min_rating BETWEEN ?4 AND ?5 AND size BETWEEN ?6 AND ?7 AND open >= ?8"
      " ORDER BY {} LIMIT ?9) ORDER BY {}",
      hasName ? "search_name, " : "",
      hasName ? "search_name BETWEEN ?1 AND ?2 ORDER BY search_name" : "?1 < ?2 ORDER BY active DESC", order, order);
  SearchResult result;
  for (const Database::Row& row :
       database.Query(sql, {names.First, names.Last, filter.Location, filter.MinRating, filter.MaxRating,
                            filter.MinSize, filter.MaxSize, int64_t{filter.IsOpen}, Alliances::MAX_SEARCH_RESULTS})) {
    dtos::alliancesearch::SearchResultAlliance* found = result.add_alliances();
    found->set_id(row.Text(0));
    found->set_name(row.Text(1));
    found->set_description(row.Text(2));
    found->set_size(row.Int32(3));
    found->set_created(row.Int64(4));
    found->set_minelo(row.Int32(5));
    found->set_lastactive(row.Int64(6));
  }
  return result;
}

}  // namespace

// The table `players` must exist already, since three of the indexes are on it. The partial unique
// index `leaders` is what makes the database refuse a second member with role 3 in the same
// alliance.
void Alliances::CreateTables(Database& database) {
  // Ids of alliances and of feed entries are never used again, because clients may still know the old ones.
  database.ExecuteScript(
      "CREATE TABLE IF NOT EXISTS alliances (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT, search_name TEXT,"
      " description TEXT, location TEXT, open INTEGER, min_rating INTEGER, badge TEXT, created INTEGER, active INTEGER,"
      " size INTEGER DEFAULT 0);"
      "DROP INDEX IF EXISTS alliances_by_activity; DROP INDEX IF EXISTS alliances_by_name;"  // of earlier builds
      "CREATE INDEX IF NOT EXISTS active_alliances ON alliances (active, location, open, min_rating, size);"
      "CREATE INDEX IF NOT EXISTS named_alliances"
      " ON alliances (search_name, active, location, open, min_rating, size);"
      "CREATE INDEX IF NOT EXISTS players_by_alliance ON players (alliance) WHERE alliance IS NOT NULL;"
      "CREATE UNIQUE INDEX IF NOT EXISTS leaders ON players (alliance) WHERE role = 3;"
      "CREATE INDEX IF NOT EXISTS free_players_by_name ON players (search_name) WHERE alliance IS NULL;"

      "CREATE TABLE IF NOT EXISTS alliance_invitations"
      " (alliance INTEGER, player TEXT, created INTEGER, UNIQUE (alliance, player));"
      "CREATE INDEX IF NOT EXISTS alliance_invitations_by_player ON alliance_invitations (player);"

      "CREATE TABLE IF NOT EXISTS alliance_feed (id INTEGER PRIMARY KEY AUTOINCREMENT, alliance INTEGER, entry BLOB);"
      "CREATE INDEX IF NOT EXISTS alliance_feed_by_alliance ON alliance_feed (alliance);"

      "CREATE TABLE IF NOT EXISTS alliance_notices (player TEXT PRIMARY KEY, kind INTEGER, notice BLOB)");
}

// ---- Alliances and their members

AllianceInfo Alliances::Get(const std::string& id) {
  AllianceInfo info;
  info.set_id(id);
  info.set_fullinfo(true);
  const auto row = database_.Find(
      "SELECT id, name, description, location, open, min_rating, badge, created FROM alliances WHERE id = ?", {id});
  // Without a row, the answer still carries the requested id, but no name, members or size.
  if (!row) return info;
  info.set_id(row->Text(0));  // "07" finds alliance 7
  info.set_name(row->Text(1));
  info.set_description(row->Text(2));
  info.set_location(row->Text(3));
  info.set_open(row->Int64(4) != 0);
  info.set_minelo(row->Int32(5));
  info.set_badge(row->Text(6));
  info.set_created(row->Int64(7));
  // Summed in 64 bits and capped at the end: two members with 2,000,000,000 each would give
  // 4,000,000,000, which is sent as 2,147,483,647 instead of overflowing.
  int64_t score = 0;
  for (const Database::Row& each : database_.Query("SELECT id, name, joined, role, rating FROM players"
                                                   " WHERE alliance = ? ORDER BY role DESC, joined, id",
                                                   {id})) {
    AllianceMember* member = info.add_members();
    member->set_id(each.Text(0));
    member->set_name(EncodePlayerName(each.Text(1)));
    member->set_joined(each.Int64(2));
    member->set_role(static_cast<AllianceMemberRole>(each.Int32(3)));
    member->set_elo(each.Int32(4));
    score += member->elo();
  }
  // Counted from the members just read, not taken from the column `size` that the searches use.
  info.set_size(info.members_size());
  info.set_score(static_cast<int32_t>(std::min<int64_t>(score, std::numeric_limits<int32_t>::max())));
  return info;
}

// An unknown player and one without an alliance give the same result, an empty record.
AllianceInfo Alliances::GetOf(const std::string& playerId) {
  const auto row = database_.Find("SELECT alliance FROM players WHERE id = ?", {playerId});
  return row && !row->Text(0).empty() ? Get(row->Text(0)) : AllianceInfo();
}

bool Alliances::HasPlayer(const std::string& playerId) {
  return database_.Find("SELECT id FROM players WHERE id = ?", {playerId}).has_value();
}

// `created` and `active` both start as the present time, so a new alliance ranks among the active
// ones. `size` keeps its default of 0 until `AddMember` brings in the leader and makes it 1.
std::string Alliances::Create(const dtos::alliance::AllianceCreate& wish) {
  return database_
      .Find(
          "INSERT INTO alliances (name, search_name, description, location, open, min_rating, badge, created, active)"
          " VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?8) RETURNING id",
          {wish.name(), FoldCase(wish.name()), wish.description(), wish.location(), int64_t{wish.open()}, wish.minelo(),
           wish.badge(), now_})
      ->Text(0);
}

// Leaves the name alone. Code that changed it would have to update `search_name` as well, or
// searches would still go by the old one.
void Alliances::ChangeSettings(const std::string& id, const dtos::alliance::AllianceChangeSettings& settings) {
  database_.Execute(
      "UPDATE alliances SET description = ?, location = ?, open = ?, min_rating = ?, badge = ? WHERE id = ?",
      {settings.description(), settings.location(), int64_t{settings.open()}, settings.minelo(), settings.badge(), id});
}

// Doesn't touch `players`. Members have to be taken out with `RemoveMember` in the same
// transaction, or their rows would go on naming an alliance that is gone.
void Alliances::Delete(const std::string& id) {
  database_.Execute("DELETE FROM alliances WHERE id = ?", {id});
  database_.Execute("DELETE FROM alliance_invitations WHERE alliance = ?", {id});
  database_.Execute("DELETE FROM alliance_feed WHERE alliance = ?", {id});
}

// Checks nothing: the count goes up even if the player doesn't exist, and if they were in another
// alliance, its count would stay too high. The caller has to rule out both.
void Alliances::AddMember(const std::string& id, const std::string& playerId, AllianceMemberRole role) {
  database_.Execute("UPDATE players SET alliance = ?, role = ?, joined = ? WHERE id = ?", {id, role, now_, playerId});
  database_.Execute("UPDATE alliances SET size = size + 1 WHERE id = ?", {id});
}

// `id` must be the alliance that the player is in. The first statement doesn't compare it, so with
// a wrong one, the player would leave their own alliance and another one would be counted down.
void Alliances::RemoveMember(const std::string& id, const std::string& playerId) {
  database_.Execute("UPDATE players SET alliance = NULL, role = NULL WHERE id = ?", {playerId});
  database_.Execute("UPDATE alliances SET size = size - 1 WHERE id = ?", {id});
}

// To pass on the leadership, demote the old leader first. In the other order there would be two
// for a moment, which the index `leaders` rejects.
void Alliances::SetRole(const std::string& playerId, AllianceMemberRole role) {
  database_.Execute("UPDATE players SET role = ? WHERE id = ?", {role, playerId});
}

bool Alliances::TakeGift(const std::string& playerId) {
  // Tests and sets the mark in one statement. The first call changes one row and returns true;
  // later ones match no row and return false, as does a call for an unknown player.
  return database_.Execute("UPDATE players SET had_gift = 1 WHERE id = ? AND NOT had_gift", {playerId}) > 0;
}

// ---- Invitations

AllianceInvitations Alliances::GetInvitations(const char* column, const std::string& value) {
  // The name of a column can't be a bound parameter, so it becomes part of the SQL text. Pass only
  // literals, as the two callers do. Row ids grow with each insertion, which gives the order from
  // old to new.
  AllianceInvitations invitations;
  for (const Database::Row& row :
       database_.Query(fmt::format("SELECT alliance, name, player, i.created FROM alliance_invitations i JOIN alliances"
                                   " ON id = alliance WHERE {} = ? ORDER BY i.rowid",
                                   column),
                       {value})) {
    *invitations.add_invites() = ReadInvitation(row);
  }
  return invitations;
}

AllianceInvitations Alliances::GetInvitationsTo(const std::string& playerId) {
  return GetInvitations("player", playerId);
}

AllianceInvitations Alliances::GetInvitationsFrom(const std::string& id) { return GetInvitations("alliance", id); }

std::optional<AllianceInvitation> Alliances::FindInvitation(const std::string& id, const std::string& playerId) {
  const auto row = database_.Find(
      "SELECT alliance, name, player, i.created FROM alliance_invitations i JOIN alliances ON id = alliance"
      " WHERE alliance = ? AND player = ?",
      {id, playerId});
  return row ? std::optional(ReadInvitation(*row)) : std::nullopt;
}

void Alliances::Invite(const std::string& id, const std::string& playerId) {
  // A second invitation of the same player to the same alliance would violate the table's UNIQUE
  // constraint, so look with `FindInvitation` first.
  database_.Execute("INSERT INTO alliance_invitations VALUES (?, ?, ?)", {id, playerId, now_});
}

bool Alliances::RemoveInvitation(const std::string& id, const std::string& playerId) {
  return database_.Execute("DELETE FROM alliance_invitations WHERE alliance = ? AND player = ?", {id, playerId}) > 0;
}

// ---- The feed

void Alliances::AddToFeed(const std::string& id, CommsFeedMsg* entry) {
  // Set before the entry is serialized, so that the stored bytes contain the time.
  entry->set_utcepoch(now_);
  const auto row = database_.Find("INSERT INTO alliance_feed (alliance, entry) VALUES (?, ?) RETURNING id",
                                  {id, Database::Blob{ProtoUtils::ToBytes(*entry)}});
  // Known only after the insertion, so the stored bytes lack this number. It is set here for the
  // caller, who can send the entry on.
  entry->set_id(row->Int64(0));
  // The subquery skips the newest entries up to the limit and finds the next older one; that one
  // and all before it go. If the limit were 3, entries 5 to 8 would lose 5. With no more entries
  // than the limit, it yields NULL, and nothing is deleted.
  database_.Execute(
      "DELETE FROM alliance_feed WHERE alliance = ?1 AND id <="
      " (SELECT id FROM alliance_feed WHERE alliance = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2)",
      {id, int64_t{MAX_ALLIANCE_FEED_ENTRIES}});
  database_.Execute("UPDATE alliances SET active = ? WHERE id = ?", {now_, id});
}

CommsFeedMsgs Alliances::GetFeed(const std::string& id) {
  CommsFeedMsgs feed;
  for (const Database::Row& row :
       database_.Query("SELECT id, entry FROM alliance_feed WHERE alliance = ? ORDER BY id", {id})) {
    CommsFeedMsg* entry = feed.add_msgs();
    ProtoUtils::Parse(row.Text(1), entry);
    // Comes from the column, as the bytes were stored before the number existed.
    entry->set_id(row.Int64(0));
  }
  return feed;
}

// ---- Searches

SearchResult Alliances::Search(const dtos::alliancesearch::Search& wish) {
  // `minscore` is compared with the rating that an alliance asks for, not with the sum of its
  // members' ratings. A `maxsize` of 0 means no limit.
  return Find(database_, wish.query(),
              {.Location = wish.location(),
               .MinRating = wish.minscore(),
               .MinSize = wish.minsize(),
               .MaxSize = wish.maxsize() > 0 ? wish.maxsize() : NO_LIMIT,
               .IsOpen = wish.open()});
}

SearchResult Alliances::FindOpen(int32_t rating, int32_t maxMembers) {
  // The size limit is inclusive, hence the subtraction: if 50 members are allowed, alliances with
  // up to 49 have room. A player with a rating of 1,200 gets those that ask for 1,200 or less.
  return Find(database_, "", {.MaxRating = rating, .MaxSize = maxMembers - 1, .IsOpen = true});
}

dtos::search::SearchPlayersResult Alliances::SearchPlayers(const std::string& text) {
  // Unlike in `Find`, the results are in the order of the names, so the index
  // `free_players_by_name` yields them sorted and the query can stop at the limit.
  const NameRange names(text);
  dtos::search::SearchPlayersResult result;
  for (const Database::Row& row : database_.Query("SELECT id, name, rating FROM players WHERE alliance IS NULL"
                                                  " AND search_name BETWEEN ? AND ? ORDER BY search_name LIMIT ?",
                                                  {names.First, names.Last, MAX_SEARCH_RESULTS})) {
    dtos::search::Player* player = result.add_players();
    player->set_id(row.Text(0));
    player->set_name(row.Text(1));
    player->set_elo(row.Int32(2));
  }
  return result;
}

}  // namespace game::server

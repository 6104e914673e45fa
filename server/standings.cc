/*
 * Keeps each player's rating and arena on the account, and league membership in two SQL tables
 * that are tied together by league id. CountMatch enters a player into a league and marks the
 * membership as played, and ChangeRating then copies each new rating into it. Nothing runs when a
 * season ends: the queries compare `ends` with the time given at construction, so the same row
 * turns from running to claimable as that time passes. GetPlayerData lists both kinds, GetLeague
 * ranks the members, and Claim takes an ended league off the list.
 */
#include "server/standings.h"

#include <algorithm>
#include <cmath>

#include "server/story_progress.h"

namespace game::server {
namespace {

/// The highest arena whose minimum the rating reaches, or else the lowest.
const core::Arena& GetArenaForRating(int32_t rating, const core::CampaignLibrary& library) {
  // Needs at least one arena in the library, but in no particular order. Starting from the lowest
  // gives a rating below every minimum a result too.
  const core::Arena* best = &*std::ranges::min_element(library.pvparenas(), {}, &core::Arena::minimumplayerrating);
  for (const core::Arena& arena : library.pvparenas()) {
    const int32_t minimum = arena.minimumplayerrating();
    // With minimums of 0, 300 and 600, a rating of 450 moves on from 0 to 300 and stops there,
    // because 600 is out of reach. If two arenas share a minimum, the strict comparison keeps the
    // one listed first.
    if (minimum <= rating && minimum > best->minimumplayerrating()) best = &arena;
  }
  return *best;
}

}  // namespace

// The stored id takes precedence over the rating. This lets a player stay in an arena whose
// minimum they have dropped below, until ChangeRating moves them.
const core::Arena& GetArena(const Account& account, const core::CampaignLibrary& library) {
  const auto found = std::ranges::find(library.pvparenas(), account.arena(), &core::Arena::id);
  return found != library.pvparenas().end() ? *found : GetArenaForRating(account.rating(), library);
}

int32_t GetRatingStake(int32_t winnerRating, int32_t loserRating, int32_t maxChange) {
  // Elo's formula: a lead of 400 points makes a win ten times as likely as a loss.
  const double chanceOfLoss = 1 / (1 + std::pow(10.0, (static_cast<double>(winnerRating) - loserRating) / 400));
  // With a maximum of 32, equal ratings give a chance of 0.5 and a stake of 16. A winner who was
  // 400 ahead gets 32 / 11, rounded to 3, and one who was 400 behind gets 29. The lower bound of 1
  // makes even the most expected win count.
  return std::max(1, static_cast<int32_t>(std::lround(maxChange * chanceOfLoss)));
}

void Standings::CreateTables(Database& database) {
  database.ExecuteScript(
      "CREATE TABLE IF NOT EXISTS leagues (id INTEGER PRIMARY KEY, season INTEGER, ends INTEGER, arena INTEGER);"
      "CREATE INDEX IF NOT EXISTS leagues_by_end ON leagues (ends, arena);"
      "CREATE TABLE IF NOT EXISTS league_members"
      " (league INTEGER, player TEXT, rating INTEGER, claimed INTEGER DEFAULT 0, UNIQUE (league, player));"
      "CREATE INDEX IF NOT EXISTS league_members_by_player ON league_members (player)");
  // Earlier builds didn't keep it, so their members count as having played.
  if (!database.Find("SELECT 1 FROM pragma_table_info('league_members') WHERE name = 'played'")) {
    // A newly created table gets the column here as well, since the statement above leaves it out.
    // The default of 1 is meant for existing rows, so JoinLeague has to write 0 itself.
    database.ExecuteScript("ALTER TABLE league_members ADD COLUMN played INTEGER DEFAULT 1");
  }
}

// The time is fixed for the life of the object, so a league can't end between two of its queries.
Standings::Standings(Database& database, const GameData& data, UtcTime now)
    : database_(database), data_(data), now_(now) {
  // After a clock that was ahead has been put right, the season mustn't go on until then.
  database_.Execute("UPDATE leagues SET ends = ?1 WHERE ends > ?1", {GetEndOfSeason()});
}

int32_t Standings::ChangeRating(Account& account, int32_t change) {
  // Read before the rating changes, because GetArena falls back on the rating if the stored id is
  // unknown.
  const core::Arena& current = GetArena(account, data_.campaigns);
  // A change of -25 at a rating of 10 becomes -10, which is also what the caller gets back.
  change = std::max(change, -account.rating());
  account.set_rating(account.rating() + change);
  const core::Arena& reached = GetArenaForRating(account.rating(), data_.campaigns);
  // Promotion happens as soon as a higher minimum is reached, but demotion waits for a separate
  // threshold, so that players near a border don't switch after every match. In an arena with a
  // minimum of 300 and a demotion rating of 250, a player at 270 stays, while one at 240 moves to
  // the arena that 240 reaches.
  const bool moves = reached.minimumplayerrating() > current.minimumplayerrating() ||
                     account.rating() < current.demotionplayerrating();
  account.set_arena(moves ? reached.id() : current.id());
  // Ended leagues keep the ratings that they ended with.
  database_.Execute(
      "UPDATE league_members SET rating = ? WHERE player = ? AND (SELECT ends FROM leagues WHERE id = league) > ?",
      {account.rating(), account.id(), Seconds()});
  return change;
}

dtos::league::Player Standings::GetPlayerData(const Account& account) {
  dtos::league::Player player;
  player.set_elo(account.rating());
  player.set_arena(GetArena(account, data_.campaigns).id());
  for (const Database::Row& row : database_.Query("SELECT id, ends FROM league_members JOIN leagues ON id = league "
                                                  "WHERE player = ? AND NOT claimed ORDER BY id",
                                                  {account.id()})) {
    // A league that ends at this very second counts as ended, which matches the condition in
    // Claim.
    if (row.Int64(1) > Seconds()) {
      player.set_league(row.Text(0));
    } else {
      player.add_claimableleagues(row.Text(0));
    }
  }
  return player;
}

void Standings::JoinLeague(const Account& account) {
  const dtos::league::Player player = GetPlayerData(account);
  // Only a running league fills this field, so ended leagues with unclaimed rewards don't keep the
  // player from joining the next one.
  if (!player.league().empty() || !HasUnlockedRankedPlay(account, data_.campaigns)) return;
  database_.Execute("INSERT INTO league_members (league, player, rating, played) VALUES (?, ?, ?, 0)",
                    {FindOrCreateLeague(player.arena()), account.id(), account.rating()});
}

// Joining comes first so that the update finds a row to mark. For a player who hasn't unlocked
// ranked play there is none, and nothing changes.
void Standings::CountMatch(const Account& account) {
  JoinLeague(account);
  database_.Execute(
      "UPDATE league_members SET played = 1 WHERE player = ? AND (SELECT ends FROM leagues WHERE id = league) > ?",
      {account.id(), Seconds()});
}

int64_t Standings::FindOrCreateLeague(int32_t arenaId) {
  const core::LeagueSettings& settings = data_.economy.leagues();
  // Leagues fill up one after another, so only the newest can have room.
  const auto newest = database_.Find(
      "SELECT id, (SELECT COUNT(*) FROM league_members WHERE league = id) FROM leagues"
      " WHERE ends > ? AND arena = ? ORDER BY id DESC LIMIT 1",
      {Seconds(), arenaId});
  // With room for 50 members, the player who finds 50 there gets a new league below.
  if (newest && newest->Int32(1) < settings.maxmembers()) return newest->Int64(0);

  // Looks across all arenas, unlike the query above, because leagues of different arenas share
  // their season and its end.
  const auto latest = database_.Find("SELECT season, ends FROM leagues ORDER BY id DESC LIMIT 1");
  const bool isRunning = latest && latest->Int64(1) > Seconds();
  // The first league ever gets season 1. If the latest one belongs to season 4, a new league joins
  // season 4 and takes over its end while that is running, or else opens season 5 with a full
  // duration.
  const int64_t season = (latest ? latest->Int64(0) : 0) + (isRunning ? 0 : 1);
  const int64_t ends = isRunning ? latest->Int64(1) : GetEndOfSeason();
  return database_
      .Find("INSERT INTO leagues (season, ends, arena) VALUES (?, ?, ?) RETURNING id", {season, ends, arenaId})
      ->Int64(0);
}

std::optional<dtos::league::League> Standings::GetLeague(const std::string& leagueId, const std::string& playerId) {
  // The join with the members makes an unknown league and a league without this player look the
  // same: no row.
  const auto row = database_.Find(
      "SELECT id, season, ends FROM leagues JOIN league_members ON league = id WHERE id = ? AND player = ?",
      {leagueId, playerId});
  if (!row) return std::nullopt;
  dtos::league::League league;
  league.set_id(row->Text(0));
  league.set_counter(row->Int32(1));
  // Rounded up, so that the league has ended here when the client's countdown does.
  league.set_secondsuntilend(std::max<int64_t>(0, row->Int64(2) - Seconds()));
  *league.mutable_rewards() = data_.economy.leagues().rewards();
  const bool hasEnded = league.secondsuntilend() == 0;
  // Members with equal ratings keep the order in which they joined.
  for (const Database::Row& each : database_.Query("SELECT player, name, rating, played FROM league_members"
                                                   " JOIN accounts ON accounts.id = player WHERE league = ?"
                                                   " ORDER BY played DESC, rating DESC, league_members.rowid",
                                                   {row->Int64(0)})) {
    dtos::league::LeagueMember* member = league.add_members();
    member->set_playerid(each.Text(0));
    member->set_nic(each.Text(1));
    member->set_elo(each.Int32(2));
    // The member has already been added, so the size is their position counted from 1. Those who
    // haven't played sort last, so leaving out their ranks after the end makes no gaps in the
    // others'.
    if (!hasEnded || each.Int32(3) != 0) member->set_rank(league.members_size());
  }
  return league;
}

int32_t Standings::GetArenaId(const std::string& leagueId) {
  return database_.Find("SELECT arena FROM leagues WHERE id = ?", {leagueId})->Int32(0);
}

// The conditions and the change are one statement, and the number of changed rows tells whether
// this call made the claim. A repeated call changes no row, so a reward that depends on the result
// is given once.
bool Standings::Claim(const std::string& leagueId, const std::string& playerId) {
  return database_.Execute(
             "UPDATE league_members SET claimed = 1 WHERE league = ? AND player = ? AND NOT claimed"
             " AND (SELECT ends FROM leagues WHERE id = league) <= ?",
             {leagueId, playerId, Seconds()}) > 0;
}

}  // namespace game::server

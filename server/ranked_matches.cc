#include "server/ranked_matches.h"

#include <fmt/format.h>

#include <algorithm>
#include <exception>
#include <utility>

#include "base/files.h"
#include "base/log.h"
#include "server/game_server.h"
#include "server/match_relay.h"
#include "server/player_keys.h"
#include "server/referee.h"
#include "server/standings.h"
#include "simulation/entities/any_utils.h"

namespace game::server {
namespace {

/// How long to wait for a record after the relay has closed a match. Later ones are still paid.
constexpr std::chrono::seconds RECORD_WAIT(5);

/// A first absence may be a broken link, so it costs little. Each further one costs three times as much.
constexpr std::chrono::seconds FIRST_ABSENCE_WAIT(5);
constexpr std::chrono::seconds MAX_ABSENCE_WAIT(300);
/// An opponent who comes at the last moment and then doesn't get ready costs as much time as two who never come.
constexpr std::chrono::seconds LONG_LET_DOWN(45);
/// Absences are forgotten after a match that was played, or after this time.
constexpr std::chrono::hours ABSENCE_MEMORY(1);

bool HasSeat(const RankedMatch& match, const std::string& playerId) {
  return std::ranges::any_of(match.Ticket().seats(),
                             [&](const Seat& seat) { return seat.player().playerid() == playerId; });
}

bool HasWon(const RankedResult& judged, const core::ZozizPlayer& player) {
  return judged.result().winningfaction() == GetPlayerNumber(judged.match(), player.playerid());
}

int32_t GetRatingChange(const RankedResult& judged, const core::ZozizPlayer& player, int32_t maxChange, bool isPaid) {
  const auto& players = judged.match().players();
  const auto isOther = [&](const core::ZozizPlayer& each) { return each.playerid() != player.playerid(); };
  const auto other = std::ranges::find_if(players, isOther);
  // Clients take a draw as no change, without waiting to be told.
  if (other == players.end() || judged.result().winningfaction() < 0 || judged.wascheated()) return 0;
  if (!HasWon(judged, player)) return -GetRatingStake(other->playerelo(), player.playerelo(), maxChange);
  return isPaid ? GetRatingStake(player.playerelo(), other->playerelo(), maxChange) : 0;
}

/// Each arena has a free key and bonus keys of its own. It has others in the store as well, but a client that is just
/// buying something would take the catalogue for a refusal. The next login or refused purchase brings that.
void AnswerKeysOfArena(Request& request) {
  AnswerForges(request);
  AnswerBonusKeys(request);
}

}  // namespace

RankedMatches::RankedMatches(GameServer& server) : server_(server) {
  server_.Db().ExecuteScript("CREATE TABLE IF NOT EXISTS rated_matches (number INTEGER PRIMARY KEY)");
  lastNumber_ = server_.Db().Find("SELECT MAX(number) FROM rated_matches")->Int64(0);
  std::filesystem::create_directories(server_.Settings().MatchFolder);
  for (const std::filesystem::path& file : ListFiles(server_.Settings().MatchFolder)) TakeUp(file);
}

// Padded, so that the files are listed in the order of the numbers.
std::filesystem::path RankedMatches::GetFile(int64_t number) const {
  return server_.Settings().MatchFolder / fmt::format("{:012}", number);
}

void RankedMatches::TakeUp(const std::filesystem::path& file) {
  try {
    StoredMatch stored;
    ProtoUtils::Parse(ReadFile(file), &stored);
    lastNumber_ = std::max(lastNumber_, stored.ticket().number());
    if (stored.dataversion() != server_.Battles().Version()) throw std::runtime_error("The game data has changed");
    if (!IsRated(stored.ticket().number())) return Add(std::make_shared<RankedMatch>(std::move(stored), file));
  } catch (const std::exception& error) {
    Log::Warning("[RankedMatches] The match in {} is lost: {}", file.string(), error.what());
  }
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
}

void RankedMatches::Add(std::shared_ptr<RankedMatch> match) {
  matches_.emplace_back(match, server_.SteadyNow());
  server_.Relay().Open(std::move(match));
}

size_t RankedMatches::CountFor(const std::string& playerId) const {
  return static_cast<size_t>(std::ranges::count_if(matches_, [&](const Entry& each) {
    return HasSeat(*each.Match, playerId) && !IsRated(each.Match->Ticket().number());
  }));
}

size_t RankedMatches::CountFrom(const std::string& address) const {
  return static_cast<size_t>(std::ranges::count_if(matches_, [&](const Entry& each) {
    return std::ranges::count(each.Match->Ticket().seats(), address, &Seat::address) > 0;
  }));
}

std::shared_ptr<const RankedMatch> RankedMatches::Open(MatchTicket ticket) {
  ticket.set_number(++lastNumber_);
  const auto match = std::make_shared<RankedMatch>(std::move(ticket), GetFile(lastNumber_));
  Add(match);
  return match;
}

std::shared_ptr<const RankedMatch> RankedMatches::FindLatest(const std::string& playerId) const {
  for (auto entry = matches_.rbegin(); entry != matches_.rend(); ++entry) {
    if (HasSeat(*entry->Match, playerId)) return entry->Match;
  }
  return nullptr;
}

void RankedMatches::LeaveUnstarted(const std::string& playerId) {
  for (const Entry& each : matches_) {
    if (HasSeat(*each.Match, playerId) && !each.Match->HasStarted() && each.Match->GetAbsentees().empty()) {
      each.Match->AddAbsentee(playerId);
    }
  }
}

std::unordered_set<std::string> RankedMatches::GetHeldBack() const {
  std::unordered_set<std::string> players;
  for (const Entry& each : matches_) {
    if (each.Match->HasStarted()) continue;
    for (const Seat& seat : each.Match->Ticket().seats()) players.insert(seat.player().playerid());
  }
  for (const auto& [playerId, absences] : absences_) {
    if (server_.SteadyNow() < absences.WaitsUntil) players.insert(playerId);
  }
  return players;
}

bool RankedMatches::TakeLetDowns(const std::string& playerId) {
  const auto found = letDowns_.find(playerId);
  if (found == letDowns_.end() || found->second < 2) return false;
  letDowns_.erase(found);
  return true;
}

void RankedMatches::CountAbsence(const std::string& playerId) {
  const UtcTime now = server_.SteadyNow();
  std::erase_if(absences_, [&](const auto& entry) { return now - entry.second.WaitsUntil > ABSENCE_MEMORY; });
  Absences& absences = absences_[playerId];
  std::chrono::seconds wait = FIRST_ABSENCE_WAIT;
  for (int32_t i = 0; i < absences.Count && wait < MAX_ABSENCE_WAIT; ++i) wait *= 3;
  ++absences.Count;
  absences.WaitsUntil = now + std::min(wait, MAX_ABSENCE_WAIT);
}

bool RankedMatches::WasTooShort(const RankedResult& judged) const {
  // Two accounts of one player could leave at once, and let the server play the rest in no time.
  core::MatchResult played = judged.result();
  played.set_frame(played.frame() - judged.framesalone());
  return GetDuration(played, server_.Data().game) < server_.Settings().ShortestPaidMatch;
}

RankedMatches::NewStandings RankedMatches::Rate(Transaction& transaction, const RankedResult& judged) {
  if (transaction.Db().Execute("INSERT OR IGNORE INTO rated_matches VALUES (?)", {judged.number()}) == 0) return {};
  Standings standings(transaction.Db(), server_.Data(), server_.Now());
  const bool wasTooShort = WasTooShort(judged);
  const bool isPaid = !wasTooShort && !judged.hadidlebot();
  const bool isDuel = std::ranges::none_of(judged.match().players(), &core::ZozizPlayer::isbot);
  NewStandings changed;
  for (const core::ZozizPlayer& player : judged.match().players()) {
    if (player.isbot()) continue;
    Account& account = transaction.GetAccount(player.playerid());
    const int32_t arena = account.arena();
    const int32_t stake = GetRatingChange(judged, player, server_.Data().economy.maxratingchange(), isPaid);
    // To give up at once is no better for the opponent than to stay away.
    if (!wasTooShort) {
      absences_.erase(account.id());
    } else if (isDuel && stake < 0) {
      CountAbsence(account.id());
    }
    const int32_t change = standings.ChangeRating(account, stake);
    // The answers to a record have them too, but who has left the match sends none.
    if (account.arena() != arena) server_.Tell(account.id(), AnswerKeysOfArena);
    changed.emplace_back(account.id(), standings.GetPlayerData(account));
    // An abandoned match may be rated after the player's next one.
    if (judged.number() < account.lastrankedmatch().number()) continue;
    *account.mutable_lastrankedmatch() = judged;
    account.mutable_lastrankedmatch()->set_ratingchange(change);
  }
  return changed;
}

void RankedMatches::Tick() {
  const UtcTime now = server_.SteadyNow();
  for (auto next = matches_.begin(); next != matches_.end();) {
    Entry& entry = *next++;
    if (!entry.IsCounted && entry.Match->HasStarted()) {
      entry.IsCounted = true;  // also if that fails for good, or no later match would have its turn any more
      try {
        CountForSeason(*entry.Match);
      } catch (const DatabaseError&) {
        entry.IsCounted = false;  // the disk is full, and the next tick tries again
      }
    }
    if (entry.IsBeingJudged || !entry.Match->IsClosed()) continue;
    if (!entry.ClosedAt) entry.ClosedAt = now;
    const std::shared_ptr<RankedMatch> match = entry.Match;
    if (!match->HasStarted() || IsRated(match->Ticket().number())) {
      Finish(match, std::nullopt);
    } else if (now - *entry.ClosedAt >= RECORD_WAIT) {
      entry.IsBeingJudged = true;
      JudgeInBackground(match);
    }
  }
}

bool RankedMatches::IsRated(int64_t number) const {
  return server_.Db().Find("SELECT 1 FROM rated_matches WHERE number = ?", {number}).has_value();
}

void RankedMatches::CountForSeason(const RankedMatch& match) {
  Transaction transaction(server_.Db());
  Standings standings(transaction.Db(), server_.Data(), server_.Now());
  for (const Seat& seat : match.Ticket().seats()) {
    standings.CountMatch(transaction.GetAccount(seat.player().playerid()));
  }
  transaction.Commit();
}

void RankedMatches::JudgeInBackground(const std::shared_ptr<RankedMatch>& match) {
  server_.Executor().Run("", [this, match, &data = server_.Battles()] {
    std::optional<RankedResult> judged;
    try {
      judged = Referee(data, {}).JudgeRankedMatch(*match);
    } catch (const std::exception& error) {
      Log::Error("[RankedMatches] Match {} stays unrated: {}", match->Ticket().id(), error.what());
    }
    return [this, match, judged] { Finish(match, judged); };
  });
}

void RankedMatches::Finish(const std::shared_ptr<RankedMatch>& match, const std::optional<RankedResult>& judged) {
  const auto entry = std::ranges::find(matches_, match, &Entry::Match);
  if (match->HasStarted()) {
    for (const Seat& seat : match->Ticket().seats()) letDowns_.erase(seat.player().playerid());
    try {
      Transaction transaction(server_.Db());
      const NewStandings changed = judged ? Rate(transaction, *judged) : NewStandings();
      transaction.Commit();
      for (const auto& [playerId, standing] : changed) server_.Push(playerId, msgtypes::LeaguePlayerData, standing);
    } catch (const DatabaseError& error) {
      Log::Warning("[RankedMatches] Match {} can't be rated yet: {}", match->Ticket().id(), error.what());
      entry->ClosedAt = server_.SteadyNow();
      entry->IsBeingJudged = false;
      return;
    } catch (const std::exception& error) {
      Log::Error("[RankedMatches] Finishing match {} failed: {}", match->Ticket().id(), error.what());
    }
    std::error_code ignored;
    std::filesystem::remove(GetFile(match->Ticket().number()), ignored);
  } else {
    const std::vector<std::string> absentees = match->GetAbsentees();
    for (const Seat& seat : match->Ticket().seats()) {
      const std::string& playerId = seat.player().playerid();
      if (std::ranges::count(absentees, playerId) > 0) {
        CountAbsence(playerId);
      } else {
        letDowns_[playerId] += server_.SteadyNow() - entry->OpenedAt >= LONG_LET_DOWN ? 2 : 1;
      }
    }
  }
  matches_.erase(entry);
}

}  // namespace game::server

// Finds out how a submitted match really ended, and pays the winner.
#include <algorithm>
#include <memory>
#include <optional>
#include <utility>

#include "protocol/relayed_match.h"
#include "server/game_server.h"
#include "server/inventory.h"
#include "server/loot.h"
#include "server/played_siege.h"
#include "server/player_keys.h"
#include "server/referee.h"
#include "server/standings.h"
#include "server/store.h"
#include "server/story_progress.h"

namespace game::server {
namespace {

using dtos::validation::GameValidated;
using dtos::validation::ValidateGame;

/// What the referee's thread works with.
struct Submission {
  std::string Body;
  UtcTime Received;
  UtcTime ReceivedByPace;  // the same moment, on a clock that nobody sets while the server runs
  std::string ConfigurationVersion;
  std::shared_ptr<const EventCalendar> Events;
  Account Player;
  std::shared_ptr<const RankedMatch> LatestMatch;  // null if the player has no match that is still open
};

GameValidated MakeVerdict(const ValidateGame& submitted, const core::MatchResult& result) {
  GameValidated verdict;
  verdict.set_id(submitted.match().matchid());
  verdict.set_zozizdataid(submitted.match().zozizdataid());
  verdict.set_player(submitted.player());
  *verdict.mutable_result() = result;
  verdict.set_clientandserverresultsequal(AreEqual(result, submitted.clientresult()));
  verdict.set_haswon(result.winningfaction() == GetPlayerNumber(submitted.match(), submitted.player()));
  verdict.set_isdraw(result.winningfaction() < 0 && submitted.match().players_size() > 1);
  return verdict;
}

// ---- Paying, on the server's thread

bool WasPaid(Request& request, const GameValidated& verdict) {
  return request.Db()
      .Find("SELECT 1 FROM paid_matches WHERE player = ? AND battle = ? AND seed = ?",
            {verdict.player(), verdict.zozizdataid(), verdict.id()})
      .has_value();
}

/// The client waits for a reward after every win, so one that pays nothing, or was paid before, gets an empty one.
void AnswerEmptyReward(Request& request, dtos::inventory::PlayReward nothing = {}) {
  nothing.set_replay(true);
  request.Answer(msgtypes::PlayReward, nothing);
}

/// The `PlayReward` ends the client's wait, so it comes last.
void Pay(Request& request, const GameValidated& verdict, const core::RewardData& rewards,
         dtos::inventory::ForgeType forgeType) {
  request.Db().Execute("INSERT INTO paid_matches VALUES (?, ?, ?)",
                       {verdict.player(), verdict.zozizdataid(), verdict.id()});
  const Loot::MatchReward reward =
      Loot(request.Server().Battles(), request.Server().Dice(), request.Player()).GrantMatchReward(rewards, forgeType);
  CountWin(request.Player(), request.Server().Data(),
           forgeType == dtos::inventory::PvP ? dtos::inventory::Progress_PvP : dtos::inventory::Progress_PvE);
  AnswerWalletAndUnits(request);
  AnswerForges(request);
  AnswerBonusKeys(request);
  if (reward.OpenedKey) request.Answer(msgtypes::GachaReward, *reward.OpenedKey);
  request.Answer(msgtypes::PlayReward, reward.Play);
}

/// Making a record takes no time, but playing a siege does. Refuses a win that came sooner after the last one.
void CheckPace(Request& request, const GameValidated& verdict, UtcTime received) {
  using std::chrono::milliseconds;
  constexpr milliseconds LEEWAY(60'000);  // for a record that was held up longer than the next one
  Account& account = request.Player();
  const milliseconds duration = GetDuration(verdict.result(), request.Server().Data().game);
  const auto now = std::chrono::floor<milliseconds>(received.time_since_epoch());
  const milliseconds end = std::max(now - LEEWAY, milliseconds(account.lastsiegeend()) + duration);
  Require(end <= now, "The siege was won in less time than it takes");
  account.set_lastsiegeend(end.count());
}

/// Partners can give up in turn, even in several matches of one player at once. So each paid win uses up two minutes of
/// the player's time, of which twenty can be saved up. Nobody who really plays wins more often.
bool WinsTooOften(Account& account, UtcTime received) {
  using std::chrono::milliseconds;
  constexpr milliseconds TIME_FOR_A_WIN(120'000);
  constexpr milliseconds RESERVE(1'200'000);
  const auto now = std::chrono::floor<milliseconds>(received.time_since_epoch());
  const milliseconds paidUntil = std::max(now - RESERVE, milliseconds(account.rankedwinspaiduntil())) + TIME_FOR_A_WIN;
  if (paidUntil > now) return true;
  account.set_rankedwinspaiduntil(paidUntil.count());
  return false;
}

/// Returns whether the siege has anything to give to the player.
bool AnswerVerdict(Request& request, const GameValidated& verdict, const PlayedSiege& siege) {
  request.Answer(msgtypes::GameValidated, verdict);
  if (!verdict.haswon()) return false;
  const bool wasPaid = WasPaid(request, verdict);
  if (!wasPaid && (siege.IsNext(request.Player()) || siege.IsOpenToTester(request.Player()))) return true;
  // The player may have won it or started over since, on another device or in a match whose record was delayed.
  if (!wasPaid) siege.AnswerProgress(request);
  AnswerEmptyReward(request);
  return false;
}

void SettleSiege(Request& request, const GameValidated& verdict, const PlayedSiege& siege, UtcTime received) {
  if (!AnswerVerdict(request, verdict, siege)) return;
  CheckPace(request, verdict, received);
  Account& account = request.Player();
  const core::CampaignLibrary& library = request.Server().Data().campaigns;
  const int32_t finishedCampaigns = CountFinishedCampaigns(account, library);
  const bool hadEvents = HasUnlockedEvents(account, library);
  const core::RewardData& rewards = siege.RecordWin(account);
  siege.AnswerProgress(request);
  if (CountFinishedCampaigns(account, library) > finishedCampaigns) AnswerCatalogue(request);
  if (!hadEvents && HasUnlockedEvents(account, library)) AnswerEventProgress(request);
  Pay(request, verdict, rewards, dtos::inventory::PvE);
}

// The result screen waits for both, so they are sent now even if the opponent's record rated the match earlier.
void AnswerRatingAndLeague(Request& request) {
  const Account& account = request.Player();
  Standings standings(request.Db(), request.Server().Data(), request.Server().Now());
  const dtos::league::Player standing = standings.GetPlayerData(account);
  dtos::league::PlayerEloChanged change;
  change.set_playerid(account.id());
  change.set_elo(standing.elo());
  change.set_arena(standing.arena());
  change.set_delta(account.lastrankedmatch().ratingchange());
  request.Answer(msgtypes::LeaguePlayerEloChanged, change);
  if (const auto league = standings.GetLeague(standing.league(), account.id())) {
    dtos::league::Leagues leagues;
    *leagues.add_list() = *league;
    request.Answer(msgtypes::Leagues, leagues);
  }
}

void SettleRankedMatch(Request& request, const GameValidated& verdict, const RankedResult& judged, UtcTime received) {
  // The others may never send their records, because their game has ended.
  for (const auto& [playerId, standing] : request.Server().Matches().Rate(request.Changes(), judged)) {
    if (playerId != request.From().PlayerId) request.Push(playerId, msgtypes::LeaguePlayerData, standing);
  }
  request.Answer(msgtypes::GameValidated, verdict);
  AnswerRatingAndLeague(request);
  AnswerCatalogue(request);  // the match may have moved the player to another arena
  if (!verdict.haswon()) {
    // A lower arena has other free and bonus keys.
    AnswerForges(request);
    return AnswerBonusKeys(request);
  }
  dtos::inventory::PlayReward nothing;
  nothing.set_wastooshort(request.Server().Matches().WasTooShort(judged));
  nothing.set_hadidlebot(judged.hadidlebot());
  if (nothing.wastooshort() || nothing.hadidlebot() || judged.wascheated() || WasPaid(request, verdict) ||
      WinsTooOften(request.Player(), received)) {
    return AnswerEmptyReward(request, nothing);
  }
  const core::CampaignLibrary& library = request.Server().Data().campaigns;
  Pay(request, verdict, library.pvparenas(*IsPvp(library, verdict.zozizdataid())).rewards(), dtos::inventory::PvP);
}

// ---- Judging, on the referee's thread

RankedResult GetRankedResult(const Submission& submission, int32_t seed, const Referee& referee) {
  const Account& account = submission.Player;
  if (account.has_lastrankedmatch() && account.lastrankedmatch().match().matchid() == seed) {
    return account.lastrankedmatch();
  }
  Require(submission.LatestMatch && GetMatchSeed(submission.LatestMatch->Ticket().id()) == seed,
          "The record isn't of the player's latest ranked match");
  return referee.JudgeRankedMatch(*submission.LatestMatch);
}

/// An upgrade can be carried out while the player is in a siege, which then goes on with the earlier level.
Account AtLevelsOf(const dtos::validation::MatchRecord& record, Account account) {
  for (const core::ZozizPlayer& player : record.players()) {
    if (player.playerid() != account.id()) continue;
    for (const core::PlayableUnit& played : player.army().units()) {
      dtos::inventory::Unit* unit = FindUnit(account, played.id());
      if (unit && played.level() > 0) unit->set_level(std::min(unit->level(), played.level()));
    }
  }
  return account;
}

Request::Continuation JudgeSiege(const Submission& submission, const ValidateGame& submitted, const BattleData& data,
                                 const Referee& referee) {
  const dtos::validation::MatchRecord& record = submitted.match();
  const PlayedSiege siege(data.Data().campaigns, *submission.Events, record.zozizdataid(), submission.Received);
  const bool isOpenToTester = siege.IsOpenToTester(submission.Player);
  Require(isOpenToTester || siege.IsUnlocked(submission.Player), "The player hasn't unlocked that siege");
  if (!isOpenToTester && !siege.IsNext(submission.Player)) {
    // It can't change anything, so it isn't worth a simulation, and the client's word will do.
    const GameValidated verdict = MakeVerdict(submitted, submitted.clientresult());
    return [verdict, siege](Request& request) {
      if (AnswerVerdict(request, verdict, siege)) AnswerEmptyReward(request);
    };
  }
  const GameValidated verdict =
      MakeVerdict(submitted, referee.JudgeSiege(record, AtLevelsOf(record, submission.Player)));
  return [verdict, siege, received = submission.ReceivedByPace](Request& request) {
    SettleSiege(request, verdict, siege, received);
  };
}

Request::Continuation Judge(const Submission& submission, const BattleData& data, const std::stop_token& stop) {
  const auto submitted = ParseUntrusted<ValidateGame>(submission.Body);
  const dtos::validation::MatchRecord& record = submitted.match();
  Require(submitted.player() == submission.Player.id(), "The record is somebody else's");
  Require(record.version() == submission.ConfigurationVersion, "The match was played with other game data");
  const Referee referee(data, stop);
  if (!IsPvp(data.Data().campaigns, record.zozizdataid())) {
    return JudgeSiege(submission, submitted, data, referee);
  }
  const RankedResult judged = GetRankedResult(submission, record.matchid(), referee);
  Referee::CheckRankedRecord(record, judged);
  const GameValidated verdict = MakeVerdict(submitted, judged.result());
  return [verdict, judged, received = submission.ReceivedByPace](Request& request) {
    SettleRankedMatch(request, verdict, judged, received);
  };
}

// A record can be large, so even parsing it is left to the other thread.
void Validate(Request& request, std::string body, UtcTime receivedByPace) {
  GameServer& server = request.Server();
  Submission submission{std::move(body),
                        server.Now(),
                        receivedByPace,
                        server.ConfigurationVersion(),
                        server.Events(),
                        request.Player(),
                        server.Matches().FindLatest(request.From().PlayerId)};
  request.Defer([submission = std::move(submission), &data = server.Battles()](const std::stop_token& stop) {
    return Judge(submission, data, stop);
  });
}

}  // namespace

void AddValidation(Features& features, GameServer& server) {
  server.Db().ExecuteScript(
      "CREATE TABLE IF NOT EXISTS paid_matches"
      " (player TEXT, battle TEXT, seed INTEGER, PRIMARY KEY (player, battle, seed)) WITHOUT ROWID");
  const auto getPaceTime = [&server, offset = server.Now() - server.SteadyNow()] {
    return server.SteadyNow() + offset;
  };
  const auto validate = [getPaceTime](Request& request, std::string body) {
    Validate(request, std::move(body), getPaceTime());
  };
  // A win from an earlier run, whose clock was ahead, mustn't make the next one seem too quick.
  features.BeforeLogin.push_back([getPaceTime](Request& request) {
    const auto now = std::chrono::floor<std::chrono::milliseconds>(getPaceTime().time_since_epoch()).count();
    if (request.Player().lastsiegeend() > now) request.Player().clear_lastsiegeend();
    if (request.Player().rankedwinspaiduntil() > now) request.Player().clear_rankedwinspaiduntil();
  });
  features.Handlers[msgtypes::ValidateGame] = {validate, server.Settings().Limits.MaxMessageSize};
}

}  // namespace game::server

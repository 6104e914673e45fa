#include "server/referee.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <list>
#include <variant>

#include "master_data/bot_generation.h"
#include "master_data/campaigns.h"
#include "protocol/relayed_match.h"
#include "server/crypto.h"
#include "server/inventory.h"
#include "server/messages.h"
#include "simulation/combat/aim_group_component.h"
#include "simulation/entities/any_utils.h"
#include "simulation/match/game_input.h"
#include "simulation/match/player_faction.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/sieges/zoziz.h"

namespace game::server {
namespace {

using dtos::validation::MatchRecord;

/// In any order. Names aren't compared: each client makes up its own for bots.
bool HasPlayers(const MatchRecord& record, std::span<const core::ZozizPlayer> expected) {
  const auto isInRecord = [&](const core::ZozizPlayer& player) {
    const auto found = std::ranges::find(record.players(), player.playerid(), &core::ZozizPlayer::playerid);
    if (found == record.players().end()) return false;
    core::ZozizPlayer claimed = *found;
    claimed.set_playername(player.playername());
    return AreEqual(claimed, player);
  };
  return record.players_size() == std::ssize(expected) && std::ranges::all_of(expected, isInRecord);
}

std::vector<GeneratedBot> GenerateBots(const BattleData& data, const std::string& battleId,
                                       const std::string& variation, int32_t seed,
                                       std::span<const core::ZozizPlayer> joined) {
  const std::string& map = GetZozizID(*GetZozizData(data.Data().campaigns, battleId), variation);
  const int32_t sides = GetMinimumPlayerCount(*GetZoziz(data.Data().sieges, map));
  return BotGeneration::GenerateBots(seed, sides, data.Blueprints(), joined, data.Data().game.botsettings(),
                                     IsPvp(data.Data().campaigns, battleId).has_value());
}

/// A client generates the bots when it builds the match, and the player may still pick another army after that.
void CheckBots(const BattleData& data, const MatchRecord& record, const core::ZozizPlayer& human, const Seat& seat) {
  const auto fitsBots = [&](const core::PlayableArmy& firstArmy) {
    std::vector<core::ZozizPlayer> players = {human};
    *players[0].mutable_army() = firstArmy;
    players = AddBots(data, record.zozizdataid(), record.zozizvariationid(), record.matchid(), std::move(players));
    players[0] = human;
    return HasPlayers(record, players);
  };
  Require(std::ranges::any_of(seat.armies(), fitsBots), "The bots aren't those of this match");
}

void CheckBotCommands(const MatchRecord& record, int32_t humanNumber) {
  for (const auto& [number, frame] : record.input().inputframes()) {
    for (const core::PlayerInputFrame& input : frame.players()) {
      Require(input.playernumber() == humanNumber || std::ranges::all_of(input.scommands(), IsAllowedForBots),
              "The record has a command that no bot gives");
    }
  }
}

/// Watches whether a bot plays. Its commands come from its opponent's device, which could keep them back.
class BotWatch {
 public:
  BotWatch(GameModel* match, const GeneratedBot& bot)
      : match_(match),
        faction_(match->GetPlayerFaction(match->GetPlayerNumber(bot.Player.playerid()))),
        longestWait_(GetDeployInterval(bot.Difficulty) * 3 / 2),
        expectedUntil_(longestWait_ + DELAY) {
    faction_->EntityDeployed.Add<&BotWatch::OnDeployed>(this);
  }
  BotWatch(const BotWatch&) = delete;
  BotWatch& operator=(const BotWatch&) = delete;

  /// After each frame.
  void Watch() {
    for (const Entity* entity : *faction_) {
      const auto* group = entity->TryGetComponent<AimGroupComponent>();
      if (!group) continue;
      ++engineFrames_;
      if (!group->DesiredTarget()) ++idleEngineFrames_;
    }
  }

  /// Whether even an unlucky bot would have deployed more units by now, or aimed more of its siege engines.
  bool IsIdle() const {
    const bool hasIdleEngines = idleEngineFrames_ > MAX_IDLE_ENGINE_FRAMES && 3 * idleEngineFrames_ > 2 * engineFrames_;
    return hasIdleEngines || (faction_->HasUnitsToDeploy() && match_->CurrentTime() > expectedUntil_);
  }

 private:
  /// In 20 seconds, a bot has aimed its first engine. Over a whole match, none of 2,100 left them idle for half the
  /// time.
  static constexpr int32_t MAX_IDLE_ENGINE_FRAMES = 320;
  /// The time that a bot takes to drag a card or to aim, and its commands to travel.
  static constexpr Fixed DELAY = 3;

  void OnDeployed(const std::string& id, const Fixed3&) {
    if (faction_->HasPower(id)) return;
    expectedUntil_ += Fixed::Max(longestWait_, faction_->NextUnitDeploymentTime() - match_->CurrentTime()) + DELAY;
  }

  GameModel* match_;
  PlayerFaction* faction_;
  Fixed longestWait_;
  Fixed expectedUntil_;  // a bot that has deployed this many units needs no other one before
  // Added up for all groups of its siege engines.
  int32_t engineFrames_ = 0;
  int32_t idleEngineFrames_ = 0;  // without an aim
};

/// The match itself ignores these commands from other players.
bool HasTestersCommand(const MatchRecord& record, std::span<const core::ZozizPlayer> players) {
  const auto isTesters = [&](const core::PlayerInputFrame& input) {
    const auto isSender = [&](const core::ZozizPlayer& each) {
      return each.isdebuguser() && GetPlayerNumber(players, each.playerid()) == input.playernumber();
    };
    return std::ranges::any_of(players, isSender) && std::ranges::any_of(input.scommands(), [](const auto& command) {
             return command.template Is<core::DebugWinCommand>() || command.template Is<core::DebugDrawCommand>();
           });
  };
  return std::ranges::any_of(record.input().inputframes(),
                             [&](const auto& frame) { return std::ranges::any_of(frame.second.players(), isTesters); });
}

/// Leaves out what can't matter: frames after the end, and players without commands.
std::string GetInputDigest(const core::GameInput& input, int32_t lastFrame) {
  core::GameInput relevant;
  for (const auto& [number, frame] : input.inputframes()) {
    for (const core::PlayerInputFrame& player : frame.players()) {
      if (number > lastFrame || player.scommands().empty()) continue;
      *(*relevant.mutable_inputframes())[number].add_players() = player;
    }
  }
  return Digest(ProtoUtils::ToBytes(relevant));
}

}  // namespace

void CheckPlayer(const core::ZozizPlayer& claimed, const Seat& seat) {
  Require(claimed.playerid() == seat.player().playerid() && !claimed.isbot(), "The player is somebody else");
  Require(!claimed.isdebuguser() || seat.player().isdebuguser(), "The player is no debug user");
  Require(std::ranges::any_of(seat.armies(), [&](const auto& army) { return AreEqual(army, claimed.army()); }),
          "The army isn't one of the player's");
}

Seat MakeSeat(const Account& account, bool isRanked) {
  Seat seat;
  core::ZozizPlayer* player = seat.mutable_player();
  player->set_playerid(account.id());
  player->set_playername(account.name());
  player->set_playerelo(account.rating());
  player->set_isdebuguser(HasTag(account, DEBUG_TAG));
  for (core::PlayableArmy& army : GetPlayableArmies(account, isRanked)) *seat.add_armies() = std::move(army);
  return seat;
}

std::vector<core::ZozizPlayer> AddBots(const BattleData& data, const std::string& battleId,
                                       const std::string& variation, int32_t seed,
                                       std::vector<core::ZozizPlayer> joined) {
  for (GeneratedBot& bot : GenerateBots(data, battleId, variation, seed, joined)) {
    joined.push_back(std::move(bot.Player));
  }
  return joined;
}

int32_t GetPlayerNumber(std::span<const core::ZozizPlayer> players, const std::string& playerId) {
  return static_cast<int32_t>(std::ranges::count_if(players, [&](auto& each) { return each.playerid() < playerId; }));
}

int32_t GetPlayerNumber(const MatchRecord& match, const std::string& playerId) {
  return GetPlayerNumber(std::vector(match.players().begin(), match.players().end()), playerId);
}

std::chrono::milliseconds GetDuration(const core::MatchResult& result, const core::GameConfig& config) {
  const auto frameDuration = static_cast<double>(ToFixed(config.sframeduration()));
  return std::chrono::milliseconds(static_cast<int64_t>(result.frame() * frameDuration * 1000));
}

bool IsAllowedForBots(const google::protobuf::Any& command) {
  const std::optional<GameCommand> read = ReadCommand(command);
  return !read || !std::holds_alternative<core::ForfeitCommand>(*read);  // the match itself refuses its debug commands
}

core::MatchResult Referee::JudgeSiege(MatchRecord record, const Account& account) const {
  const core::ZozizData* battle = GetZozizData(data_.Data().campaigns, record.zozizdataid());
  Require(battle, "There is no such siege");
  const std::string variation = GetMatchingZozizVariation(*battle, {account.tags().begin(), account.tags().end()});
  Require(record.zozizvariationid() == variation, "The variation isn't the player's");

  const auto human = std::ranges::find(record.players(), account.id(), &core::ZozizPlayer::playerid);
  Require(human != record.players().end(), "The player isn't in the record");
  const Seat seat = MakeSeat(account, false);
  CheckPlayer(*human, seat);
  // Clients leave it at 0 outside ranked play.
  Require(human->playerelo() == 0 || human->playerelo() == account.rating(), "The rating isn't the player's");
  CheckBots(data_, record, *human, seat);
  CheckBotCommands(record, GetPlayerNumber(record, account.id()));

  // The record has the version of all content, which the caller has checked. `Build` expects that of the battle data.
  record.clear_version();
  return data_.Build(record)->SimulateToEnd(record.input(), [this] { return stop_.stop_requested(); });
}

RankedResult Referee::JudgeRankedMatch(const RankedMatch& match) const {
  const bool isClosed = match.IsClosed();  // asked first, so that the history of a closed match is complete
  const RankedMatch::History history = match.GetHistory();
  Require(!history.Players.empty(), "The match hasn't started");
  dtos::multiplayer::MatchStart relayed;
  ProtoUtils::Parse(history.Frames, &relayed);

  RankedResult judged;
  judged.set_number(match.Ticket().number());
  MatchRecord* record = judged.mutable_match();
  record->set_matchid(GetMatchSeed(match.Ticket().id()));
  record->set_zozizdataid(match.Ticket().battleid());
  record->set_zozizvariationid(match.Ticket().variation());
  record->mutable_players()->Add(history.Players.begin(), history.Players.end());

  RecordedMatch replay(data_, *record);
  std::vector<core::ZozizPlayer> humans;
  std::ranges::copy_if(history.Players, std::back_inserter(humans), std::not_fn(&core::ZozizPlayer::isbot));
  std::list<BotWatch> bots;
  for (const GeneratedBot& bot :
       GenerateBots(data_, record->zozizdataid(), record->zozizvariationid(), record->matchid(), humans)) {
    bots.emplace_back(replay.Match(), bot);
  }
  core::GameInputFrame input;
  replay.Play([&]() -> const core::GameInputFrame* {
    for (BotWatch& bot : bots) bot.Watch();
    if (stop_.stop_requested()) throw MatchCanceledError("[GameModel] The match was canceled.");
    const int32_t next = replay.Match()->CurrentFrame() + 1;
    Require(next < relayed.msgs_size() || isClosed, "The match isn't over");
    if (next >= relayed.msgs_size()) return nullptr;
    input = ReadRelayedFrame(relayed.msgs(next), record->players_size());
    return &input;
  });
  *judged.mutable_result() = *replay.Match()->GameResult();
  judged.set_framesalone(std::max(0, judged.result().frame() + 1 - relayed.msgs_size()));
  judged.set_hadidlebot(std::ranges::any_of(bots, &BotWatch::IsIdle));
  judged.set_wascheated(humans.size() > 1 && HasTestersCommand(replay.Record().battle().match(), history.Players));
  judged.set_inputdigest(GetInputDigest(replay.Record().battle().match().input(), judged.result().frame()));
  return judged;
}

void Referee::CheckRankedRecord(const MatchRecord& record, const RankedResult& judged) {
  const MatchRecord& match = judged.match();
  Require(record.zozizdataid() == match.zozizdataid() && record.zozizvariationid() == match.zozizvariationid(),
          "The match was played on another map");
  Require(HasPlayers(record, std::vector(match.players().begin(), match.players().end())),
          "The players aren't those of this match");
  Require(GetInputDigest(record.input(), judged.result().frame()) == judged.inputdigest(),
          "The input isn't what the relay sent");
}

}  // namespace game::server

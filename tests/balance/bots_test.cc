// Whether the server can tell a bot that plays from one whose opponent's device holds it back.
#include <gtest/gtest.h>

#include <deque>
#include <string>

#include "balance/bot_match.h"
#include "master_data/bot_generation.h"
#include "protocol/relayed_match.h"
#include "server/referee.h"
#include "simulation/entities/any_utils.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_input.h"
#include "tests/balance/real_data.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

constexpr const char* ARENA = "arena_twin_gates";
constexpr int32_t FRAMES = 8000;  // more than any match has

/// A skilled player wins a ranked match against its bot.
dtos::validation::MatchRecord Win(const std::string& matchId) {
  const BattleData& data = RealData();
  // The seed is fixed, so each match has the same generated player. Only the match seed changes
  // with the id.
  RNG random(1);
  GeneratedBot player = BotGeneration::GenerateBot(random, data.Blueprints(), 0, 1, data.Data().game.botsettings(), "");
  // From here on the generated bot poses as the human on side 0.
  player.Player.set_playerid("0");
  player.Player.set_isbot(false);
  player.Difficulty = 1;
  return RecordBotMatch(data, ARENA, GetMatchSeed(matchId), {player}).match();
}

/// The bot plays its siege engines first, and never aims them.
void HoldBack(const core::PlayableArmy& army, core::GameInput* input) {
  // Lists each unit id as often as the unit can be deployed, engines first. An engine with 2
  // deployments and a squad with 3 give two engine ids, then three squad ids.
  std::deque<std::string> order;
  for (const bool areEngines : {true, false}) {
    for (const core::PlayableUnit& unit : army.units()) {
      const Entity* blueprint = RealData().Blueprints().Get(unit.id());
      if (IsZozizEngine(blueprint) != areEngines) continue;
      order.insert(order.end(), static_cast<size_t>(GetDeployAmount(blueprint)), unit.id());
    }
  }
  for (int32_t number = 0; number < FRAMES; ++number) {
    // If the map has no frame with this number, the lookup adds an empty one, and the loop finds
    // no players in it.
    for (core::PlayerInputFrame& player : *(*input->mutable_inputframes())[number].mutable_players()) {
      if (player.playernumber() != 1) continue;
      core::PlayerInputFrame kept;
      kept.set_playernumber(1);
      for (const google::protobuf::Any& command : player.scommands()) {
        core::DeployCommand deploy;
        // Drops each command that isn't a deployment, and also the deployments left over once the
        // queue is empty.
        if (!command.UnpackTo(&deploy) || order.empty()) continue;
        // Only the unit is exchanged. The other fields of the recorded command stay.
        deploy.set_sentity(order.front());
        order.pop_front();
        AddCommand(&kept, deploy);
      }
      // The loop variable refers to the frame in the input, so this replaces the recorded commands
      // of the bot.
      player = kept;
    }
  }
}

// Replays a recorded match into a RankedMatch, frame by frame, and returns whether the referee
// finds an idle bot in it.
bool SeemsIdle(const std::string& matchId, const dtos::validation::MatchRecord& record) {
  // Declared before the match, so that it is destroyed after it: the match gets a path inside this
  // folder.
  const TemporaryFolder folder;
  server::MatchTicket ticket;
  ticket.set_id(matchId);
  ticket.set_battleid(ARENA);
  server::RankedMatch match(ticket, folder.Path() / "match");
  match.Start({record.players().begin(), record.players().end()}, RealData().Version());
  for (int32_t number = 0; number < FRAMES; ++number) {
    dtos::multiplayer::MultiplayerFrame frame;
    frame.set_frame(number);
    // A frame without input is still added below, empty, so the frame numbers have no gaps.
    if (const auto found = record.input().inputframes().find(number); found != record.input().inputframes().end()) {
      for (const core::PlayerInputFrame& player : found->second.players()) {
        core::MultiplayerInput input;
        input.set_frame(number);
        *input.mutable_input() = player;
        frame.add_input(ProtoUtils::ToBytes(input));
      }
    }
    match.AddFrame(frame);
  }
  match.Close();
  return server::Referee(RealData(), {}).JudgeRankedMatch(match).hadidlebot();
}

TEST(BotsTest, OneThatOnlyPlaysHarmlessUnitsIsFoundOut) {
  for (const char* matchId : {"a", "b"}) {
    dtos::validation::MatchRecord record = Win(matchId);
    // The untouched record is judged first, because HoldBack changes it in place. Both verdicts
    // are thus about the same match, and differ only through the bot's commands.
    EXPECT_FALSE(SeemsIdle(matchId, record)) << matchId;
    HoldBack(record.players(1).army(), record.mutable_input());
    EXPECT_TRUE(SeemsIdle(matchId, record)) << matchId;
  }
}

}  // namespace
}  // namespace game

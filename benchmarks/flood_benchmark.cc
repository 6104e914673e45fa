// What a hostile player costs who sends as many commands as a frame allows, for as long as a match may last.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <string>
#include <vector>

#include "master_data/game_data.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/match/game_input.h"
#include "simulation/match/game_model.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/deployment_components.h"
#include "tests/project_folders.h"

namespace game {
namespace {

// Plays whole matches in which one player repeats a full frame of commands, and reports the
// slowest frame, the memory gained and the size of the accepted input. The chosen kind decides
// what the commands are about, how they are built and, for a full zone, the settings of the map.
// One input is built before the loop and handed to the match in each frame, with its commands
// rotated in between. The kind without commands gives the baseline for the others.
enum class Flood { None, Previews, Aims, Deployments, FullZone, Powers, Unreadable, Huge };

// Fills in the fields that the commands share. The time is the index divided by the limit per
// frame, so a full set of commands is spread evenly from 0 to just below 1.
template <class Command>
Command CommandAbout(const std::string& id, int32_t index) {
  Command command;
  command.set_sentity(id);
  *command.mutable_stime() = ToStored(Fixed(index) / PlayerInputProcessor::MAX_COMMANDS_PER_FRAME);
  // Varies the target: x runs from -20 to 20 and z from -30 to -24. Index 45 gives x = 4 - 20 =
  // -16 and z = 3 - 30 = -27.
  const core::SFixed3 point = ToStored(Fixed3(index % 41 - 20, 0, index % 7 - 30));
  // The command type decides at compile time. For a command without such a field the assignment is
  // discarded, so one template serves them all.
  if constexpr (requires { command.sposition(); }) *command.mutable_sposition() = point;
  if constexpr (requires { command.starget(); }) *command.mutable_starget() = point;
  return command;
}

/// The first player has the largest army there is.
std::vector<core::ZozizPlayer> GetFloodPlayers(const EntityLibrary& blueprints) {
  std::vector<core::ZozizPlayer> players(2);
  players[0].set_playerid("hostile");
  players[1].set_playerid("victim");
  core::PlayableArmy* army = players[0].mutable_army();
  for (const Entity* unit : blueprints) {
    // Takes units that have both an inventory component and a preview graphic, until the army is
    // full. The second player's army stays empty.
    if (!unit->HasComponent<InventoryUnitComponent>() || !GetPreviewGraphic(unit)) continue;
    if (army->units_size() < PlayerFaction::MAX_ARMY_SIZE) army->add_units()->set_id(unit->UID());
  }
  return players;
}

/// What the commands are about. For aims this deploys a siege engine.
std::vector<std::string> GetSubjects(Flood flood, GameModel* match) {
  PlayerFaction* player = match->GetPlayerFaction(0);
  if (flood == Flood::Powers) return player->DeployablePowers();
  if (flood != Flood::Aims) return player->DeployableUnits();
  player->Deploy("bombard", {0, 0, -30});
  // An aim group appears only after some simulated frames, so the match runs until the player owns
  // one. Finding it is the only way out of the loop, and its UID is then the single subject.
  while (true) {
    match->SimulateFrame();
    for (const Entity* entity : *player) {
      if (IsAimGroup(entity)) return {entity->UID()};
    }
  }
}

google::protobuf::Any GetFloodCommand(Flood flood, const std::string& id, int32_t index) {
  switch (flood) {
    case Flood::Previews:
      // Even indices start a preview and odd ones cancel it. GetFloodInput gives both halves of
      // such a pair the same id.
      if (index % 2 == 0) return PackCommand(CommandAbout<core::PreviewDeployCommand>(id, index));
      return PackCommand(CommandAbout<core::CancelPreviewCommand>(id, index));
    case Flood::Aims:
      // A cycle of four commands: start, aim, aim, stop.
      if (index % 4 == 0) return PackCommand(CommandAbout<core::StartAimCommand>(id, index));
      if (index % 4 == 3) return PackCommand(CommandAbout<core::StopAimCommand>(id, index));
      return PackCommand(CommandAbout<core::AimCommand>(id, index));
    case Flood::Unreadable: {
      google::protobuf::Any packed = PackCommand(core::DeployCommand());
      // Replaces the packed bytes but keeps the type, so the command still claims to be a
      // deployment.
      packed.set_value("\x12\x01\xFF");
      return packed;
    }
    case Flood::Huge:
      return PackCommand(CommandAbout<core::DeployCommand>(std::string(100'000, 'x'), index));
    // Deployments, a full zone and powers differ in their ids or in the map, not in the command.
    // The kind without commands does not get here, because the loop in GetFloodInput ends at once.
    default:
      return PackCommand(CommandAbout<core::DeployCommand>(id, index));
  }
}

core::GameInputFrame GetFloodInput(Flood flood, GameModel* match) {
  const std::vector<std::string> ids = GetSubjects(flood, match);
  core::GameInputFrame input;
  core::PlayerInputFrame* commands = input.add_players();
  // Without a flood the player still gets an entry, with no commands in it. Otherwise i / 2 gives
  // two neighbours the same subject: with four ids, commands 6 and 7 use the last and 8 and 9
  // start again at the first.
  for (int32_t i = 0; flood != Flood::None && i < PlayerInputProcessor::MAX_COMMANDS_PER_FRAME; ++i) {
    *commands->add_scommands() = GetFloodCommand(flood, ids[static_cast<size_t>(i / 2) % ids.size()], i);
  }
  return input;
}

/// Prints the slowest frame, how much memory the match gains, and the size of the input in its record.
void FloodOf(benchmark::State& state, Flood flood) {
  const GameData data = ReadGameDataSources(SourceFolder() / "content");
  const EntityLibrary blueprints(data.entities);
  core::Zoziz map;
  // A small radius leaves so little room that the zone soon fills up.
  if (flood == Flood::FullZone) *map.mutable_settings()->mutable_deploymentarea()->mutable_smaxradius() = ToStored(1);
  GameModel match(1, map, nullptr, GetFloodPlayers(blueprints), blueprints, GameConfig(data.game));
  // For aims this already simulates frames, so the match may be past its start when the
  // measurement begins.
  core::GameInputFrame input = GetFloodInput(flood, &match);
  // Points into the input, so rotating the commands below changes what the next frame receives.
  auto* commands = input.mutable_players(0)->mutable_scommands();

  // Adds the bytes in use on the heap to those in blocks that malloc mapped separately, since
  // large blocks do not show up in the first number.
  const auto getMemory = [] { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); };
  const double memoryBefore = getMemory();
  size_t recordSize = 0;
  std::chrono::duration<double> worst{};
  for (auto _ : state) {
    // The single iteration covers the whole match, so the time of the row is that of a match and
    // not of a frame.
    while (match.CurrentTime() < GameModel::MAX_DURATION) {
      const auto start = std::chrono::steady_clock::now();
      match.SimulateFrame(&input);
      worst = std::max<std::chrono::duration<double>>(worst, std::chrono::steady_clock::now() - start);
      // Read after the clock has stopped, so adding up the record does not count towards the
      // slowest frame.
      recordSize += match.InputProcessor()->AcceptedInput().ByteSizeLong();
      // Once the reserve is used up only the first few are accepted, so the commands take turns.
      const int accepted = std::min(commands->size(), PlayerInputProcessor::SUSTAINED_COMMANDS_PER_FRAME);
      // Moves pointers, not messages. If 3 of 10 commands are accepted, the order becomes 3 to 9,
      // then 0 to 2. The minimum above keeps the middle within the list, also when it is empty.
      std::rotate(commands->pointer_begin(), commands->pointer_begin() + accepted, commands->pointer_end());
    }
  }
  state.counters["worst_us"] = worst.count() * 1e6;
  state.counters["megabytes"] = (getMemory() - memoryBefore) / 1e6;
  state.counters["record_megabytes"] = static_cast<double>(recordSize) / 1e6;
}

/// A match can be played only once.
void OneMatch(benchmark::internal::Benchmark* row) { row->Iterations(1)->Unit(benchmark::kMillisecond); }

BENCHMARK_CAPTURE(FloodOf, nothing, Flood::None)->Apply(OneMatch);
BENCHMARK_CAPTURE(FloodOf, previews, Flood::Previews)->Apply(OneMatch);
BENCHMARK_CAPTURE(FloodOf, aims, Flood::Aims)->Apply(OneMatch);
BENCHMARK_CAPTURE(FloodOf, deployments, Flood::Deployments)->Apply(OneMatch);
BENCHMARK_CAPTURE(FloodOf, deployments_into_a_full_zone, Flood::FullZone)->Apply(OneMatch);
BENCHMARK_CAPTURE(FloodOf, powers, Flood::Powers)->Apply(OneMatch);
BENCHMARK_CAPTURE(FloodOf, unreadable_commands, Flood::Unreadable)->Apply(OneMatch);
BENCHMARK_CAPTURE(FloodOf, huge_commands, Flood::Huge)->Apply(OneMatch);

}  // namespace
}  // namespace game

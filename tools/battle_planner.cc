#include "tools/battle_planner.h"

#include <fmt/format.h>

#include <stdexcept>

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_input.h"

namespace game {
namespace {

/// A command for the entity. The progress is its time within the frame, from 0 to 1.
template <class Command>
Command Create(const std::string& entity, Fixed progress) {
  Command command;
  command.set_sentity(entity);
  *command.mutable_stime() = ToStored(progress);
  return command;
}

core::SFixed3 OnGround(const core::SFixed2& point) { return ToStored(ToFixed(point).X0Y()); }

}  // namespace

dtos::validation::MatchRecord BeginRecord(const core::BattlePlan& plan, int32_t seed) {
  dtos::validation::MatchRecord record;
  record.set_matchid(seed);
  record.set_zozizdataid(plan.battle());
  for (const core::PlannedPlayer& player : plan.players()) *record.add_players() = player.player();
  return record;
}

BattlePlanner::BattlePlanner(const core::BattlePlan& plan, GameModel* match) : match_(match) {
  for (const core::PlannedPlayer& player : plan.players()) {
    const int32_t number = match_->GetPlayerNumber(player.player().playerid());
    commanders_.push_back({match_->GetPlayerFaction(number), &player});
  }
}

const core::GameInputFrame* BattlePlanner::NextInput() {
  input_.Clear();
  for (Commander& commander : commanders_) {
    core::PlayerInputFrame input;
    input.set_playernumber(commander.Player->Identifier());
    while (GiveNextOrder(&commander, &input)) {
    }
    if (input.scommands_size() > 0) Add(&input_, input);
  }
  return HasInput(input_) ? &input_ : nullptr;
}

bool BattlePlanner::GiveNextOrder(Commander* commander, core::PlayerInputFrame* input) {
  const PlayerFaction& player = *commander->Player;
  if (commander->NextOrder == commander->Plan->orders_size()) return false;
  const core::PlannedOrder& order = commander->Plan->orders(commander->NextOrder);
  if (match_->CurrentTime() < ToFixed(order.time())) return false;

  if (order.has_aim()) {
    Aim(player, order.aim(), input);
  } else {
    if (!player.ManagesDeploymentFor(order.deploy())) {
      throw std::runtime_error(fmt::format("[BattlePlanner] {} has no '{}' left to deploy at {} seconds",
                                           player.PlayerData.playername(), order.deploy(),
                                           match_->CurrentTime().ToString("0.#")));
    }
    // At most one deployment per frame, because it may start a cooldown that blocks the next.
    if (input->scommands_size() > 0 || !player.CanDeploy(order.deploy(), match_->CurrentTime())) return false;
    auto preview = Create<core::PreviewDeployCommand>(order.deploy(), 0);
    auto deploy = Create<core::DeployCommand>(order.deploy(), Fixed::Half);
    *preview.mutable_sposition() = *deploy.mutable_sposition() = OnGround(order.at());
    AddCommand(input, preview);
    AddCommand(input, deploy);
  }
  ++commander->NextOrder;
  return true;
}

void BattlePlanner::Aim(const PlayerFaction& player, const core::SFixed2& target, core::PlayerInputFrame* input) {
  for (const Entity* entity : player) {
    if (!IsAimGroup(entity)) continue;
    auto aim = Create<core::AimCommand>(entity->UID(), Fixed::Half);
    *aim.mutable_starget() = OnGround(target);
    AddCommand(input, Create<core::StartAimCommand>(entity->UID(), 0));
    AddCommand(input, aim);
    AddCommand(input, Create<core::StopAimCommand>(entity->UID(), 1));
  }
}

}  // namespace game

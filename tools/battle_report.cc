#include "tools/battle_report.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_input.h"
#include "simulation/math/stored_fixed.h"

namespace game {
namespace {

/// Makes an id readable: "south_gate" becomes "south gate".
std::string ToWords(std::string id) {
  std::ranges::replace(id, '_', ' ');
  return id;
}

std::string GetArmy(const PlayerFaction& player) {
  std::string army;
  for (const std::string& id : player.DeployableUnits()) army += (army.empty() ? "" : ", ") + ToWords(id);
  return army;
}

bool IsWorthTelling(const Entity* entity) {
  return IsHero(entity) || IsTurret(entity) || IsFortressPiece(entity) || IsZozizEngine(entity);
}

}  // namespace

BattleReport::BattleReport(GameModel* match, Writer write) : match_(match), write_(std::move(write)) {
  for (const auto& player : match_->FactionManager()->PlayerFactions()) {
    write_(fmt::format("{:<8} {}", player->PlayerData.playername(), GetArmy(*player)));
    listeners_.push_back(std::make_unique<PlayerListener>(PlayerListener{this, player.get()}));
    player->EntityDeployed.Add<&PlayerListener::OnEntityDeployed>(listeners_.back().get());
  }
  write_("");
  match_->FrameEnded.Add<&BattleReport::OnFrameEnded>(this);
  match_->GameEnded.Add<&BattleReport::OnGameEnded>(this);
  match_->Scene()->EntityRemoved.Add<&BattleReport::OnEntityRemoved>(this);
}

void BattleReport::PlayerListener::OnEntityDeployed(const std::string& id, const Fixed3&) {
  Report->Tell(
      fmt::format("{} {} {}", Player->PlayerData.playername(), Player->HasPower(id) ? "uses" : "deploys", ToWords(id)));
}

void BattleReport::OnFrameEnded(GameModel*, int32_t, const core::GameInputFrame* input) {
  if (!input) return;
  for (const core::PlayerInputFrame& player : input->players()) {
    const PlayerFaction* faction = match_->GetPlayerFaction(player.playernumber());
    const bool isAiming = std::ranges::any_of(player.scommands(), [](const google::protobuf::Any& packed) {
      const auto command = ReadCommand(packed);
      return command && std::holds_alternative<core::AimCommand>(*command);
    });
    if (faction && isAiming) Tell(faction->PlayerData.playername() + " aims the siege engines");
  }
}

void BattleReport::OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) {
  if (!IsDead(entity) || !IsWorthTelling(entity)) return;
  // This is the entity's id on the map, or else the id of its blueprint.
  Tell(fmt::format("{} {} falls", GetOwner(entity), ToWords(GetOriginalEntityUID(entity))));
}

void BattleReport::OnGameEnded(GameModel*, const core::MatchResult& result) {
  const PlayerFaction* winner = match_->GetPlayerFaction(result.winningfaction());
  Tell(winner ? winner->PlayerData.playername() + " wins" : "Nobody wins");
}

void BattleReport::Tell(const std::string& event) const {
  const int32_t seconds = Fixed::FloorToInt(match_->CurrentTime());
  write_(fmt::format("{:2}:{:02}  {}", seconds / 60, seconds % 60, event));
}

std::string BattleReport::GetOwner(const Entity* entity) const {
  const PlayerFaction* player = match_->GetPlayerFaction(GetFactionIdentifier(entity));
  return player ? player->PlayerData.playername() + "'s" : "The";
}

}  // namespace game

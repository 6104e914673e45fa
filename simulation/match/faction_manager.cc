/*
 * Builds the sides of a match and finds them by id. The constructor creates the player factions,
 * numbered by their place in the player list, adds the neutral one, and makes them opponents of
 * each other before the scene's entities join. GetFaction searches all sides, while
 * GetPlayerFaction indexes the player list and so can't return the neutral one.
 */
#include "simulation/match/faction_manager.h"

#include <fmt/format.h>

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction_member_component.h"

namespace game {

FactionManager::FactionManager(EntitySet* entityLibrary, NavigationSystem* navigation,
                               const DeploymentAreaData& deploymentArea, const Entity* objectiveSet, Scene* scene,
                               const IGameTimeProvider* timer, const std::vector<core::ZozizPlayer>& players)
    : injector_(scene, this), neutralFaction_(FactionMemberComponent::NEUTRAL_FACTION_ID, false) {
  const auto count = static_cast<int32_t>(players.size());
  for (int32_t i = 0; i < count; ++i) {
    // The areas are a full turn divided by the player count apart: with 4 players, player 1 is at
    // a quarter turn and player 3 at three quarters.
    const DeploymentArea area(deploymentArea, Fixed::PiTimes2 / count * i);
    playerFactions_.push_back(std::make_unique<PlayerFaction>(i, entityLibrary, navigation, area, objectiveSet, scene,
                                                              timer, players[static_cast<size_t>(i)]));
    allFactions_.push_back(playerFactions_.back().get());
  }
  allFactions_.push_back(&neutralFaction_);
  for (Faction* faction : allFactions_) {
    for (Faction* other : allFactions_) {
      // The loops meet each pair in both orders, because AddOpposingFaction records the opponent
      // on one side only.
      if (other != faction) faction->AddOpposingFaction(other);
    }
  }
  for (Entity* entity : scene->Members()) Join(entity);
}

void FactionManager::Join(Entity* entity) {
  auto* member = entity->TryGetComponent<FactionMemberComponent>();
  if (!member) return;
  Faction* faction = GetFaction(member->FactionID());
  if (!faction) {
    throw std::runtime_error(
        fmt::format("[FactionManager] Entity ({0}-{1}) in scene requests faction '{2}' that doesn't exist",
                    GetDebugName(entity), entity->UID(), member->FactionID()));
  }
  member->SetFaction(faction);
}

Faction* FactionManager::GetFaction(int32_t factionId) const {
  for (Faction* faction : allFactions_) {
    if (faction->Identifier() == factionId) return faction;
  }
  return nullptr;
}

PlayerFaction* FactionManager::GetPlayerFaction(int32_t factionId) const {
  // The sign is tested first, because the neutral id of -1 would become a huge index in the cast.
  const bool isPlayer = factionId >= 0 && static_cast<size_t>(factionId) < playerFactions_.size();
  return isPlayer ? playerFactions_[static_cast<size_t>(factionId)].get() : nullptr;
}

void FactionManager::GameEnded(const core::MatchResult& result) {
  for (Faction* faction : allFactions_) faction->GameEnded(result);
}

}  // namespace game

#pragma once

#include <memory>
#include <vector>

#include "simulation/match/faction_manager_interface.h"
#include "simulation/match/player_faction.h"
#include "simulation/match/service_injector.h"

namespace game {

/// Creates and owns the factions of a match: one for each player, and the neutral one. All oppose each other.
class FactionManager final : public IFactionManager {
 public:
  /// Spaces the players' deployment areas evenly around the battlefield, and assigns the entities already in the scene
  /// to their factions. Throws if an entity names a faction that doesn't exist.
  FactionManager(EntitySet* entityLibrary, NavigationSystem* navigation, const DeploymentAreaData& deploymentArea,
                 const Entity* objectiveSet, Scene* scene, const IGameTimeProvider* timer,
                 const std::vector<core::ZozizPlayer>& players);

  const std::vector<Faction*>& AllFactions() const override { return allFactions_; }
  Faction* GetFaction(int32_t factionId) const override;
  PlayerFaction* GetPlayerFaction(int32_t factionId) const override;
  const std::vector<std::unique_ptr<PlayerFaction>>& PlayerFactions() const { return playerFactions_; }

  void GameEnded(const core::MatchResult& result);

  void Dispose() { injector_.Dispose(); }

 private:
  void Join(Entity* entity);

  ServiceInjector<&IFactionManagerInteractor::RegisterFactionManager> injector_;
  std::vector<std::unique_ptr<PlayerFaction>> playerFactions_;  // indexed by faction id
  Faction neutralFaction_;
  std::vector<Faction*> allFactions_;
};

}  // namespace game

// The interfaces through which a component receives the match's services. The match injects them when the entity joins
// the scene, or when the component is added later.
#pragma once

#include <functional>
#include <string>

#include "simulation/math/fixed.h"

namespace game {

class Entity;
class Faction;
class GameConfig;
class IFactionManager;
class IReadOnlyEntitySet;
class PhysicsSystem;
class PlayerFaction;
class RNG;
class ZozizSettings;

namespace core {
class MatchResult;
}

/// Prepares a new entity before it joins the match.
using SpawnInitializer = std::function<void(Entity*)>;

/// Spawns entities into the match.
class SpawnMethod {
 public:
  /// Spawns a copy of the blueprint. Returns null if there is no such blueprint.
  virtual Entity* Spawn(const std::string& blueprintId, const SpawnInitializer& initialize) = 0;
  /// Spawns an entity without components.
  virtual Entity* SpawnEmpty(const SpawnInitializer& initialize) = 0;
};

/// Receives the match's set of live entities.
class ISceneObserver {
 public:
  IReadOnlyEntitySet* SceneEntities() const { return sceneEntities_; }
  virtual void SetSceneEntities(IReadOnlyEntitySet* scene) { sceneEntities_ = scene; }

 private:
  IReadOnlyEntitySet* sceneEntities_ = nullptr;
};

/// Receives the match's blueprint library.
class IEntityLibraryObserver {
 public:
  IReadOnlyEntitySet* EntityLibrary() const { return entityLibrary_; }
  virtual void SetEntityLibrary(IReadOnlyEntitySet* library) { entityLibrary_ = library; }

 private:
  IReadOnlyEntitySet* entityLibrary_ = nullptr;
};

class ISpawner {
 public:
  SpawnMethod* Spawner() const { return spawner_; }
  virtual void SetSpawner(SpawnMethod* spawner) { spawner_ = spawner; }

 private:
  SpawnMethod* spawner_ = nullptr;
};

class IConfigObserver {
 public:
  GameConfig* Config() const { return config_; }
  virtual void SetConfig(GameConfig* config) { config_ = config; }

 private:
  GameConfig* config_ = nullptr;
};

class IZozizSettingsObserver {
 public:
  const game::ZozizSettings* ZozizSettings() const { return zozizSettings_; }
  virtual void SetZozizSettings(const game::ZozizSettings* settings) { zozizSettings_ = settings; }

 private:
  const game::ZozizSettings* zozizSettings_ = nullptr;
};

/// Initialize is called once, after the component has received the services above.
class IInitializable {
 public:
  virtual void Initialize() = 0;
};

/// Receives the match's shared random number generator.
class IRandomizer {
 public:
  RNG* Random() const { return random_; }
  virtual void SetRandom(RNG* random) { random_ = random; }

 private:
  RNG* random_ = nullptr;
};

class IPhysicsInteractor {
 public:
  game::PhysicsSystem* PhysicsSystem() const { return physicsSystem_; }
  virtual void RegisterPhysicsSystem(game::PhysicsSystem* physics) { physicsSystem_ = physics; }

 private:
  game::PhysicsSystem* physicsSystem_ = nullptr;
};

/// Receives its entity's faction, which may be null, and is updated whenever the faction changes.
class IFactionObserver {
 public:
  game::Faction* Faction() const { return faction_; }
  virtual void SetFaction(game::Faction* faction) { faction_ = faction; }

 private:
  game::Faction* faction_ = nullptr;
};

class IFactionManagerInteractor {
 public:
  IFactionManager* FactionManager() const { return factionManager_; }
  virtual void RegisterFactionManager(IFactionManager* factions) { factionManager_ = factions; }

 private:
  IFactionManager* factionManager_ = nullptr;
};

/// Receives the result when the match ends.
class IGameResultInteractor {
 public:
  virtual void GameEnded(const core::MatchResult& result) = 0;
};

/// Modifies a player's deploy cooldowns. RemoveModifier is the inverse of AddModifier.
class ICooldownModifier {
 public:
  virtual Fixed AddModifier(Fixed cooldown) const = 0;
  virtual Fixed RemoveModifier(Fixed cooldown) const = 0;
};

}  // namespace game

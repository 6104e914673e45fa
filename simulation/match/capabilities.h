// What a component can ask of its match. It gets each service when its entity joins, or when it is added later.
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

/// Puts new entities into the match.
class SpawnMethod {
 public:
  /// A copy of the blueprint, or none if there is no such blueprint.
  virtual Entity* Spawn(const std::string& blueprintId, const SpawnInitializer& initialize) = 0;
  /// An entity without components.
  virtual Entity* SpawnEmpty(const SpawnInitializer& initialize) = 0;
};

/// Gets the entities of the match.
class ISceneObserver {
 public:
  IReadOnlyEntitySet* SceneEntities() const { return sceneEntities_; }
  virtual void SetSceneEntities(IReadOnlyEntitySet* scene) { sceneEntities_ = scene; }

 private:
  IReadOnlyEntitySet* sceneEntities_ = nullptr;
};

/// Gets the blueprints of the match.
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

/// Is called once, after the component got the services above.
class IInitializable {
 public:
  virtual void Initialize() = 0;
};

/// Draws from the one generator of the match.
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

/// Gets the faction of its own entity, or none, and again whenever that changes.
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

/// Is told the result when the match ends.
class IGameResultInteractor {
 public:
  virtual void GameEnded(const core::MatchResult& result) = 0;
};

/// Changes the deploy cooldowns of a player, and takes its change back exactly as it made it.
class ICooldownModifier {
 public:
  virtual Fixed AddModifier(Fixed cooldown) const = 0;
  virtual Fixed RemoveModifier(Fixed cooldown) const = 0;
};

}  // namespace game

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "simulation/entities/entity_set.h"
#include "simulation/match/capabilities.h"

namespace game {

/// The live entities of a match. The scene spawns them from blueprints, and injects its services into their components
/// before any other subscriber is notified.
///
/// It owns every entity that it spawns until the match ends, even after the entity has left the scene.
class Scene final : public EntitySet, public SpawnMethod {
 public:
  /// Adds the siege's own entities to the library as blueprints, and spawns a copy of each.
  Scene(EntitySet* entityLibrary, GameConfig* config, const ZozizSettings* zozizSettings,
        std::vector<Entity*> zozizEntities = {});

  Entity* Spawn(const std::string& blueprintId, const SpawnInitializer& initialize) override;
  Entity* SpawnEmpty(const SpawnInitializer& initialize) override;

  /// Allocates the next entity id: "0", "1", "2" and so on.
  std::string GetEntityID() { return std::to_string(entityCounter_++); }

  void Dispose() override;

 private:
  Entity* Enter(std::unique_ptr<Entity> entity, const SpawnInitializer& initialize);
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity);
  void OnComponentAdded(Entity*, Component* component);

  EntitySet* entityLibrary_;
  GameConfig* config_;
  const ZozizSettings* zozizSettings_;
  std::vector<Entity*> zozizEntities_;
  std::vector<std::unique_ptr<Entity>> entities_;  // every entity ever spawned
  int32_t entityCounter_ = 0;
};

/// Removes an entity from the scene as soon as it gets a DeadComponent, and holds it from then on.
class Graveyard final : public BaseEntitySet {
 public:
  explicit Graveyard(EntitySet* scene);

  void Dispose() override;

 private:
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity);
  void OnComponentAdded(Entity* entity, Component* component);
  void Take(Entity* entity);

  EntitySet* scene_;
};

}  // namespace game

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "simulation/entities/entity_set.h"
#include "simulation/match/capabilities.h"

namespace game {

/// The live entities of a match. It makes them from blueprints, and gives each of their components the services that it
/// asks for, before anybody else in the match hears of it.
///
/// What it made lives until the match ends, also after it has left the scene.
class Scene final : public EntitySet, public SpawnMethod {
 public:
  /// Puts copies of the siege's own entities into the scene, and the originals into the library as blueprints.
  Scene(EntitySet* entityLibrary, GameConfig* config, const ZozizSettings* zozizSettings,
        std::vector<Entity*> zozizEntities = {});

  Entity* Spawn(const std::string& blueprintId, const SpawnInitializer& initialize) override;
  Entity* SpawnEmpty(const SpawnInitializer& initialize) override;

  /// Entities are numbered: "0", "1", "2". This takes the next number.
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
  std::vector<std::unique_ptr<Entity>> entities_;  // all that it ever made
  int32_t entityCounter_ = 0;
};

/// Takes the dead out of the scene, as soon as they are marked.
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

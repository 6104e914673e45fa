/*
 * Fills a match with entities and moves the dead ones out. Spawn and SpawnEmpty both go through
 * Enter, which stores the entity, runs the caller's initializer and registers it; the added events
 * then lead to OnComponentAdded, which injects the services. Graveyard listens to the same events
 * and takes over an entity once it is dead. The scene still owns that entity's memory.
 */
#include "simulation/match/scene.h"

#include "simulation/combat/health_component.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

Scene::Scene(EntitySet* entityLibrary, GameConfig* config, const ZozizSettings* zozizSettings,
             std::vector<Entity*> zozizEntities)
    : EntitySet(true),
      entityLibrary_(entityLibrary),
      config_(config),
      zozizSettings_(zozizSettings),
      zozizEntities_(std::move(zozizEntities)) {
  EntityAdded.Add<&Scene::OnEntityAdded>(this);
  ComponentAdded.Add<&Scene::OnComponentAdded>(this);
  // The handlers must be subscribed by now, or these entities would get no services. They take the
  // first ids: two of them become "0" and "1".
  for (Entity* entity : zozizEntities_) {
    entityLibrary_->Register(entity);
    Spawn(entity->UID(), nullptr);
  }
}

// An unknown blueprint gives null and uses up no entity id.
Entity* Scene::Spawn(const std::string& blueprintId, const SpawnInitializer& initialize) {
  const Entity* blueprint = entityLibrary_->Get(blueprintId);
  return blueprint ? Enter(blueprint->FlattenedCopy(GetEntityID()), initialize) : nullptr;
}

Entity* Scene::SpawnEmpty(const SpawnInitializer& initialize) {
  return Enter(std::make_unique<Entity>(GetEntityID()), initialize);
}

Entity* Scene::Enter(std::unique_ptr<Entity> made, const SpawnInitializer& initialize) {
  Entity* entity = entities_.emplace_back(std::move(made)).get();
  // Runs before registration, so the scene has not injected its services yet.
  if (initialize) initialize(entity);
  Register(entity);
  return entity;
}

void Scene::OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
  for (Component* component : entity->GetComponents<Component>()) OnComponentAdded(entity, component);
}

void Scene::OnComponentAdded(Entity*, Component* component) {
  if (auto* observer = ComponentAs<ISceneObserver>(component)) observer->SetSceneEntities(this);
  if (auto* observer = ComponentAs<IEntityLibraryObserver>(component)) observer->SetEntityLibrary(entityLibrary_);
  if (auto* spawner = ComponentAs<ISpawner>(component)) spawner->SetSpawner(this);
  if (auto* observer = ComponentAs<IConfigObserver>(component)) observer->SetConfig(config_);
  if (auto* observer = ComponentAs<IZozizSettingsObserver>(component)) observer->SetZozizSettings(zozizSettings_);
  // Last, so that Initialize can use the services set above.
  if (auto* initializable = ComponentAs<IInitializable>(component)) initializable->Initialize();
}

void Scene::Dispose() {
  // Undoes the constructor's registration, so that the library doesn't keep this match's
  // blueprints.
  for (Entity* entity : zozizEntities_) entityLibrary_->Unregister(entity);
  EntitySet::Dispose();
}

Graveyard::Graveyard(EntitySet* scene) : BaseEntitySet(true), scene_(scene) {
  scene_->EntityAdded.Add<&Graveyard::OnEntityAdded>(this);
  scene_->ComponentAdded.Add<&Graveyard::OnComponentAdded>(this);
  for (Entity* entity : scene_->Members()) OnEntityAdded(scene_, entity);
}

void Graveyard::OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
  if (IsDead(entity)) Take(entity);
}

void Graveyard::OnComponentAdded(Entity* entity, Component* component) {
  if (component->Type().Is(component_type<DeadComponent>)) Take(entity);
}

// The entity leaves the scene first, so it is not in both sets at once. A Timeline on the scene
// then unregisters its recordables, which drops their pending actions.
void Graveyard::Take(Entity* entity) {
  scene_->Unregister(entity);
  Register(entity);
}

void Graveyard::Dispose() {
  scene_->EntityAdded.Remove<&Graveyard::OnEntityAdded>(this);
  scene_->ComponentAdded.Remove<&Graveyard::OnComponentAdded>(this);
  BaseEntitySet::Dispose();
}

}  // namespace game

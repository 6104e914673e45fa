#include "simulation/entities/entity_library.h"

#include <fmt/format.h>

#include "simulation/entities/blueprint_components.h"

namespace game {

EntityLibrary::EntityLibrary(const core::EntityLibrary& stored) {
  for (const core::Entity& blueprint : stored.sentities()) {
    Entity* entity = entities_.emplace_back(std::make_unique<Entity>(blueprint)).get();
    entity->SetEntityLibrary(this);
    byId_[entity->UID()] = entity;
  }
  for (const auto& entity : entities_) {
    try {
      entity->ParseInitialize();
    } catch (const std::exception& error) {
      throw std::runtime_error(fmt::format("{} (entity '{}' of the document 'entities')", error.what(), entity->UID()));
    }
  }
  for (const auto& entity : entities_) CheckBlueprints(*entity);
  for (const auto& entity : entities_) entity->Freeze();  // may look at blueprints
}

void EntityLibrary::CheckBlueprints(const Entity& entity) const {
  size_t steps = 0;
  const Entity* blueprint = &entity;
  while (blueprint) {
    // In a ring, looking for what nobody has would never end.
    if (++steps > entities_.size()) {
      throw std::runtime_error(fmt::format("[EntityLibrary] Blueprint '{}' leads back to itself", entity.UID()));
    }
    const auto* instance = blueprint->TryGetOwnComponent<InstanceComponent>();
    blueprint = instance && !instance->Blueprint().empty() ? Get(instance->Blueprint()) : nullptr;
  }
}

Entity* EntityLibrary::Get(std::string_view id) const {
  const auto found = byId_.find(id);
  return found == byId_.end() ? nullptr : found->second;
}

Entity* EntityLibrary::Next(size_t* position) const {
  return *position < entities_.size() ? entities_[(*position)++].get() : nullptr;
}

}  // namespace game

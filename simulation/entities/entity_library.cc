#include "simulation/entities/entity_library.h"

#include <fmt/format.h>

#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"

namespace game {
namespace {

std::optional<std::string> GetRider(const Entity* mount) {
  try {
    return GetMountedEntityID(mount);
  } catch (const MissingBlueprintException&) {
    return std::nullopt;  // can't be spawned, so it carries nobody
  }
}

}  // namespace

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
  // In a ring, looking for what nobody has would never end.
  for (const auto& entity : entities_) CheckForRing(*entity, &GetBlueprint, "leads back to itself");
  // And a match would spawn rider after rider within one frame.
  for (const auto& entity : entities_) CheckForRing(*entity, &GetRider, "has riders without end");
  for (const auto& entity : entities_) entity->Freeze();  // may look at blueprints

  DataCheck check("entities", this);
  check.CheckEntities();
  check.ThrowErrors("[EntityLibrary]");
}

void EntityLibrary::CheckForRing(const Entity& start, Reference reference, const std::string& error) const {
  size_t steps = 0;
  const Entity* entity = &start;
  while (entity) {
    if (++steps > entities_.size()) {
      throw std::runtime_error(fmt::format("[EntityLibrary] Blueprint '{}' {}", start.UID(), error));
    }
    const std::optional<std::string> next = reference(entity);
    entity = next && !next->empty() ? Get(*next) : nullptr;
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

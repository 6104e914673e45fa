#include "simulation/entities/entity_library.h"

namespace game {

EntityLibrary::EntityLibrary(const core::EntityLibrary& stored) {
  DataCheck check("entities", this);
  for (const core::Entity& blueprint : stored.sentities()) {
    entities_.emplace_back(std::make_unique<Entity>(blueprint))->SetEntityLibrary(this);
  }
  check.SetPlacesOfBlueprints(*this);
  for (const auto& entity : entities_) {
    check.SetEntry(*entity);
    check.Advise(byId_.insert_or_assign(entity->UID(), entity.get()).second, "", "has the id of another one");
  }
  for (const auto& entity : entities_) check.CheckUnpacking(entity.get());
  check.ThrowErrors("[EntityLibrary]");
  check.CheckReferences();
  check.ThrowErrors("[EntityLibrary]");
  for (const auto& entity : entities_) entity->Freeze();  // Warm may look up other blueprints
  check.CheckEntities();
  check.ThrowErrors("[EntityLibrary]");
  advice_ = check.Findings();
}

Entity* EntityLibrary::Get(std::string_view id) const {
  const auto found = byId_.find(id);
  return found == byId_.end() ? nullptr : found->second;
}

Entity* EntityLibrary::Next(size_t* position) const {
  return *position < entities_.size() ? entities_[(*position)++].get() : nullptr;
}

}  // namespace game

// Subsets of an entity set, selected by a condition.
#pragma once

#include <functional>

#include "simulation/entities/entity_set.h"

namespace game {

using EntityCondition = std::function<bool(const Entity*)>;

/// A filtered view of another set. The condition is evaluated on every access and every event, so an entity whose
/// result changes enters or leaves the view without an event.
class EntitySetFilter final : public IReadOnlyEntitySet {
 public:
  EntitySetFilter(IReadOnlyEntitySet* parentSet, EntityCondition condition);

  size_t Size() const;
  /// Looks in the parent set and ignores the condition.
  Entity* Get(std::string_view id) const override { return parentSet_->Get(id); }

  Entity* Next(size_t* position) const override;
  int Version() const override { return parentSet_->Version(); }

  void Dispose();

 private:
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity);
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity);
  void OnComponentAdded(Entity* entity, Component* component);
  void OnComponentRemoved(Entity* entity, Component* component);

  IReadOnlyEntitySet* parentSet_;
  EntityCondition condition_;
};

/// Holds the entities that met the condition when they joined the parent set. A member is tested again whenever it
/// gains or loses a component, and removed if it fails. An entity that starts to meet the condition later is added only
/// by `Revalidate`.
class EntitySubset final : public BaseEntitySet {
 public:
  EntitySubset(IReadOnlyEntitySet* parentSet, EntityCondition condition);

  using BaseEntitySet::Unregister;

  /// Removes members that fail the condition, then adds all entities of the parent set that meet it.
  void Revalidate();

  void Dispose() override;

 private:
  bool KeepsMember(Entity* entity) override;
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity);
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) { Unregister(entity); }

  IReadOnlyEntitySet* parentSet_;
  EntityCondition condition_;
};

}  // namespace game

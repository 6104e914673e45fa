// The part of a set whose entities meet a condition.
#pragma once

#include <functional>

#include "simulation/entities/entity_set.h"

namespace game {

using EntityCondition = std::function<bool(const Entity*)>;

/// Shows another set through a condition, which is asked anew at every look and every event. So an entity that starts
/// or stops to meet it comes or goes without an event.
class EntitySetFilter final : public IReadOnlyEntitySet {
 public:
  EntitySetFilter(IReadOnlyEntitySet* parentSet, EntityCondition condition);

  size_t Size() const;
  /// Any member of the other set, whether it meets the condition or not.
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

/// Keeps those of another set's entities that met the condition when they joined it, and drops each that doesn't meet
/// it any more when its components change. Who starts to meet it later is found by `Revalidate`.
class EntitySubset final : public BaseEntitySet {
 public:
  EntitySubset(IReadOnlyEntitySet* parentSet, EntityCondition condition);

  using BaseEntitySet::Unregister;

  /// Asks the condition of all members, then of the whole other set.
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

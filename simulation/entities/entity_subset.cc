#include "simulation/entities/entity_subset.h"

#include <utility>

namespace game {

EntitySetFilter::EntitySetFilter(IReadOnlyEntitySet* parentSet, EntityCondition condition)
    : parentSet_(parentSet), condition_(std::move(condition)) {
  parentSet_->EntityAdded.Add<&EntitySetFilter::OnEntityAdded>(this);
  parentSet_->EntityRemoved.Add<&EntitySetFilter::OnEntityRemoved>(this);
  parentSet_->ComponentAdded.Add<&EntitySetFilter::OnComponentAdded>(this);
  parentSet_->ComponentRemoved.Add<&EntitySetFilter::OnComponentRemoved>(this);
}

size_t EntitySetFilter::Size() const { return Members().size(); }

Entity* EntitySetFilter::Next(size_t* position) const {
  Entity* entity = parentSet_->Next(position);
  while (entity && !condition_(entity)) entity = parentSet_->Next(position);
  return entity;
}

void EntitySetFilter::OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
  if (condition_(entity)) EntityAdded.Raise(this, entity);
}

void EntitySetFilter::OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) {
  if (condition_(entity)) EntityRemoved.Raise(this, entity);
}

void EntitySetFilter::OnComponentAdded(Entity* entity, Component* component) {
  if (condition_(entity)) ComponentAdded.Raise(entity, component);
}

void EntitySetFilter::OnComponentRemoved(Entity* entity, Component* component) {
  if (condition_(entity)) ComponentRemoved.Raise(entity, component);
}

void EntitySetFilter::Dispose() {
  parentSet_->EntityAdded.Remove<&EntitySetFilter::OnEntityAdded>(this);
  parentSet_->EntityRemoved.Remove<&EntitySetFilter::OnEntityRemoved>(this);
  parentSet_->ComponentAdded.Remove<&EntitySetFilter::OnComponentAdded>(this);
  parentSet_->ComponentRemoved.Remove<&EntitySetFilter::OnComponentRemoved>(this);
  EntityAdded.Clear();
  EntityRemoved.Clear();
  ComponentAdded.Clear();
  ComponentRemoved.Clear();
}

EntitySubset::EntitySubset(IReadOnlyEntitySet* parentSet, EntityCondition condition)
    : BaseEntitySet(false), parentSet_(parentSet), condition_(std::move(condition)) {
  parentSet_->EntityAdded.Add<&EntitySubset::OnEntityAdded>(this);
  parentSet_->EntityRemoved.Add<&EntitySubset::OnEntityRemoved>(this);
  Revalidate();
}

void EntitySubset::Revalidate() {
  for (Entity* member : Members()) KeepsMember(member);
  for (Entity* entity : *parentSet_) OnEntityAdded(parentSet_, entity);
}

bool EntitySubset::KeepsMember(Entity* entity) {
  if (condition_(entity)) return true;
  Unregister(entity);
  return false;
}

void EntitySubset::OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
  if (condition_(entity)) Register(entity);
}

void EntitySubset::Dispose() {
  parentSet_->EntityAdded.Remove<&EntitySubset::OnEntityAdded>(this);
  parentSet_->EntityRemoved.Remove<&EntitySubset::OnEntityRemoved>(this);
  BaseEntitySet::Dispose();
}

}  // namespace game

#include "simulation/entities/entity_set.h"

#include <algorithm>

namespace game {

std::vector<Entity*> IReadOnlyEntitySet::Members() const {
  std::vector<Entity*> members;
  for (Entity* entity : *this) members.push_back(entity);
  return members;
}

bool IReadOnlyEntitySet::Contains(const Entity* entity) const {
  const std::string bytes = ProtoUtils::ToBytes(entity->StoredForm());
  for (const Entity* member : *this) {
    if (member->UID() == entity->UID() && ProtoUtils::ToBytes(member->StoredForm()) == bytes) return true;
  }
  return false;
}

IReadOnlyEntitySet::Iterator& IReadOnlyEntitySet::Iterator::operator++() {
  if (set_->Version() != version_) {
    throw std::logic_error("[EntitySet] The members changed while somebody went through them");
  }
  entity_ = set_->Next(&position_);
  return *this;
}

Entity* BaseEntitySet::Get(std::string_view id) const {
  if (id.empty()) return nullptr;
  Entity* const* member = members_.Find(id);
  return member ? *member : nullptr;
}

void BaseEntitySet::Register(Entity* entity) {
  if (!members_.Insert(entity->UID(), entity)) return;
  Follow(entity);
  EntityAdded.Raise(this, entity);
}

void BaseEntitySet::Unregister(Entity* entity) {
  Entity* const* member = members_.Find(entity->UID());
  if (!member) return;
  Unfollow(*member);  // the member may be a different object with the same id
  members_.Remove(entity->UID());
  EntityRemoved.Raise(this, entity);
  entity->Departed.Raise(this, entity);
}

// Frozen blueprints raise no events, and subscribing to them wouldn't be thread-safe: several matches share them.

void BaseEntitySet::Follow(Entity* entity) {
  if (entity->IsFrozen()) return;
  entity->Changed.Add<&BaseEntitySet::OnMemberChanged>(this);
}

void BaseEntitySet::Unfollow(Entity* entity) {
  if (entity->IsFrozen()) return;
  entity->Changed.Remove<&BaseEntitySet::OnMemberChanged>(this);
}

void BaseEntitySet::OnMemberChanged(Entity* entity, EntityChange change, Component* component) {
  if (change == EntityChange::BeforeDestroy) {
    Unregister(entity);
  } else if (KeepsMember(entity)) {
    (change == EntityChange::ComponentAdded ? ComponentAdded : ComponentRemoved).Raise(entity, component);
  }
}

void BaseEntitySet::ClearMembers() {
  for (Entity* entity : *this) Unfollow(entity);
  members_.Clear();
}

void BaseEntitySet::Dispose() {
  EntityAdded.Clear();
  EntityRemoved.Clear();
  ComponentAdded.Clear();
  ComponentRemoved.Clear();
  for (Entity* entity : Members()) {
    Unfollow(entity);
    if (disposeMembers_ && !entity->IsFrozen()) entity->Dispose();
  }
  members_.Clear();
}

Entity* BaseEntitySet::Next(size_t* position) const {
  const auto* entry = members_.Next(position);
  return entry ? entry->second : nullptr;
}

bool CompoundEntitySet::Contains(const IReadOnlyEntitySet* subset) const {
  return std::find(subsets_.begin(), subsets_.end(), subset) != subsets_.end();
}

bool CompoundEntitySet::AddSubset(IReadOnlyEntitySet* subset) {
  if (Contains(subset)) return false;
  subsets_.push_back(subset);
  subset->EntityAdded.Add<&CompoundEntitySet::OnEntityAdded>(this);
  subset->EntityRemoved.Add<&CompoundEntitySet::OnEntityRemoved>(this);
  for (Entity* entity : *subset) Register(entity);
  return true;
}

bool CompoundEntitySet::RemoveSubset(IReadOnlyEntitySet* subset) {
  if (std::erase(subsets_, subset) == 0) return false;
  Unfollow(subset);
  for (Entity* entity : Members()) {
    const bool isStillHeld = std::any_of(subsets_.begin(), subsets_.end(),
                                         [&](const IReadOnlyEntitySet* other) { return other->Contains(entity); });
    if (!isStillHeld) Unregister(entity);
  }
  return true;
}

void CompoundEntitySet::Unfollow(IReadOnlyEntitySet* subset) {
  subset->EntityAdded.Remove<&CompoundEntitySet::OnEntityAdded>(this);
  subset->EntityRemoved.Remove<&CompoundEntitySet::OnEntityRemoved>(this);
}

void CompoundEntitySet::Dispose() {
  for (IReadOnlyEntitySet* subset : subsets_) Unfollow(subset);
  subsets_.clear();
  BaseEntitySet::Dispose();
}

}  // namespace game

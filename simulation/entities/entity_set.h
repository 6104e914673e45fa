#pragma once

#include <iterator>
#include <string_view>
#include <vector>

#include "simulation/entities/entity.h"
#include "simulation/entities/ordered_table.h"

namespace game {

/// A collection of entities that can be observed through events. Each event is raised after the set has changed.
class IReadOnlyEntitySet {
 public:
  IReadOnlyEntitySet() = default;
  IReadOnlyEntitySet(const IReadOnlyEntitySet&) = delete;
  IReadOnlyEntitySet& operator=(const IReadOnlyEntitySet&) = delete;
  virtual ~IReadOnlyEntitySet() = default;

  Event<IReadOnlyEntitySet*, Entity*> EntityAdded;
  Event<IReadOnlyEntitySet*, Entity*> EntityRemoved;
  Event<Entity*, Component*> ComponentAdded;  // raised for the components of members
  Event<Entity*, Component*> ComponentRemoved;

  /// The member with that id, or null.
  virtual Entity* Get(std::string_view id) const = 0;

  /// Whether a member has the same id and the same serialised components as the entity.
  virtual bool Contains(const Entity* entity) const;

  /// Iterates over the members in order. Incrementing throws if the set has changed since the iteration began.
  class Iterator;
  Iterator begin() const;
  std::default_sentinel_t end() const { return {}; }

  /// A copy of the member list, for loops that change the set.
  std::vector<Entity*> Members() const;

  // For iterators. Public so that a set which wraps another one can forward to it.

  /// The first member at or after `position`, or null. Advances `position` past that member.
  virtual Entity* Next(size_t* position) const = 0;

  /// Changes whenever a member is added or removed.
  virtual int Version() const = 0;
};

class IReadOnlyEntitySet::Iterator {
 public:
  explicit Iterator(const IReadOnlyEntitySet* set) : set_(set), version_(set->Version()) {
    entity_ = set_->Next(&position_);
  }
  Entity* operator*() const { return entity_; }
  Iterator& operator++();
  bool operator==(std::default_sentinel_t) const { return !entity_; }

 private:
  const IReadOnlyEntitySet* set_;
  int version_;
  size_t position_ = 0;
  Entity* entity_;
};

inline IReadOnlyEntitySet::Iterator IReadOnlyEntitySet::begin() const { return Iterator(this); }

/// Stores its members by id, in OrderedTable order, and subscribes to their events.
class BaseEntitySet : public IReadOnlyEntitySet {
 public:
  /// If `disposeMembers` is true, disposing the set also disposes its members.
  explicit BaseEntitySet(bool disposeMembers) : disposeMembers_(disposeMembers) {}

  size_t Size() const { return members_.Size(); }
  /// Returns null for an empty id, even if a member has that id.
  Entity* Get(std::string_view id) const override;
  /// Whether a member has the same id.
  bool Contains(const Entity* entity) const override { return members_.Find(entity->UID()) != nullptr; }

  /// Removes all members and event handlers, without raising the set's events.
  virtual void Dispose();

 protected:
  /// Does nothing if the set has a member with the same id.
  void Register(Entity* entity);
  void Unregister(Entity* entity);
  void ClearMembers();

  /// Called when a member gains or loses a component. An override that removes the member returns false, and the
  /// component event is then not forwarded.
  virtual bool KeepsMember(Entity*) { return true; }

  Entity* Next(size_t* position) const override;
  int Version() const override { return members_.Version(); }

 private:
  void Follow(Entity* entity);
  void Unfollow(Entity* entity);
  void OnMemberChanged(Entity* entity, EntityChange change, Component* component);

  OrderedTable<std::string_view, Entity*> members_;  // the keys point into the members' id strings
  bool disposeMembers_;
};

class EntitySet : public BaseEntitySet {
 public:
  using BaseEntitySet::BaseEntitySet;
  /// Starts with the members of another set.
  explicit EntitySet(const IReadOnlyEntitySet& members) : BaseEntitySet(false) { RegisterBatch(members); }

  using BaseEntitySet::Register;
  using BaseEntitySet::Unregister;
  /// Takes a list of entities or another set.
  void RegisterBatch(const auto& entities) {
    for (Entity* entity : entities) Register(entity);
  }
};

/// The union of several sets. An entity that is in two of them is removed as soon as it leaves either.
class CompoundEntitySet final : public BaseEntitySet {
 public:
  CompoundEntitySet() : BaseEntitySet(false) {}

  /// These return false if nothing changed.
  bool AddSubset(IReadOnlyEntitySet* subset);
  bool RemoveSubset(IReadOnlyEntitySet* subset);

  using BaseEntitySet::Contains;
  bool Contains(const IReadOnlyEntitySet* subset) const;

  void Dispose() override;

 private:
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) { Register(entity); }
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) { Unregister(entity); }
  void Unfollow(IReadOnlyEntitySet* subset);

  std::vector<IReadOnlyEntitySet*> subsets_;
};

}  // namespace game

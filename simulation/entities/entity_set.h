#pragma once

#include <iterator>
#include <string_view>
#include <vector>

#include "simulation/entities/entity.h"
#include "simulation/entities/ordered_table.h"

namespace game {

/// A live collection of entities, to be followed through its events. Each is raised after the set has changed.
class IReadOnlyEntitySet {
 public:
  IReadOnlyEntitySet() = default;
  IReadOnlyEntitySet(const IReadOnlyEntitySet&) = delete;
  IReadOnlyEntitySet& operator=(const IReadOnlyEntitySet&) = delete;
  virtual ~IReadOnlyEntitySet() = default;

  Event<IReadOnlyEntitySet*, Entity*> EntityAdded;
  Event<IReadOnlyEntitySet*, Entity*> EntityRemoved;
  Event<Entity*, Component*> ComponentAdded;  // of a member
  Event<Entity*, Component*> ComponentRemoved;

  /// The member with that id, or none.
  virtual Entity* Get(std::string_view id) const = 0;

  /// Whether a member equals the entity: it has the same id and the same stored components.
  virtual bool Contains(const Entity* entity) const;

  /// Goes through the members in their order. Changing the set meanwhile is an error at the next step.
  class Iterator;
  Iterator begin() const;
  std::default_sentinel_t end() const { return {}; }

  /// A copy of the members, for those who change the set while they go through it.
  std::vector<Entity*> Members() const;

  // What an iterator needs, also that of a set which shows another one.

  /// The first member at the position or behind it, or none. The position moves behind that member.
  virtual Entity* Next(size_t* position) const = 0;

  /// How often the members changed.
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

/// Keeps its members by id, in the order of OrderedTable, and follows their events.
class BaseEntitySet : public IReadOnlyEntitySet {
 public:
  /// The members are disposed with the set if `disposeMembers` says so.
  explicit BaseEntitySet(bool disposeMembers) : disposeMembers_(disposeMembers) {}

  size_t Size() const { return members_.Size(); }
  /// The empty id finds nobody, even if a member has it.
  Entity* Get(std::string_view id) const override;
  /// Whether a member has the same id.
  bool Contains(const Entity* entity) const override { return members_.Find(entity->UID()) != nullptr; }

  /// Lets go of all members and all handlers, without telling anybody.
  virtual void Dispose();

 protected:
  /// Does nothing if the set has a member with the same id.
  void Register(Entity* entity);
  void Unregister(Entity* entity);
  void ClearMembers();

  /// Is asked when a member gained or lost a component. A set that gives the member up says so, and the event ends
  /// here.
  virtual bool KeepsMember(Entity*) { return true; }

  Entity* Next(size_t* position) const override;
  int Version() const override { return members_.Version(); }

 private:
  void Follow(Entity* entity);
  void Unfollow(Entity* entity);
  void OnComponentAdded(Entity* entity, Component* component) {
    if (KeepsMember(entity)) ComponentAdded.Raise(entity, component);
  }
  void OnComponentRemoved(Entity* entity, Component* component) {
    if (KeepsMember(entity)) ComponentRemoved.Raise(entity, component);
  }
  void OnBeforeDestroy(Entity* entity) { Unregister(entity); }

  OrderedTable<std::string_view, Entity*> members_;  // the keys are the members' own ids
  bool disposeMembers_;
};

class EntitySet : public BaseEntitySet {
 public:
  using BaseEntitySet::BaseEntitySet;
  /// Starts with the members of another set.
  explicit EntitySet(const IReadOnlyEntitySet& members) : BaseEntitySet(false) {
    for (Entity* entity : members) Register(entity);
  }

  using BaseEntitySet::Register;
  using BaseEntitySet::Unregister;
};

/// The members of several sets together. One that is in two of them leaves with the first that it leaves.
class CompoundEntitySet final : public BaseEntitySet {
 public:
  CompoundEntitySet() : BaseEntitySet(false) {}

  /// False if nothing changed.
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

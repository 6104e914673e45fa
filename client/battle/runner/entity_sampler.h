#pragma once

#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "simulation/entities/entity_set.h"
#include "simulation/match/game_item.h"
#include "simulation/match/recordable.h"
#include "simulation/physics/transform_component.h"

namespace game {

/// Takes a snapshot of every view component that is added, changed or removed, at the exact time of the event. It runs
/// on the model thread, and never changes the match.
class EntitySampler {
 public:
  /// The entities that are in the set already count as added.
  EntitySampler(IReadOnlyEntitySet* entitySet, const IGameTimeProvider* timeProvider);
  EntitySampler(const EntitySampler&) = delete;
  EntitySampler& operator=(const EntitySampler&) = delete;

  /// Replaces the list with the records since the last call: one for each entity that had an event. New entities are in
  /// the order in which they appeared. The list's memory is reused, because a large allocation in every frame slows
  /// down the small ones.
  void Flush(std::vector<std::shared_ptr<const GameItem>>* records);
  void Dispose();

 private:
  struct Placement {
    explicit Placement(const TransformComponent& transform)
        : Position(transform.Position()), Rotation(transform.Rotation()), Scale(transform.Scale()) {}
    bool operator==(const Placement&) const = default;

    Fixed3 Position, Rotation, Scale;
  };

  /// It subscribes to its entity's components itself, so that a change needs no look-up.
  struct EntityInfo {
    void OnChanged(Component* component) { Sampler->OnChanged(this, component); }

    EntitySampler* Sampler;
    const game::Entity* Entity;
    Fixed StartTime;
    size_t Number;
    GameItem* Record = nullptr;                   // null until the first event after a flush
    const Component* LastAtEnd = nullptr;         // its last entry in `changedAtEnd_`
    std::optional<Placement> LastPlacement = {};  // as of its last snapshot
  };

  struct Change {
    EntityInfo* Info;
    const Component* Changed;
  };

  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity);
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity);
  void OnComponentAdded(Entity* entity, Component* component);
  void OnComponentRemoved(Entity* entity, Component* component);
  void OnChanged(EntityInfo* info, const Component* component);
  void Sample(EntityInfo* info, const Component& component, ComponentSnapshot::Type type);
  GameItem* GetRecord(EntityInfo* info);
  static bool NotePlacement(EntityInfo* info, const Component& component);

  IReadOnlyEntitySet* entitySet_;
  const IGameTimeProvider* timeProvider_;
  std::vector<std::shared_ptr<const GameItem>> gameItems_;
  std::unordered_map<const Entity*, EntityInfo> entities_;
  size_t entityCount_ = 0;             // of all that have ever been added
  std::vector<EntityInfo*> recorded_;  // those that have a record
  std::vector<Change> changedAtEnd_;   // may hold one twice
};

}  // namespace game

#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "simulation/entities/entity_set.h"
#include "simulation/match/game_item.h"
#include "simulation/match/recordable.h"

namespace game {

/// Takes a snapshot of every view component that is added, changed or removed, at the exact time of the event. It runs
/// on the model thread, and never changes the match.
class EntitySampler {
 public:
  /// The entities that are in the set already count as added.
  EntitySampler(IReadOnlyEntitySet* entitySet, const IGameTimeProvider* timeProvider);
  EntitySampler(const EntitySampler&) = delete;
  EntitySampler& operator=(const EntitySampler&) = delete;

  /// The records since the last call: one for each entity that had an event, in the order of their first events.
  std::vector<std::shared_ptr<const GameItem>> Flush();
  void Dispose();

 private:
  /// It subscribes to its entity's components itself, so that a change needs no look-up.
  struct EntityInfo {
    void OnChanged(Component* component) { Sampler->Sample(this, *component, ComponentSnapshot::Type::Change); }

    EntitySampler* Sampler;
    const game::Entity* Entity;
    Fixed StartTime;
    GameItem* Record = nullptr;
    int64_t RecordFlush = -1;  // the value of `flushes_` for which `Record` is valid
  };

  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity);
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity);
  void OnComponentAdded(Entity* entity, Component* component);
  void OnComponentRemoved(Entity* entity, Component* component);
  void Sample(EntityInfo* info, const Component& component, ComponentSnapshot::Type type);
  GameItem* GetRecord(EntityInfo* info);

  IReadOnlyEntitySet* entitySet_;
  const IGameTimeProvider* timeProvider_;
  std::vector<std::shared_ptr<const GameItem>> gameItems_;
  std::unordered_map<const Entity*, EntityInfo> entities_;
  int64_t flushes_ = 0;
};

}  // namespace game

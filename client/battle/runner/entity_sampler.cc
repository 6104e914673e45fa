#include "client/battle/runner/entity_sampler.h"

#include <algorithm>
#include <utility>

#include "simulation/abilities/timed_components.h"
#include "simulation/combat/health_component.h"
#include "simulation/entities/entity.h"

namespace game {
namespace {

/// Another timed component of the same class that is shown, or null.
const Component* FindSuccessor(const Entity& entity, const Component& removed) {
  if (!ComponentAs<ExpiringComponent>(&removed)) return nullptr;
  for (const ExpiringComponent* other : entity.GetOwnComponents<ExpiringComponent>()) {
    const auto* hideable = ComponentAs<IHideableComponent>(other);
    if (other != &removed && &other->Type() == &removed.Type() && !(hideable && hideable->ShouldBeHidden()))
      return other;
  }
  return nullptr;
}

}  // namespace

EntitySampler::EntitySampler(IReadOnlyEntitySet* entitySet, const IGameTimeProvider* timeProvider)
    : entitySet_(entitySet), timeProvider_(timeProvider) {
  entitySet_->EntityAdded.Add<&EntitySampler::OnEntityAdded>(this);
  entitySet_->EntityRemoved.Add<&EntitySampler::OnEntityRemoved>(this);
  entitySet_->ComponentAdded.Add<&EntitySampler::OnComponentAdded>(this);
  entitySet_->ComponentRemoved.Add<&EntitySampler::OnComponentRemoved>(this);
  for (Entity* entity : *entitySet_) OnEntityAdded(entitySet_, entity);
}

void EntitySampler::Flush(std::vector<std::shared_ptr<const GameItem>>* records) {
  records->clear();
  for (const auto& [info, component] : changedAtEnd_) {
    info->LastAtEnd = nullptr;
    Sample(info, *component, ComponentSnapshot::Type::Change);
  }
  changedAtEnd_.clear();
  for (EntityInfo* info : recorded_) info->Record = nullptr;
  recorded_.clear();
  records->swap(gameItems_);
}

void EntitySampler::Dispose() {
  entitySet_->EntityAdded.Remove<&EntitySampler::OnEntityAdded>(this);
  entitySet_->EntityRemoved.Remove<&EntitySampler::OnEntityRemoved>(this);
  entitySet_->ComponentAdded.Remove<&EntitySampler::OnComponentAdded>(this);
  entitySet_->ComponentRemoved.Remove<&EntitySampler::OnComponentRemoved>(this);
  for (auto& [entity, info] : entities_) {
    for (IObservable* observable : entity->GetComponents<IObservable>()) {
      observable->Changed.Remove<&EntityInfo::OnChanged>(&info);
    }
  }
  recorded_.clear();
  changedAtEnd_.clear();
  entities_.clear();
  gameItems_.clear();
}

void EntitySampler::OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
  // A handler before ours may have removed the entity again.
  if (entitySet_->Get(entity->UID()) != entity) return;
  entities_.try_emplace(entity, EntityInfo{this, entity, timeProvider_->CurrentTime(), ++entityCount_});
  for (Component* component : entity->GetComponents<Component>()) OnComponentAdded(entity, component);
}

void EntitySampler::OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) {
  const auto found = entities_.find(entity);
  if (found == entities_.end()) return;
  EntityInfo& info = found->second;
  if (std::exchange(info.LastAtEnd, nullptr)) {
    std::erase_if(changedAtEnd_, [&](const Change& change) { return change.Info == &info; });
  }
  GetRecord(&info)->EndTime = timeProvider_->CurrentTime();
  for (Component* component : entity->GetComponents<Component>()) OnComponentRemoved(entity, component);
  // An entity leaves the scene as soon as it is marked dead, before we hear of the mark. The view needs it all the
  // same.
  if (const auto* dead = entity->TryGetComponent<DeadComponent>()) {
    Sample(&info, *dead, ComponentSnapshot::Type::First);
  }
  std::erase(recorded_, &info);
  entities_.erase(found);
}

void EntitySampler::OnComponentAdded(Entity* entity, Component* component) {
  if (!ComponentAs<IViewComponent>(component)) return;
  // Handlers before ours may add components to a new entity. Those are sampled with the entity, a moment later.
  const auto found = entities_.find(entity);
  if (found == entities_.end() || !component->Owner()) return;
  Sample(&found->second, *component, ComponentSnapshot::Type::First);
  if (auto* observable = ComponentAs<IObservable>(component)) {
    observable->Changed.Add<&EntityInfo::OnChanged>(&found->second);
  }
}

void EntitySampler::OnComponentRemoved(Entity* entity, Component* component) {
  if (!ComponentAs<IViewComponent>(component)) return;
  const auto found = entities_.find(entity);
  if (found == entities_.end()) return;
  EntityInfo& info = found->second;
  if (info.LastAtEnd) {
    std::erase_if(changedAtEnd_, [component](const Change& change) { return change.Changed == component; });
  }
  // The view keeps one component per class, so a renewed or stacked effect must stay shown when the first one ends.
  const Component* successor = info.Record && info.Record->EndTime ? nullptr : FindSuccessor(*entity, *component);
  successor ? Sample(&info, *successor, ComponentSnapshot::Type::Change)
            : Sample(&info, *component, ComponentSnapshot::Type::Final);
  if (auto* observable = ComponentAs<IObservable>(component)) {
    observable->Changed.Remove<&EntityInfo::OnChanged>(&info);
  }
}

void EntitySampler::OnChanged(EntityInfo* info, const Component* component) {
  if (timeProvider_->CurrentTime() < timeProvider_->FrameEndTime()) {
    return Sample(info, *component, ComponentSnapshot::Type::Change);
  }
  // Units turn, move and push each other at the end of the frame. Of snapshots with the same time only the last would
  // be kept, so `Flush` takes that one.
  if (std::exchange(info->LastAtEnd, component) != component) changedAtEnd_.push_back({info, component});
}

/// Returns false for the transform of an entity that is where its last snapshot shows it. Units that fight on the spot
/// set theirs in every frame, and need no new snapshots.
bool EntitySampler::NotePlacement(EntityInfo* info, const Component& component) {
  const auto* transform = ComponentAs<TransformComponent>(&component);
  if (!transform) return true;
  const Placement placement(*transform);
  if (info->LastPlacement == placement) return false;
  info->LastPlacement = placement;
  return true;
}

void EntitySampler::Sample(EntityInfo* info, const Component& component, ComponentSnapshot::Type type) {
  if (!NotePlacement(info, component) && type == ComponentSnapshot::Type::Change) return;
  std::shared_ptr<Component> copy = component.SharedClone();
  // Most timed components are sampled only once, before their first update.
  if (auto* timed = ComponentAs<ExpiringComponent>(copy.get())) timed->StartAt(timeProvider_->CurrentTime());
  GetRecord(info)->Add({timeProvider_->CurrentTime(), type, std::move(copy)});
}

GameItem* EntitySampler::GetRecord(EntityInfo* info) {
  if (!info->Record) {
    auto record = std::make_shared<GameItem>(info->Entity->UID(), info->StartTime);
    record->Number = info->Number;
    info->Record = record.get();
    recorded_.push_back(info);
    gameItems_.push_back(std::move(record));
  }
  return info->Record;
}

}  // namespace game

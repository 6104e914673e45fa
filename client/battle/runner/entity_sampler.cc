#include "client/battle/runner/entity_sampler.h"

#include <utility>

#include "simulation/entities/entity.h"

namespace game {

EntitySampler::EntitySampler(IReadOnlyEntitySet* entitySet, const IGameTimeProvider* timeProvider)
    : entitySet_(entitySet), timeProvider_(timeProvider) {
  entitySet_->EntityAdded.Add<&EntitySampler::OnEntityAdded>(this);
  entitySet_->EntityRemoved.Add<&EntitySampler::OnEntityRemoved>(this);
  entitySet_->ComponentAdded.Add<&EntitySampler::OnComponentAdded>(this);
  entitySet_->ComponentRemoved.Add<&EntitySampler::OnComponentRemoved>(this);
  for (Entity* entity : *entitySet_) OnEntityAdded(entitySet_, entity);
}

std::vector<std::shared_ptr<const GameItem>> EntitySampler::Flush() {
  ++flushes_;
  auto items = std::exchange(gameItems_, {});
  gameItems_.reserve(items.size());
  return items;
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
  entities_.clear();
  gameItems_.clear();
}

void EntitySampler::OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
  // A handler before ours may have removed the entity again.
  if (entitySet_->Get(entity->UID()) != entity) return;
  entities_.try_emplace(entity, EntityInfo{this, entity, timeProvider_->CurrentTime()});
  for (Component* component : entity->GetComponents<Component>()) OnComponentAdded(entity, component);
}

void EntitySampler::OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) {
  const auto found = entities_.find(entity);
  if (found == entities_.end()) return;
  GetRecord(&found->second)->EndTime = timeProvider_->CurrentTime();
  for (Component* component : entity->GetComponents<Component>()) OnComponentRemoved(entity, component);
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
  Sample(&found->second, *component, ComponentSnapshot::Type::Final);
  if (auto* observable = ComponentAs<IObservable>(component)) {
    observable->Changed.Remove<&EntityInfo::OnChanged>(&found->second);
  }
}

void EntitySampler::Sample(EntityInfo* info, const Component& component, ComponentSnapshot::Type type) {
  GetRecord(info)->Add({timeProvider_->CurrentTime(), type, component.Clone()});
}

GameItem* EntitySampler::GetRecord(EntityInfo* info) {
  if (info->RecordFlush != flushes_) {
    auto record = std::make_shared<GameItem>(info->Entity->UID(), info->StartTime);
    info->Record = record.get();
    info->RecordFlush = flushes_;
    gameItems_.push_back(std::move(record));
  }
  return info->Record;
}

}  // namespace game

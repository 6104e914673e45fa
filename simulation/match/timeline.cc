/*
 * Keeps the recorder's list in step with an entity set. The four handlers turn added and removed
 * entities and components into Register and Unregister calls, and the constructor does the same
 * for the entities already there. Unregistering also deletes the pending actions that belong to
 * the component.
 */
#include "simulation/match/timeline.h"

namespace game {

Timeline::Timeline(IReadOnlyEntitySet* entitySet, Fixed frameDuration)
    : Recorder(frameDuration), entitySet_(entitySet) {
  entitySet_->EntityAdded.Add<&Timeline::OnEntityAdded>(this);
  entitySet_->EntityRemoved.Add<&Timeline::OnEntityRemoved>(this);
  entitySet_->ComponentAdded.Add<&Timeline::OnComponentAdded>(this);
  entitySet_->ComponentRemoved.Add<&Timeline::OnComponentRemoved>(this);
  for (Entity* entity : *entitySet_) OnEntityAdded(entitySet_, entity);
}

void Timeline::OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
  // Iterate over a copy. While actions are running, Register updates the recordable immediately, which may add or
  // destroy components or dispose the entity. Added ones are registered by OnComponentAdded; removed ones are skipped.
  std::vector<IRecordable*> recordables;
  for (IRecordable* recordable : entity->GetComponents<IRecordable>()) recordables.push_back(recordable);
  for (IRecordable* recordable : recordables) {
    // Compares addresses without dereferencing, because an earlier Register may have led to the
    // recordable's destruction.
    const auto isSame = [=](const IRecordable* held) { return held == recordable; };
    if (entity->TryGetComponent<IRecordable>(isSame)) Register(recordable);
  }
}

// Some may not be registered yet if the entity is disposed during OnEntityAdded; Unregister
// ignores those.
void Timeline::OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) {
  for (IRecordable* recordable : entity->GetComponents<IRecordable>()) Unregister(recordable);
}

void Timeline::OnComponentAdded(Entity*, Component* component) {
  if (auto* recordable = ComponentAs<IRecordable>(component)) Register(recordable);
}

void Timeline::OnComponentRemoved(Entity*, Component* component) {
  if (auto* recordable = ComponentAs<IRecordable>(component)) Unregister(recordable);
}

// Unsubscribes before the lists are cleared, so later changes to the set can't fill them again.
// The set must still exist.
void Timeline::Dispose() {
  entitySet_->EntityAdded.Remove<&Timeline::OnEntityAdded>(this);
  entitySet_->EntityRemoved.Remove<&Timeline::OnEntityRemoved>(this);
  entitySet_->ComponentAdded.Remove<&Timeline::OnComponentAdded>(this);
  entitySet_->ComponentRemoved.Remove<&Timeline::OnComponentRemoved>(this);
  Recorder::Dispose();
}

}  // namespace game

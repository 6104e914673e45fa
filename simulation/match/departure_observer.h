#pragma once

#include "simulation/entities/entity_set.h"
#include "simulation/match/capabilities.h"

namespace game {

/// Calls OnDeparture when the component's entity leaves the scene, for any reason. `Class` is the derived class.
template <class Class>
class DepartureObserver : public ISceneObserver {
 public:
  void SetSceneEntities(IReadOnlyEntitySet* scene) override {
    if (SceneEntities()) SceneEntities()->EntityRemoved.template Remove<&DepartureObserver::OnEntityRemoved>(this);
    ISceneObserver::SetSceneEntities(scene);
    if (scene) scene->EntityRemoved.template Add<&DepartureObserver::OnEntityRemoved>(this);
  }

 private:
  virtual void OnDeparture() = 0;

  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity) {
    if (entity != static_cast<Class*>(this)->Owner()) return;
    // Unsubscribe now: thousands of entities leave a long match, and each removal calls every remaining subscriber.
    SetSceneEntities(nullptr);
    OnDeparture();
  }
};

}  // namespace game

#pragma once

#include "simulation/entities/entity_set.h"
#include "simulation/match/capabilities.h"

namespace game {

/// Is told when its own entity leaves the match, however that comes. `Class` is the component's own class.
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
    // Thousands of entities leave a long match, and every removal asks all that still listen.
    SetSceneEntities(nullptr);
    OnDeparture();
  }
};

}  // namespace game

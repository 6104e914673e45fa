#pragma once

#include "simulation/entities/entity_set.h"
#include "simulation/match/capabilities.h"

namespace game {

/// Calls OnDeparture when the component's entity leaves the scene, for any reason. `Class` is the derived class.
template <class Class>
class DepartureObserver : public ISceneObserver {
 public:
  void SetSceneEntities(IReadOnlyEntitySet* scene) override {
    ISceneObserver::SetSceneEntities(scene);
    if (scene) static_cast<Class*>(this)->Owner()->Departed.template Add<&DepartureObserver::OnDeparted>(this);
  }

 private:
  virtual void OnDeparture() = 0;

  void OnDeparted(IReadOnlyEntitySet* set, Entity*) {
    if (set != SceneEntities()) return;  // it also leaves its faction, for example
    SetSceneEntities(nullptr);
    OnDeparture();
  }
};

}  // namespace game

#pragma once

#include "simulation/entities/entity_set.h"
#include "simulation/match/recorder.h"

namespace game {

/// The recorder of a match. It keeps every recordable component registered for as long as it is in the scene.
class Timeline final : public Recorder {
 public:
  Timeline(IReadOnlyEntitySet* entitySet, Fixed frameDuration);

  void Dispose() override;

 private:
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity);
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity);
  void OnComponentAdded(Entity*, Component* component);
  void OnComponentRemoved(Entity*, Component* component);

  IReadOnlyEntitySet* entitySet_;
};

}  // namespace game

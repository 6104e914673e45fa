#pragma once

#include "client/battle/view/visualizers.h"
#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Throws a unit's model back when it is hit, the further the more health that cost.
///
///     Flinch: {model: Model}
class Flinch final : public SceneComponent, public IHealthVisualizer, public IDestroyInteractor {
 public:
  void Describe(Fields& fields) override;
  void SetHealth(Fixed health, bool hide) override;
  void DestroyStarted() override;

 private:
  void OnFrame() override;
  void Pose(float amount);

  Ref<SceneObject> model_;
  float health_ = 1;
  float strength_ = 0;  // from 0 to 1
  float age_ = 0;       // in seconds
  double nextTime_ = 0;
};

}  // namespace game

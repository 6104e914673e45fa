#pragma once

#include <limits>

#include "client/battle/view/base_interpolator.h"
#include "client/battle/view/visualizer_list.h"
#include "client/battle/view/visualizers.h"
#include "simulation/combat/turret_component.h"

namespace game {

/// Turns a turret smoothly, and shows its shots and its reloading. A shot is seen from the cooldown jumping up.
class TurretInterpolator final : public BaseInterpolator<TurretComponent> {
 public:
  TurretInterpolator(GameView& view, GameViewItem& viewItem);

 private:
  void SetValue(const TurretComponent& value) override;
  void Interpolate(const TurretComponent& before, const TurretComponent& after, float delta) override;
  void UpdateReloadProgress(float remaining, const TurretComponent& state);

  VisualizerList<ITurretVisualizer> visualizers_;
  VisualizerList<IProgressVisualizer> progressVisualizers_;
  float lastRemainingCooldown_ = std::numeric_limits<float>::max();
};

}  // namespace game

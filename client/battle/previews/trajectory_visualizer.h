#pragma once

#include "client/battle/previews/aimable.h"
#include "client/battle/previews/post_render_drawer.h"

namespace game {

class BaseTrajectoryDrawer;

/// On a siege engine's graphic: has the flight of its next shot drawn while its group is selected.
///
///     TrajectoryVisualizer: {trajectoryDrawer: battle/aiming/arc.yaml}
class TrajectoryVisualizer final : public PostRenderDrawer, public ITrajectoryVisualizer {
 public:
  /// The shown flight time follows the real one smoothly, so that the line doesn't jump when it passes an obstacle.
  static constexpr float FLIGHT_TIME_EASE_SPEED = 15;

  void Describe(Fields& fields) override;
  void UpdateVisuals(const Trajectory& trajectory, bool isSelected) override;

  const Trajectory& Shown() const { return trajectory_; }

 private:
  void OnCreated() override;
  void OnPostRender() override;

  Ref<BaseTrajectoryDrawer> trajectoryDrawer_;
  Trajectory trajectory_;
  bool isSelected_ = false;
  double startAimTime_ = 0;
};

}  // namespace game

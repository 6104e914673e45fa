#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/battle/previews/aimable.h"
#include "engine/core/object.h"

namespace game {

class GameModel;
class GameView;
class SceneObject;
class ZozizEngineComponent;

/// Predicts the next shot of a siege engine, and shows it on the engine's graphic. Real engines and previews share it.
class ShownEngine {
 public:
  /// In radians, from the direction towards the centre of the battlefield.
  Fixed Angle() const { return angle_; }
  const Trajectory& GetTrajectory() const { return trajectory_; }

  void FindVisualizers(const SceneObject& graphic);
  void SetTrajectoriesActive(bool isActive);

  /// Works out the angle, the power and the launch.
  void Aim(const ZozizEngineComponent& engine, const Fixed3& position, const Fixed3& target,
           const IAimableInterpolator& group);
  /// Finds where the shot ends. The model must be parked. Throws for an unknown faction.
  void SimulateFlight(GameModel& model, int32_t factionID);

  /// While it is selected, this also highlights what the shot would hit.
  void Show(const GameView& view, bool isSelected, int batterySize, bool fired, float reloadProgress);

 private:
  std::vector<Ref<IZozizEngineVisualizer>> zozizEngineVisualizers_;
  std::vector<Ref<ITrajectoryVisualizer>> trajectoryVisualizers_;
  Trajectory trajectory_;
  Fixed angle_;
  float power_ = 1;
  std::string hittingEntityUID_;
};

}  // namespace game

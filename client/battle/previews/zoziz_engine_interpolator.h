#pragma once

#include <optional>
#include <string>

#include "client/battle/previews/shown_engine.h"
#include "client/battle/view/base_interpolator.h"
#include "simulation/combat/zoziz_engine_component.h"

namespace game {

class AimGroupInterpolator;
class FactionInterpolator;
class GraphicsInterpolator;

/// Shows one siege engine, as its group aims, fires and reloads.
class ZozizEngineInterpolator final : public BaseInterpolator<ZozizEngineComponent> {
 public:
  ZozizEngineInterpolator(GameView& view, GameViewItem& viewItem);

  const Fixed3& Position() const { return position_; }
  Fixed Radius() const { return radius_; }
  /// Where its last shot landed. None unless it is firing at the point that is shown.
  const std::optional<Fixed3>& ImpactPoint() const { return impactPoint_; }
  bool Firing() const { return firing_; }
  const std::string& AimGroupID() const { return aimGroupID_; }
  /// In radians, from the direction towards the centre of the battlefield.
  Fixed Angle() const { return shown_.Angle(); }
  const Trajectory& GetTrajectory() const { return shown_.GetTrajectory(); }

  /// Whether an engine of that radius, at that position, is near enough to join this one's group.
  bool IsWithinPairDistance(const Fixed3& position, Fixed radius) const;

  /// For its group, while the model is parked.
  void SimulateShot(const AimGroupInterpolator& group, GameModel& model);

  void Dispose() override { shown_.SetTrajectoriesActive(false); }

 private:
  void SetValue(const ZozizEngineComponent& value) override;
  void OnDeactivate() override;
  void OnGraphicLoaded(GraphicsInterpolator& graphics);

  FactionInterpolator& factionInterpolator_;
  ShownEngine shown_;
  Fixed3 position_;
  Fixed radius_;
  std::optional<Fixed3> impactPoint_;
  bool firing_ = false;
  std::string aimGroupID_;
  Fixed lastRemainingCooldown_;
  float reloadProgress_ = 0;
};

}  // namespace game

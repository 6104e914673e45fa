#pragma once

#include "schemas/sieges.pb.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

/// Whether the position is close enough to the origin for distance calculations. Squared distances overflow for
/// distances above 46341; between two measurable positions that can't happen.
bool IsMeasurable(const Fixed3& position);

/// The shape of every player's deployment area: a sector of a ring around the centre of the battlefield. Fields that
/// the map omits get the defaults below.
struct DeploymentAreaData {
  // The default angles are in degrees, like the stored ones.
  static constexpr Fixed DefaultMaxAngle = 360;
  static constexpr Fixed DefaultAngle = 70;
  static constexpr Fixed DefaultMinRadius = 25;
  static constexpr Fixed DefaultMaxRadius = 38;

  // These angles are in radians.
  Fixed MaxAngle;  // the range of camera directions available to the player
  Fixed Angle;     // the width of the sector visible from one camera direction
  Fixed MinRadius;
  Fixed MaxRadius;

  explicit DeploymentAreaData(const core::DeploymentAreaData& stored);

  /// A message with all defaults filled in.
  static core::DeploymentAreaData CreateDefault();
};

/// The map settings that a match uses at runtime.
class ZozizSettings {
 public:
  /// How far the battlefield extends beyond the deployment areas.
  static constexpr Fixed BATTLEFIELD_RADIUS_BEYOND_DEPLOY = 5;

  explicit ZozizSettings(const core::ZozizSettings& stored) : deploymentArea_(stored.deploymentarea()) {}

  static core::ZozizSettings CreateDefault();

  const DeploymentAreaData& DeploymentArea() const { return deploymentArea_; }
  Fixed BattlefieldRadius() const { return deploymentArea_.MaxRadius + BATTLEFIELD_RADIUS_BEYOND_DEPLOY; }

 private:
  DeploymentAreaData deploymentArea_;
};

}  // namespace game

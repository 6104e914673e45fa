#pragma once

#include "schemas/sieges.pb.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

/// Distances are measured by their squares, which wrap beyond 46341. Between any two places that are measurable they
/// don't.
bool IsMeasurable(const Fixed3& position);

/// The shape of every player's deploy zone: a part of a ring around the middle of the battlefield. What a map doesn't
/// say is as usual.
struct DeploymentAreaData {
  // In degrees, as they are stored.
  static constexpr Fixed DefaultMaxAngle = 360;
  static constexpr Fixed DefaultAngle = 70;
  static constexpr Fixed DefaultMinRadius = 25;
  static constexpr Fixed DefaultMaxRadius = 38;

  // In radians.
  Fixed MaxAngle;  // of the directions in which the player can look at the battlefield
  Fixed Angle;     // of the part that the player sees from one direction
  Fixed MinRadius;
  Fixed MaxRadius;

  explicit DeploymentAreaData(const core::DeploymentAreaData& stored);

  /// The usual shape, written out.
  static core::DeploymentAreaData CreateDefault();
};

/// What a match needs to know of its map all the time.
class ZozizSettings {
 public:
  /// Units fight a little outside the deploy zones, too.
  static constexpr Fixed BATTLEFIELD_RADIUS_BEYOND_DEPLOY = 5;

  explicit ZozizSettings(const core::ZozizSettings& stored) : deploymentArea_(stored.deploymentarea()) {}

  static core::ZozizSettings CreateDefault();

  const DeploymentAreaData& DeploymentArea() const { return deploymentArea_; }
  Fixed BattlefieldRadius() const { return deploymentArea_.MaxRadius + BATTLEFIELD_RADIUS_BEYOND_DEPLOY; }

 private:
  DeploymentAreaData deploymentArea_;
};

}  // namespace game

/*
 * Turns stored map settings into the values used at runtime, filling in defaults and converting
 * angles from degrees to radians. It also bounds the positions that distance calculations can
 * handle.
 */
#include "simulation/sieges/zoziz_settings.h"

#include "simulation/math/stored_fixed.h"

namespace game {

bool IsMeasurable(const Fixed3& position) {
  // Two positions differ by at most 26000 on each axis, so they are at most about 45034 apart,
  // which is below the limit of 46341.
  static constexpr Fixed max = 13000;
  const auto isWithin = [](Fixed coordinate) { return -max <= coordinate && coordinate <= max; };
  return isWithin(position.X) && isWithin(position.Y) && isWithin(position.Z);
}

// Only absent fields get defaults; a stored 0 is kept.
DeploymentAreaData::DeploymentAreaData(const core::DeploymentAreaData& stored)
    : MaxAngle((stored.has_smaxangle() ? ToFixed(stored.smaxangle()) : DefaultMaxAngle) * Fixed::Deg2Rad),
      Angle((stored.has_sangle() ? ToFixed(stored.sangle()) : DefaultAngle) * Fixed::Deg2Rad),
      MinRadius(stored.has_sminradius() ? ToFixed(stored.sminradius()) : DefaultMinRadius),
      MaxRadius(stored.has_smaxradius() ? ToFixed(stored.smaxradius()) : DefaultMaxRadius) {}

core::DeploymentAreaData DeploymentAreaData::CreateDefault() {
  core::DeploymentAreaData stored;
  *stored.mutable_smaxangle() = ToStored(DefaultMaxAngle);
  *stored.mutable_sangle() = ToStored(DefaultAngle);
  *stored.mutable_sminradius() = ToStored(DefaultMinRadius);
  *stored.mutable_smaxradius() = ToStored(DefaultMaxRadius);
  return stored;
}

core::ZozizSettings ZozizSettings::CreateDefault() {
  core::ZozizSettings stored;
  *stored.mutable_deploymentarea() = DeploymentAreaData::CreateDefault();
  return stored;
}

}  // namespace game

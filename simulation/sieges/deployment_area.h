#pragma once

#include <stdexcept>

#include "simulation/entities/entity_set.h"
#include "simulation/math/fixed_vectors.h"
#include "simulation/sieges/zoziz_settings.h"

namespace game {

class NavigationSystem;

/// Nothing is free in a player's deploy zone.
class NoDeploySpaceError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// Where one player may deploy units: a part of a ring around the middle of the battlefield. Powers may go anywhere, so
/// their points stay as they are.
///
/// Angles are seen from the middle: zero is towards Down, and they grow towards Right.
class DeploymentArea {
 public:
  const Fixed MaxAngle;
  const Fixed OffsetAngle;  // the middle of the zone
  const Fixed MinRadius;
  const Fixed MaxRadius;
  const Fixed Angle;  // of what the player sees from one direction
  const Fixed HalfAngle;

  DeploymentArea(const DeploymentAreaData& data, Fixed offsetAngle);

  bool IsInDeployArea(const Fixed2& point) const;

  // The nearest point at which a circle of the radius, or the whole deployment of the entity, lies in the zone. With a
  // camera angle it lies in what the player sees when looking that way, be that in the zone or not.

  Fixed2 Clamp(const Fixed2& point, Fixed radius) const;
  Fixed2 Clamp(const Fixed2& point, const Entity* entity) const;
  Fixed2 Clamp(const Fixed2& point, Fixed radius, Fixed cameraAngle) const;
  Fixed2 Clamp(const Fixed2& point, const Entity* entity, Fixed cameraAngle) const;

  // The nearest free place in the zone. These throw NoDeploySpaceError if there is none.

  Fixed2 GetSpawnPoint(const Fixed2& point, const Entity* entity, NavigationSystem* navigation) const;
  /// Goes around what blocks deployments first, so that a finger that moves past it isn't held up.
  Fixed2 GetSpawnPointSmooth(Fixed2 point, const Entity* entity, const IReadOnlyEntitySet& otherEntities,
                             NavigationSystem* navigation) const;

 private:
  /// How far from the middle of the zone its edges are.
  Fixed Limit() const { return HalfAngle + MaxAngle * Fixed::Half; }
  Fixed ClampDistance(const Fixed2& point, Fixed radius) const;
};

}  // namespace game

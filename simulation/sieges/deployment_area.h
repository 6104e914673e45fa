#pragma once

#include <stdexcept>

#include "simulation/entities/entity_set.h"
#include "simulation/math/fixed_vectors.h"
#include "simulation/sieges/zoziz_settings.h"

namespace game {

class NavigationSystem;

/// Thrown when a player's deployment area has no free space.
class NoDeploySpaceError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// The area in which one player may deploy units: a sector of a ring around the centre of the battlefield. Powers can
/// be deployed anywhere, so their points are returned unchanged.
///
/// Angles are measured around the centre: zero points towards Down, and they increase towards Right.
class DeploymentArea {
 public:
  const Fixed MaxAngle;
  const Fixed OffsetAngle;  // the direction of the middle of the area
  const Fixed MinRadius;
  const Fixed MaxRadius;
  const Fixed Angle;  // the width of the sector visible from one camera direction
  const Fixed HalfAngle;

  DeploymentArea(const DeploymentAreaData& data, Fixed offsetAngle);

  bool IsInDeployArea(const Fixed2& point) const;

  // The nearest point at which a circle of this radius, or the entity's whole squad, fits into the area. The overloads
  // with a camera angle clamp to the sector visible from that direction instead, even if it lies outside the area.

  Fixed2 Clamp(const Fixed2& point, Fixed radius) const;
  Fixed2 Clamp(const Fixed2& point, const Entity* entity) const;
  Fixed2 Clamp(const Fixed2& point, Fixed radius, Fixed cameraAngle) const;
  Fixed2 Clamp(const Fixed2& point, const Entity* entity, Fixed cameraAngle) const;

  // The nearest free point in the area. These throw NoDeploySpaceError if the area is full.

  Fixed2 GetSpawnPoint(const Fixed2& point, const Entity* entity, NavigationSystem* navigation) const;
  /// Pushes the point out of deploy blockers first, so that it slides around them as the player drags.
  Fixed2 GetSpawnPointSmooth(Fixed2 point, const Entity* entity, const IReadOnlyEntitySet& otherEntities,
                             NavigationSystem* navigation) const;

 private:
  /// The angle from the middle of the area to either edge.
  Fixed Limit() const { return HalfAngle + MaxAngle * Fixed::Half; }
  Fixed ClampDistance(const Fixed2& point, Fixed radius) const;
};

}  // namespace game

/*
 * Keeps deployed entities inside a ring sector, working with an angle and a distance from the
 * centre instead of coordinates. GetAngle and GetPoint convert between the two. The Clamp methods
 * limit angle and distance separately and leave room for a whole circle, while IsInDeployArea
 * tests a bare point. The spawn point methods also avoid obstacles: they ask the navigation system
 * for an unblocked place and pass IsInDeployArea as the condition.
 */
#include "simulation/sieges/deployment_area.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/navigation/navigation_system.h"
#include "simulation/units/deployment_components.h"

namespace game {
namespace {

constexpr Fixed NAV_SPACE_MULTIPLIER = Fixed::Half;
constexpr int MAX_FIND_SPAWNPOINT_INTERATIONS = 5;

Fixed GetAngle(const Fixed2& point) { return Fixed2::SignedAngle(point, Fixed2::Down); }
Fixed2 GetPoint(Fixed angle, Fixed distance) { return Fixed2::Down.Rotate(angle) * distance; }

/// Pushes the point out of the circles of all deploy blockers. Gives up after a few iterations.
Fixed2 PushOut(Fixed2 point, const Entity* entity, const IReadOnlyEntitySet& otherEntities) {
  const Fixed radius = GetDeployRadius(entity);
  for (int i = 0; i < MAX_FIND_SPAWNPOINT_INTERATIONS; ++i) {
    bool hasMoved = false;
    for (const Entity* other : otherEntities) {
      // The entity is skipped, or its own blocker would push it away.
      const auto* blocker = other == entity ? nullptr : other->TryGetComponent<DeployBlockerComponent>();
      if (!blocker) continue;
      const Fixed distance = blocker->Radius() + radius;
      const Fixed2 way = point - blocker->Position();
      if (way.SqrMagnitude() >= distance * distance) continue;
      // Moves the point straight away from the blocker until the circles touch. With radii of 2
      // and 1, a point at distance 1 ends up at distance 3. The blockers after this one are tested
      // against the moved point.
      point = blocker->Position() + way.Normalized() * distance;
      hasMoved = true;
    }
    // A push can move the point into a blocker that was tested earlier, so only a pass without any
    // push ends the loop early.
    if (!hasMoved) break;
  }
  return point;
}

}  // namespace

DeploymentArea::DeploymentArea(const DeploymentAreaData& data, Fixed offsetAngle)
    : MaxAngle(data.MaxAngle),
      OffsetAngle(offsetAngle),
      MinRadius(data.MinRadius),
      MaxRadius(data.MaxRadius),
      Angle(data.Angle),
      HalfAngle(data.Angle / 2) {}

bool DeploymentArea::IsInDeployArea(const Fixed2& point) const {
  const Fixed distance = point.Magnitude();
  if (distance > MaxRadius || distance < MinRadius) return false;
  const Fixed angle = Fixed::DeltaAngle(OffsetAngle, GetAngle(point));
  // With an Angle of 60 degrees and a MaxAngle of 40, Limit() is 30 + 20, so the area extends 50
  // degrees to either side of OffsetAngle.
  return angle >= -Limit() && angle <= Limit();
}

Fixed DeploymentArea::ClampDistance(const Fixed2& point, Fixed radius) const {
  // Narrows the ring by the radius at both edges. Between radii of 10 and 20, a circle of radius 2
  // is kept at a distance of 12 to 18.
  return Fixed::Clamp(point.Magnitude(), MinRadius + radius, MaxRadius - radius);
}

Fixed2 DeploymentArea::Clamp(const Fixed2& point, Fixed radius) const {
  const Fixed angle = Fixed::DeltaAngle(OffsetAngle, GetAngle(point));
  // Half the angle that the circle covers as seen from the centre. The permitted angles shrink by
  // this much at both edges.
  const Fixed width = Fixed2::AngularDiameter(point.Magnitude(), radius * 2) * Fixed::Half;
  return GetPoint(OffsetAngle + Fixed::Clamp(angle, width - Limit(), Limit() - width), ClampDistance(point, radius));
}

Fixed2 DeploymentArea::Clamp(const Fixed2& point, const Entity* entity) const {
  return IsPower(entity) ? point : Clamp(point, GetDeployRadius(entity));
}

Fixed2 DeploymentArea::Clamp(const Fixed2& point, Fixed radius, Fixed cameraAngle) const {
  Fixed angle = Fixed::DeltaAngle(cameraAngle, GetAngle(point.Normalized()));
  const Fixed aside = Fixed::Abs(angle);
  // The further the point is to the side, the more it is pulled towards the inner radius. A point more than 90 degrees
  // from the camera direction is mirrored back to the camera's side.
  const Fixed distance = Fixed::Lerp(ClampDistance(point, radius), MinRadius + radius,
                                     Fixed::InverseLerp(aside, HalfAngle, Fixed::PiOver2));
  // Mirrors the angle: 120 degrees becomes -ToSignedAngle(300) = 60, and -120 becomes -60.
  if (aside > Fixed::PiOver2) angle = -Fixed::ToSignedAngle(angle + Fixed::Pi);
  // The check avoids a division by zero for an area that reaches to the centre.
  if (MinRadius != 0) angle = angle * Fixed::Clamp01(distance / MinRadius);
  const Fixed width = Fixed2::AngularDiameter(distance, radius * 2) * Fixed::Half;
  return GetPoint(cameraAngle + Fixed::Clamp(angle, width - HalfAngle, HalfAngle - width), distance);
}

Fixed2 DeploymentArea::Clamp(const Fixed2& point, const Entity* entity, Fixed cameraAngle) const {
  return IsPower(entity) ? point : Clamp(point, GetDeployRadius(entity), cameraAngle);
}

Fixed2 DeploymentArea::GetSpawnPoint(const Fixed2& point, const Entity* entity, NavigationSystem* navigation) const {
  if (IsPower(entity)) return point;
  try {
    // Asks for only half the deploy radius as free space.
    return navigation->ClosestUnblockedArea(point, GetDeployRadius(entity) * NAV_SPACE_MULTIPLIER,
                                            [this](const Fixed2& cell) { return IsInDeployArea(cell); });
  } catch (const std::exception& error) {
    // Gives callers one type to catch, whatever the search threw, and keeps the original message.
    throw NoDeploySpaceError(
        std::string("[DeploymentArea] Unable to find space to deploy a entity in the deployment area. "
                    "Inner exception: ") +
        error.what());
  }
}

Fixed2 DeploymentArea::GetSpawnPointSmooth(Fixed2 point, const Entity* entity, const IReadOnlyEntitySet& otherEntities,
                                           NavigationSystem* navigation) const {
  if (IsPower(entity)) return point;
  // PushOut ignores the edges of the area, so its result may lie outside. The search that follows
  // accepts only cells inside.
  return GetSpawnPoint(PushOut(point, entity, otherEntities), entity, navigation);
}

}  // namespace game

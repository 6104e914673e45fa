#include "simulation/combat/trajectory_utils.h"

#include "simulation/entities/entity_extensions.h"

namespace game {

namespace TrajectoryUtils {

Fixed3 GetMoveVector(const Fixed3& startVelocity, Fixed gravity, Fixed time) {
  return startVelocity * time - Fixed3::Up * (((gravity * time) * time) * Fixed::Half);
}

Fixed3 GetVelocityAtTime(const Fixed3& startVelocity, Fixed gravity, Fixed time) {
  return startVelocity - (Fixed3::Up * gravity) * time;
}

Fixed3 GetPositionAtTime(const Fixed3& startPosition, const Fixed3& startVelocity, Fixed gravity, Fixed time) {
  return startPosition + GetMoveVector(startVelocity, gravity, time);
}

Fixed CalculateGravity(Fixed height, Fixed speed, Fixed distance) {
  return (((height * height) * (speed * speed)) / (distance * distance)) * Fixed::Half;
}

Fixed3 CalculateVelocity(Fixed speed, Fixed heightCompensation, Fixed distance, Fixed gravity) {
  if (speed <= 0) {
    throw std::invalid_argument(
        "[TrajectoryUtils] Can't calculate the velocity with 0 (or lower) speed as that would lead to infinite "
        "travel-time");
  }
  if (distance <= 0) {
    throw std::invalid_argument(
        "[TrajectoryUtils] Can't calculate the velocity with 0 (or lower) distance as that wouldn't require any "
        "velocity");
  }
  const Fixed time = distance / speed;
  const Fixed3 velocity = Fixed3::Forward * speed + ((Fixed3::Up * gravity) * time) * Fixed::Half;
  const Fixed halfSqrTime = (time * time) * Fixed::Half;
  if (halfSqrTime <= 0) return velocity + Fixed3::Down * heightCompensation;
  return velocity + ((Fixed3::Down * (heightCompensation / halfSqrTime)) * time) * Fixed::Half;
}

Fixed3 CalculateVelocityForImpactPoint(const Fixed3& startPosition, const Fixed3& targetImpactPoint, Fixed flightTime,
                                       Fixed gravity) {
  const Fixed3 way = targetImpactPoint - startPosition;
  const Fixed length = way.Magnitude();
  if (length <= 0) return Fixed3::Zero;
  const Fixed speed = length / Fixed::Max(Fixed::SmallNumber, flightTime);
  const Fixed lift = (gravity * flightTime) * Fixed::Half;
  return (way / length) * speed + Fixed3::Up * lift;
}

LaunchInfo GetLaunchVelocity(const Fixed3& launchPoint, Fixed projectileSpeed, Fixed projectileGravity,
                             const Entity* target, Fixed minDistance, Fixed maxDistance) {
  const Fixed distance = (GetAimTarget(target) - launchPoint).Magnitude();
  const Fixed travelTime = Fixed::Clamp(distance, minDistance, maxDistance) / projectileSpeed;
  const Fixed3 impactPoint = GetAimTarget(target, travelTime);
  return {CalculateVelocityForImpactPoint(launchPoint, impactPoint, travelTime, projectileGravity), travelTime};
}

Flight SimulateFlight(const PhysicsSystem::Colliders& targets, const Fixed3& startPosition, const Fixed3& startVelocity,
                      Fixed gravity, Fixed maxFlightTime) {
  const Fixed step = Fixed::Aprox(gravity, 0) ? maxFlightTime : Fixed::One / 3;

  Fixed3 position = startPosition;
  for (Fixed time = 0; time < maxFlightTime; time += step) {
    const Fixed3 next = GetPositionAtTime(startPosition, startVelocity, gravity, time + step);
    const Fixed3 way = next - position;
    const Fixed length = way.Magnitude();
    if (length > 0) {
      const PhysicsSystem::Hit hit = PhysicsSystem::Raycast(targets, Ray3D(position, way / length), length);
      if (hit) return {time + (hit.time / length) * step, hit.collider};
    }
    position = next;
  }
  return {maxFlightTime};
}

Flight SimulateFlight(const PhysicsSystem& physics, const Fixed3& startPosition, const Fixed3& startVelocity,
                      Fixed gravity, Fixed maxFlightTime) {
  return SimulateFlight(physics.GetColliders(ColliderGroups::ID::Obstacles), startPosition, startVelocity, gravity,
                        maxFlightTime);
}

Fixed GetPlaceInBurst(int32_t shot, int32_t burstSize) {
  return burstSize == 1 ? Fixed::Half : Fixed(shot) / (burstSize - 1);
}

Fixed GetSpread(Fixed angle, Fixed place) {
  const Fixed half = angle * Fixed::Half;
  return Fixed::Lerp(-half, half, place);
}

}  // namespace TrajectoryUtils

bool ProjectileSpawnerUtils::CanHit(const IProjectileSpawner& spawner, const Entity* target,
                                    const PhysicsSystem& physics) {
  const Fixed3 launchPoint = spawner.GetLaunchPoint(target);
  const LaunchInfo launch = spawner.GetLaunchVelocity(launchPoint, target);
  const Fixed gravity = spawner.ProjectileGravity();

  // The path from the shooter to the launch point must be clear too.
  const Fixed3 shooter = GetPosition(spawner.Owner());
  const Fixed before = (launchPoint.XZ() - shooter.XZ()).Magnitude() / spawner.ProjectileSpeed();
  const Fixed3 start = TrajectoryUtils::GetPositionAtTime(launchPoint, launch.Velocity, gravity, -before);

  // Obstacles behind the target don't matter, so stop there. A flight without gravity isn't shortened, because it is a
  // single raycast anyway.
  const Fixed travelTime = launch.TravelTime + before;
  Fixed flightTime = spawner.ProjectileMaxFlightTime();
  if (!Fixed::Aprox(gravity, 0)) flightTime = Fixed::Min(flightTime, travelTime);
  const TrajectoryUtils::Flight flight =
      TrajectoryUtils::SimulateFlight(physics, start, launch.Velocity, gravity, flightTime);
  return flight.Time >= travelTime || !flight.HitCollider || flight.HitCollider->Owner() == target;
}

}  // namespace game

#pragma once

#include "simulation/combat/capabilities.h"
#include "simulation/physics/physics_system.h"

namespace game {

/// The ballistics that all shooters share. Gravity pulls down when it is positive. The grouping of each formula is part
/// of a match.
namespace TrajectoryUtils {

// A flight without walls.
Fixed3 GetMoveVector(const Fixed3& startVelocity, Fixed gravity, Fixed time);
Fixed3 GetVelocityAtTime(const Fixed3& startVelocity, Fixed gravity, Fixed time);
Fixed3 GetPositionAtTime(const Fixed3& startPosition, const Fixed3& startVelocity, Fixed gravity, Fixed time);

/// The gravity of an arc that siege engines are tuned by. It isn't that of a parabola of this height: the height counts
/// twice.
Fixed CalculateGravity(Fixed height, Fixed speed, Fixed distance);
/// The launch velocity of an arc along Z that lands so far below its start. An error without speed or distance.
Fixed3 CalculateVelocity(Fixed speed, Fixed heightCompensation, Fixed distance, Fixed gravity);
Fixed3 CalculateVelocityForImpactPoint(const Fixed3& startPosition, const Fixed3& targetImpactPoint, Fixed flightTime,
                                       Fixed gravity);
/// Leads a moving target. The time is planned from the distance, limited to the range, and is kept: the projectile
/// flies as fast as that takes.
LaunchInfo GetLaunchVelocity(const Fixed3& launchPoint, Fixed projectileSpeed, Fixed projectileGravity,
                             const Entity* target, Fixed minDistance, Fixed maxDistance);

struct Flight {
  Fixed Time;                          // to the hit; otherwise the longest that was asked for
  ICollider3D* HitCollider = nullptr;  // none if nothing was hit
};
/// Flies in straight steps. The last one may end behind the longest time, and so may a hit.
Flight SimulateFlight(const PhysicsSystem::Colliders& targets, const Fixed3& startPosition, const Fixed3& startVelocity,
                      Fixed gravity, Fixed maxFlightTime);

/// The place of a shot in its burst, from 0 to 1; a single one is in the middle.
Fixed GetPlaceInBurst(int32_t shot, int32_t burstSize);
/// From minus half the angle at the place 0 to half of it at 1.
Fixed GetSpread(Fixed angle, Fixed place);

}  // namespace TrajectoryUtils

namespace ProjectileSpawnerUtils {

/// Whether no obstacle but the target itself stops a shot at it.
bool CanHit(const IProjectileSpawner& spawner, const Entity* target, const PhysicsSystem& physics);

}  // namespace ProjectileSpawnerUtils

}  // namespace game

#pragma once

#include "simulation/combat/capabilities.h"
#include "simulation/physics/physics_system.h"

namespace game {

/// Ballistics shared by all shooters. Positive gravity pulls down. Don't regroup the formulas: their rounding affects
/// the outcome of matches.
namespace TrajectoryUtils {

// Free flight, without collisions.
Fixed3 GetMoveVector(const Fixed3& startVelocity, Fixed gravity, Fixed time);
Fixed3 GetVelocityAtTime(const Fixed3& startVelocity, Fixed gravity, Fixed time);
Fixed3 GetPositionAtTime(const Fixed3& startPosition, const Fixed3& startVelocity, Fixed gravity, Fixed time);

/// The gravity for a siege engine's arc. `height` is only a tuning value, not the arc's real height: the formula
/// squares it.
Fixed CalculateGravity(Fixed height, Fixed speed, Fixed distance);
/// The launch velocity for an arc along Z that lands `heightCompensation` below its start. Throws unless speed and
/// distance are positive.
Fixed3 CalculateVelocity(Fixed speed, Fixed heightCompensation, Fixed distance, Fixed gravity);
Fixed3 CalculateVelocityForImpactPoint(const Fixed3& startPosition, const Fixed3& targetImpactPoint, Fixed flightTime,
                                       Fixed gravity);
/// Leads a moving target. The travel time comes from the current distance, clamped to the range. The velocity is then
/// chosen to reach the predicted point in exactly that time.
LaunchInfo GetLaunchVelocity(const Fixed3& launchPoint, Fixed projectileSpeed, Fixed projectileGravity,
                             const Entity* target, Fixed minDistance, Fixed maxDistance);

struct Flight {
  Fixed Time;                          // the time of the hit, or maxFlightTime if nothing was hit
  ICollider3D* HitCollider = nullptr;  // null if nothing was hit
};
/// Approximates the flight with straight segments. The last segment, and a hit on it, may go past `maxFlightTime`.
Flight SimulateFlight(const PhysicsSystem::Colliders& targets, const Fixed3& startPosition, const Fixed3& startVelocity,
                      Fixed gravity, Fixed maxFlightTime);
/// Against all obstacles.
Flight SimulateFlight(const PhysicsSystem& physics, const Fixed3& startPosition, const Fixed3& startVelocity,
                      Fixed gravity, Fixed maxFlightTime);

/// The position of a shot in its burst, from 0 to 1. A single shot is at 0.5.
Fixed GetPlaceInBurst(int32_t shot, int32_t burstSize);
/// Maps a position from 0 to 1 onto the range from -angle / 2 to angle / 2.
Fixed GetSpread(Fixed angle, Fixed place);

}  // namespace TrajectoryUtils

namespace ProjectileSpawnerUtils {

/// Whether a shot would reach the target without hitting another obstacle first.
bool CanHit(const IProjectileSpawner& spawner, const Entity* target, const PhysicsSystem& physics);

}  // namespace ProjectileSpawnerUtils

}  // namespace game

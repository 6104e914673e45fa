/*
 * Tears down the physics system and does the exact test behind OverlapSphere.
 */
#include "simulation/physics/physics_system.h"

namespace game {

void PhysicsSystem::Dispose() {
  colliderGroups_.Dispose();
  injector_.Dispose();
}

bool PhysicsSystem::IsWithin(ICollider3D* collider, const Fixed3& position, Fixed radius, bool ignoreY) {
  if (radius <= Fixed::Zero) return collider->Contains(position);
  const Fixed3 way = collider->FindClosestPoint(position) - position;
  // With ignoreY, a way of (3, 9, 4) is within a radius of 5, since 9 + 16 = 25.
  return (ignoreY ? way.X0Z() : way).SqrMagnitude() <= radius * radius;
}

}  // namespace game

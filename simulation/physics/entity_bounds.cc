// Queries about an entity's bounds and colliders.
#include "simulation/entities/entity_extensions.h"
#include "simulation/physics/collider.h"

namespace game {

AABox GetBounds(const Entity* entity) {
  // Starts with a box of zero size at the entity's position. The result therefore includes that
  // position, and is just that point if there are no colliders.
  AABox bounds(GetPosition(entity), Fixed3::Zero);
  for (ICollider3D* collider : entity->GetComponents<ICollider3D>()) bounds.Encapsulate(collider->GetBoundingBox());
  return bounds;
}

std::optional<Fixed3> ClosestPointOnColliders(const Entity* entity, const Fixed3& point) {
  // Stays empty if the entity has no colliders.
  std::optional<Fixed3> closest;
  Fixed sqrDistance = Fixed::MaxValue;
  for (ICollider3D* collider : entity->GetComponents<ICollider3D>()) {
    const Fixed3 candidate = collider->FindClosestPoint(point);
    const Fixed candidateSqrDistance = (point - candidate).SqrMagnitude();
    // On a tie, the collider that comes first wins.
    if (candidateSqrDistance < sqrDistance) {
      sqrDistance = candidateSqrDistance;
      closest = candidate;
    }
  }
  return closest;
}

}  // namespace game

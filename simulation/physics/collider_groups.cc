/*
 * Sorts the colliders of an entity set into three caches, one unfiltered and two chosen by the
 * kind of the owner, so that a query can pick its list by ID.
 */
#include "simulation/physics/collider_groups.h"

#include "simulation/entities/entity_extensions.h"

namespace game {
namespace {

bool IsObstacle(const ICollider3D* collider) { return !IsUnit(collider->Owner()) && !IsEnvironment(collider->Owner()); }

bool IsPartOfEnvironment(const ICollider3D* collider) { return IsEnvironment(collider->Owner()); }

}  // namespace

// The order of the caches must match ColliderGroups::ID, because operator[] uses the enum value as
// the index.
ColliderGroups::ColliderGroups(IReadOnlyEntitySet* entities)
    : caches_{
          ComponentCache<ICollider3D>(entities),
          ComponentCache<ICollider3D>(entities, IsObstacle),
          ComponentCache<ICollider3D>(entities, IsPartOfEnvironment),
      } {}

void ColliderGroups::Dispose() {
  for (ComponentCache<ICollider3D>& cache : caches_) cache.Dispose();
}

}  // namespace game

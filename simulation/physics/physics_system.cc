#include "simulation/physics/physics_system.h"

namespace game {

PhysicsSystem::PhysicsSystem(IReadOnlyEntitySet* entities) : colliderGroups_(entities), physicsInteractors_(entities) {
  physicsInteractors_.ComponentAdded.Add<&PhysicsSystem::OnInteractorAdded>(this);
  for (IPhysicsInteractor* interactor : physicsInteractors_) interactor->RegisterPhysicsSystem(this);
}

void PhysicsSystem::Dispose() {
  colliderGroups_.Dispose();
  physicsInteractors_.Dispose();
}

std::vector<ICollider3D*> PhysicsSystem::Select(const Colliders& colliders, AABox part) {
  part.Grow(Fixed3::One * Fixed::SmallNumber);  // for the last bits of what a ray finds
  std::vector<ICollider3D*> selected;
  colliders.ForEach([&](ICollider3D* collider) {
    const AABox* bounds = collider->KnownBounds();
    if (!bounds || bounds->IsOverlapping(part)) selected.push_back(collider);
  });
  return selected;
}

bool PhysicsSystem::IsWithin(ICollider3D* collider, const Fixed3& position, Fixed radius, bool ignoreY) {
  if (radius <= Fixed::Zero) return collider->Contains(position);
  const Fixed3 way = collider->FindClosestPoint(position) - position;
  return (ignoreY ? way.X0Z() : way).SqrMagnitude() <= radius * radius;
}

}  // namespace game

#include "simulation/navigation/navigation_blocker_component.h"

#include "simulation/entities/entity_extensions.h"

namespace game {

bool NavigationBlockerComponent::Destructable() const { return Owner() && IsKillable(Owner()) && !IsUnit(Owner()); }

AABox NavigationBlockerComponent::GetBoundingBox() const {
  if (colliders_.empty()) return {};
  AABox bounds = colliders_.front()->GetBoundingBox();
  for (ICollider3D* collider : colliders_) bounds.Encapsulate(collider->GetBoundingBox());
  return bounds;
}

bool NavigationBlockerComponent::IsOverlapping(const AABox& box) const {
  return std::ranges::any_of(colliders_, [&](ICollider3D* collider) { return collider->IsOverlapping(box); });
}

void NavigationBlockerComponent::RegisterNavigationSystem(NavigationSystem* navigation) {
  navigation_ = navigation;
  colliders_.clear();
  for (ICollider3D* collider : Owner()->GetComponents<ICollider3D>()) colliders_.push_back(collider);
  navigation_->RegisterBlocker(this);
  Follow(Owner()->TryGetComponent<TransformComponent>());
}

void NavigationBlockerComponent::Follow(TransformComponent* transform) {
  if (transform_) transform_->Changed.Remove<&NavigationBlockerComponent::OnTransformChanged>(this);
  transform_ = transform;
  if (transform_) transform_->Changed.Add<&NavigationBlockerComponent::OnTransformChanged>(this);
}

void NavigationBlockerComponent::Dispose() {
  if (navigation_) navigation_->UnregisterBlocker(this);
  Follow(nullptr);
  SetSceneEntities(nullptr);
}

}  // namespace game

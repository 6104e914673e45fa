#pragma once

#include <vector>

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/departure_observer.h"
#include "simulation/navigation/navigation_system.h"
#include "simulation/physics/collider.h"
#include "simulation/physics/transform_component.h"

namespace game {

/// Makes an entity an obstacle while it is in the match. Its colliders define the blocked area.
class NavigationBlockerComponent final
    : public ComponentOf<NavigationBlockerComponent, core::NavigationBlockerComponent>,
      public DepartureObserver<NavigationBlockerComponent>,
      public INavigationInteractor,
      public INavigationBlocker {
 public:
  Entity* Owner() const override { return Component::Owner(); }
  /// Whether units can clear it by destroying it.
  bool Destructable() const override;
  /// Whether units that can jump can cross it.
  bool Jumpable() const override { return Stored().jumpable(); }

  AABox GetBoundingBox() const override;
  bool IsOverlapping(const AABox& box) const override;

  void RegisterNavigationSystem(NavigationSystem* navigation) override;
  void Dispose() override;

 private:
  void Follow(TransformComponent* transform);
  void OnDeparture() override { Dispose(); }
  void OnTransformChanged(Component*) { navigation_->RegisterBlocker(this); }

  std::vector<ICollider3D*> colliders_;
  NavigationSystem* navigation_ = nullptr;
  TransformComponent* transform_ = nullptr;
};

}  // namespace game

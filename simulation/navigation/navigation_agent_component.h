#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/navigation/navigation_system.h"

namespace game {

/// Walks a unit across the battlefield.
class NavigationAgentComponent final : public ComponentOf<NavigationAgentComponent, core::NavigationAgentComponent>,
                                       public IComponentDescription {
 public:
  struct ComponentStats {
    enum : int32_t { Speed = 1 };
  };

  /// Raised when a step ends on the waypoint to which the unit walks.
  Event<const NavigationWaypoint&> ArrivedAtWaypoint;

  Fixed Speed() const { return ToFixed(Stored().sspeed()); }

  /// Walks so long towards a point on the ground.
  void MoveTowards(const Fixed2& position, Fixed deltaTime, bool forceNewPath);

  /// The unit doesn't stand in a wall.
  bool IsPositionValid() const;
  bool IsObstructed(const Fixed2& to) const;
  bool IsObstructed(const Fixed2& from, const Fixed2& to) const;
  bool CanReach(const Fixed2& point) const;

  // About a mounted target, these answer for its mount.
  bool CanReach(const Entity* target) const;
  /// Where the unit has to stand to reach the target.
  Fixed2 GetWalkTarget(const Entity* target) const;
  /// To the edge of the target.
  Fixed GetDistance(const Entity* target) const;
  /// The first wall on the way to the target that has to be destroyed, or none.
  INavigationBlocker* GetDestructableBlocker(const Entity* target);

  void Describe(DescriptionWriter* writer) const override;
};

}  // namespace game

#pragma once

#include <vector>

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/navigation/navigation_system.h"

namespace game {

/// Walks a unit across the battlefield.
///
/// A unit that finds itself in a wall is put next to it at the end of the frame, also while it jumps over that wall. So
/// blueprints have the agent before the jump, whose step then comes last.
class NavigationAgentComponent final : public ComponentOf<NavigationAgentComponent, core::NavigationAgentComponent>,
                                       public INavigationInteractor,
                                       public IRecordable,
                                       public IComponentDescription {
 public:
  struct ComponentStats {
    enum : int32_t { Speed = 1 };
  };

  /// Raised when a step ends on the waypoint to which the unit walks, and again by each further step that finds it
  /// there.
  Event<const NavigationWaypoint&> ArrivedAtWaypoint;

  Fixed Speed() const { return ToFixed(Stored().sspeed()); }
  /// Which walls the unit gets past.
  NavigationLayer Layer() const;

  /// Walks so long towards a point on the ground.
  void MoveTowards(const Fixed2& position, Fixed deltaTime, bool forceNewPath);
  /// Where the last step went.
  const NavigationWaypoint& WalkTarget() const { return walkTarget_; }
  const std::vector<NavigationWaypoint>& CurrentPath() const { return path_; }
  bool HasPath() const { return !path_.empty(); }

  /// The unit doesn't stand in a wall.
  bool IsPositionValid() const;
  bool IsObstructed(const Fixed2& to) const;
  bool IsObstructed(const Fixed2& from, const Fixed2& to) const;
  bool CanReach(const Fixed2& point) const;

  // About a mounted target, these answer for its mount.
  bool CanReach(const Entity* target) const;
  /// Where the unit has to stand to reach the target. An error if it stands in a wall.
  Fixed2 GetWalkTarget(const Entity* target) const;
  /// To the edge of the target.
  Fixed GetDistance(const Entity* target) const;
  /// The first wall on the way to the target that has to be destroyed, or none.
  INavigationBlocker* GetDestructableBlocker(const Entity* target);

  void RegisterNavigationSystem(NavigationSystem* navigation) override { navigation_ = navigation; }
  void Update() override;
  void Describe(DescriptionWriter* writer) const override;

 private:
  Fixed2 Position() const;
  void FindPath(const Fixed2& target);
  void MoveOnPath(const Fixed2& target, Fixed deltaTime);
  /// Goes on to the farthest of the next waypoints that is in sight, if there is one.
  void LookAhead();

  NavigationSystem* navigation_ = nullptr;
  std::vector<NavigationWaypoint> path_;
  size_t offset_ = 0;  // of the waypoint that comes next on the path
  NavigationWaypoint walkTarget_;
  int32_t frame_ = 0;  // counts the steps that had a path
  bool isSnapped_ = false;
  std::vector<NavigationWaypoint> pathCache_;  // for questions about other paths than the current one
};

}  // namespace game

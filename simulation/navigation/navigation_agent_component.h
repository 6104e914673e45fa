#pragma once

#include <vector>

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/navigation/navigation_system.h"

namespace game {

class TransformComponent;

/// Moves a unit across the battlefield.
///
/// A unit that is inside a wall is moved out of it at the end of the frame, even while it is jumping over that wall.
/// Blueprints must therefore list the agent before the JumpComponent, so that the jump sets the position last.
class NavigationAgentComponent final : public ComponentOf<NavigationAgentComponent, core::NavigationAgentComponent>,
                                       public INavigationInteractor,
                                       public IRecordable,
                                       public IComponentDescription {
 public:
  struct ComponentStats {
    enum : int32_t { Speed = 1 };
  };

  /// Raised whenever a step ends on the current waypoint, so possibly several times for one waypoint. Before a jump,
  /// near is enough for a unit that gets no nearer.
  Event<const NavigationWaypoint&> ArrivedAtWaypoint;

  Fixed Speed() const { return ToFixed(Stored().sspeed()); }
  /// Which kinds of walls the unit can cross.
  NavigationLayer Layer() const;

  /// Walks towards a point on the ground for `deltaTime`.
  void MoveTowards(const Fixed2& position, Fixed deltaTime, bool forceNewPath);
  /// The waypoint that the last step moved towards.
  const NavigationWaypoint& WalkTarget() const { return walkTarget_; }
  const std::vector<NavigationWaypoint>& CurrentPath() const { return path_; }
  bool HasPath() const { return !path_.empty(); }

  /// Whether the unit is outside all walls.
  bool IsPositionValid() const;
  bool IsObstructed(const Fixed2& to) const;
  bool IsObstructed(const Fixed2& from, const Fixed2& to) const;
  bool CanReach(const Fixed2& point) const;

  // For a rider, the following functions use its mount as the target.
  bool CanReach(const Entity* target) const;
  /// Where the unit has to stand to reach the target. Throws if the unit is inside a wall.
  Fixed2 GetWalkTarget(const Entity* target) const;
  /// The distance to the edge of the target.
  Fixed GetDistance(const Entity* target) const;
  /// The first wall on the path to the target, if it has to be destroyed. Null if it can be jumped or there is no wall.
  INavigationBlocker* GetDestructableBlocker(const Entity* target);

  void RegisterNavigationSystem(NavigationSystem* navigation) override;
  void Update() override;
  void Describe(DescriptionWriter* writer) const override;

 private:
  Fixed2 Position() const;
  void FindPath(const Fixed2& target);
  void MoveOnPath(const Fixed2& target, Fixed deltaTime);
  /// Skips to the farthest of the next few waypoints that is in direct line of sight, if any is.
  void LookAhead();

  NavigationSystem* navigation_ = nullptr;
  const TransformComponent* transform_ = nullptr;  // null if the unit had none yet when it joined the match
  std::vector<NavigationWaypoint> path_;
  size_t offset_ = 0;  // the index of the next waypoint in path_
  NavigationWaypoint walkTarget_;
  Fixed2 lastStep_;    // where it ended
  int32_t frame_ = 0;  // counts the steps taken with a path
  bool isSnapped_ = false;
  std::vector<NavigationWaypoint> pathCache_;  // scratch buffer for GetDestructableBlocker
};

}  // namespace game

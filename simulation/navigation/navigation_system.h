#pragma once

#include <functional>
#include <vector>

#include "simulation/entities/entity_set.h"
#include "simulation/navigation/a_star.h"
#include "simulation/navigation/navigation_grid.h"

namespace game {

enum class WaypointType : int32_t { Move, Jump, Destroy };

/// A step of a path: the unit walks to the position, and there may have to jump or to destroy something.
struct NavigationWaypoint {
  WaypointType WayPointType = WaypointType::Move;
  Fixed2 Position;
  Fixed2 JumpTarget;
  INavigationBlocker* DestroyTarget = nullptr;

  static NavigationWaypoint CreateMove(const Fixed2& position) { return {WaypointType::Move, position, {}, nullptr}; }
  static NavigationWaypoint CreateJump(const Fixed2& start, const Fixed2& target) {
    return {WaypointType::Jump, start, target, nullptr};
  }
  static NavigationWaypoint CreateDestroy(const Fixed2& start, INavigationBlocker* target) {
    return {WaypointType::Destroy, start, {}, target};
  }
};

class NavigationSystem;

/// Gets the navigation of the match.
class INavigationInteractor {
 public:
  virtual void RegisterNavigationSystem(NavigationSystem* navigation) = 0;
};

/// Answers where units can go. Positions are on the ground: X and Z of the world. Errors come where no answer exists.
class NavigationSystem {
 public:
  /// Hands itself to all components that ask for it, also to later ones.
  explicit NavigationSystem(IReadOnlyEntitySet* entities);
  NavigationSystem(const NavigationSystem&) = delete;
  NavigationSystem& operator=(const NavigationSystem&) = delete;

  const NavigationGrid& Grid() const { return grid_; }

  /// Again after the blocker moved or changed its shape.
  void RegisterBlocker(INavigationBlocker* blocker) { grid_.RegisterBlocker(blocker); }
  void UnregisterBlocker(INavigationBlocker* blocker) { grid_.UnregisterBlocker(blocker); }

  /// Whether something stands on the straight way; the time is the distance to it.
  RayHit2D Raycast(const Fixed2& from, const Fixed2& to) { return grid_.Raycast(from, to); }

  bool IsBlocked(const Fixed2& position) { return grid_.IsBlocked(grid_.GetCellID(position)); }
  bool CanReach(const Fixed2& from, const Fixed2& to, NavigationLayer layer);
  /// Whether it can get next to the blocker.
  bool CanReach(const Fixed2& from, const INavigationBlocker* to, NavigationLayer layer);

  /// False, and an empty path, if there is none.
  bool GetPath(const Fixed2& from, const Fixed2& to, std::vector<NavigationWaypoint>* path, NavigationLayer layer);

  Fixed2 ClosestUnblockedPoint(const Fixed2& to);
  /// The nearest point with room around it: all cells within the radius, counted in steps, are free. The predicate, if
  /// there is one, has to accept the middle of each of them, and must not ask for a nearest point itself.
  Fixed2 ClosestUnblockedArea(const Fixed2& to, Fixed radius, const std::function<bool(const Fixed2&)>& predicate);
  Fixed2 ClosestReachablePoint(const Fixed2& from, const Fixed2& to, NavigationLayer layer);
  /// Next to the blocker.
  Fixed2 ClosestReachablePoint(const Fixed2& from, const INavigationBlocker* to, NavigationLayer layer);
  /// To the nearest free cell next to the blocker, as the crow flies.
  Fixed GetDistance(const Fixed2& from, const INavigationBlocker* to);

  /// How strongly the walls around a circle push it away.
  Fixed2 GetForce(const Fixed2& position, Fixed radius);
  Fixed2 ClampOnNavigationSystem(const Fixed2& point) { return grid_.ClampOnGrid(point); }

  void Dispose();

 private:
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity);
  void OnComponentAdded(Entity*, Component* component);

  IReadOnlyEntitySet* entities_;
  NavigationGrid grid_;
  AStar aStar_;
  std::vector<CellID> cells_;  // kept for the next question
};

}  // namespace game

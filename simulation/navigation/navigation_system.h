#pragma once

#include <functional>
#include <vector>

#include "simulation/match/service_injector.h"
#include "simulation/navigation/navigation_grid.h"
#include "simulation/navigation/path_finder.h"

namespace game {

enum class WaypointType : int32_t { Move, Jump, Destroy };

/// One step of a path: the unit walks to the position, and may then have to jump or destroy a wall.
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

/// Receives the match's navigation system.
class INavigationInteractor {
 public:
  virtual void RegisterNavigationSystem(NavigationSystem* navigation) = 0;
};

/// Path finding and reachability queries. Positions are on the ground: the world's X and Z. The Closest... functions
/// throw if no such point exists.
class NavigationSystem {
 public:
  /// Injects itself into every INavigationInteractor component, including those added later.
  explicit NavigationSystem(IReadOnlyEntitySet* entities);
  NavigationSystem(const NavigationSystem&) = delete;
  NavigationSystem& operator=(const NavigationSystem&) = delete;

  const NavigationGrid& Grid() const { return grid_; }

  /// Call this again whenever the blocker moves or changes shape.
  void RegisterBlocker(INavigationBlocker* blocker) { grid_.RegisterBlocker(blocker); }
  void UnregisterBlocker(INavigationBlocker* blocker) { grid_.UnregisterBlocker(blocker); }

  /// Whether an obstacle blocks the straight line. The hit's time is the distance to it.
  RayHit2D Raycast(const Fixed2& from, const Fixed2& to) { return grid_.Raycast(from, to); }

  bool IsBlocked(const Fixed2& position) { return grid_.IsBlocked(grid_.GetCellID(position)); }
  bool CanReach(const Fixed2& from, const Fixed2& to, NavigationLayer layer);
  /// Whether a cell next to the blocker can be reached.
  bool CanReach(const Fixed2& from, const INavigationBlocker* to, NavigationLayer layer);

  /// Returns false and clears `path` if there is no path.
  bool GetPath(const Fixed2& from, const Fixed2& to, std::vector<NavigationWaypoint>* path, NavigationLayer layer);

  Fixed2 ClosestUnblockedPoint(const Fixed2& to);
  /// The nearest point around which all cells within the radius, in Manhattan distance, are unblocked. The optional
  /// predicate must accept the centre of each of these cells. It must not call a Closest... function: the search isn't
  /// re-entrant.
  Fixed2 ClosestUnblockedArea(const Fixed2& to, Fixed radius, const std::function<bool(const Fixed2&)>& predicate);
  Fixed2 ClosestReachablePoint(const Fixed2& from, const Fixed2& to, NavigationLayer layer);
  /// The nearest reachable point next to the blocker.
  Fixed2 ClosestReachablePoint(const Fixed2& from, const INavigationBlocker* to, NavigationLayer layer);
  /// The straight-line distance to the nearest unblocked cell next to the blocker.
  Fixed GetDistance(const Fixed2& from, const INavigationBlocker* to);

  /// The force with which nearby walls push a circle away.
  Fixed2 GetForce(const Fixed2& position, Fixed radius);
  Fixed2 ClampOnNavigationSystem(const Fixed2& point) { return grid_.ClampOnGrid(point); }

  void Dispose() { injector_.Dispose(); }

 private:
  NavigationGrid grid_;
  PathFinder pathFinder_;
  ServiceInjector<&INavigationInteractor::RegisterNavigationSystem> injector_;
};

}  // namespace game

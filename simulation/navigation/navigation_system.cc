#include "simulation/navigation/navigation_system.h"

#include <fmt/format.h>

#include <cstdlib>
#include <optional>

#include "simulation/entities/entity_extensions.h"

namespace game {
namespace {

constexpr Fixed AREA_SIZE = 85;
constexpr Fixed CELL_DENSITY = Fixed(10) / 15;
constexpr auto CELL_COUNT = static_cast<uint8_t>(Fixed::FloorToInt(AREA_SIZE * CELL_DENSITY));
constexpr Fixed BLOCKER_SEPERATION_FORCE = Fixed::One / 5;

/// Whether all cells within a Manhattan distance of `size` are accepted. `isAccepted` must reject cells outside the
/// grid.
template <class Validator>
bool MatchRadialPattern(CellID center, int32_t size, Validator isAccepted) {
  for (int32_t x = -size; x <= size; ++x) {
    const int32_t rest = size - std::abs(x);
    for (int32_t y = -rest; y <= rest; ++y) {
      if (!isAccepted({static_cast<uint8_t>(center.X + x), static_cast<uint8_t>(center.Y + y)})) return false;
    }
  }
  return true;
}

}  // namespace

NavigationSystem::NavigationSystem(IReadOnlyEntitySet* entities)
    : grid_(Fixed2::Zero, CELL_COUNT, CELL_COUNT, Fixed::One / CELL_DENSITY),
      pathFinder_(&grid_),
      injector_(entities, this) {}

bool NavigationSystem::CanReach(const Fixed2& from, const Fixed2& to, NavigationLayer layer) {
  return grid_.CanReach(grid_.GetCellID(from), grid_.GetCellID(to), layer);
}

bool NavigationSystem::CanReach(const Fixed2& from, const INavigationBlocker* to, NavigationLayer layer) {
  const CellID start = grid_.GetCellID(from);
  return std::ranges::any_of(grid_.GetUnblockedNeighbours(to),
                             [&](CellID cell) { return grid_.CanReach(start, cell, layer); });
}

bool NavigationSystem::GetPath(const Fixed2& from, const Fixed2& to, std::vector<NavigationWaypoint>* path,
                               NavigationLayer layer) {
  path->clear();
  const CellID start = grid_.GetCellID(from);
  const CellID goal = grid_.GetCellID(to);
  if (grid_.IsBlocked(start) || grid_.IsBlocked(goal) || !grid_.CanReach(start, goal, layer)) return false;
  const std::vector<CellID>& cells = pathFinder_.Find(start, goal, layer);
  if (cells.empty()) return false;

  // The start cell appears twice, here and as the first of `cells`. Agents depend on that.
  path->push_back(NavigationWaypoint::CreateMove(grid_.GetPosition(start)));
  for (const CellID id : cells) {
    const NavigationCell& cell = grid_.GetCell(id);
    const Fixed2 position = grid_.GetPosition(id);
    NavigationWaypoint& last = path->back();
    if (last.WayPointType == WaypointType::Jump) last.JumpTarget = position;
    if (!cell.IsBlocked()) {
      path->push_back(NavigationWaypoint::CreateMove(position));
    } else if (last.WayPointType != WaypointType::Move) {
      continue;  // still the same wall
    } else if (CanJumpWalls(layer) && cell.IsJumpable()) {
      path->push_back(NavigationWaypoint::CreateJump(last.Position, position));
    } else if (CanDestroyWalls(layer) && cell.IsDestructable()) {
      path->push_back(NavigationWaypoint::CreateDestroy(last.Position, grid_.GetBlocker(id)));
    }
  }
  return true;
}

Fixed2 NavigationSystem::ClosestUnblockedPoint(const Fixed2& to) {
  return grid_.ClampInCell(grid_.Find(grid_.GetCellID(to), [&](CellID cell) { return !grid_.IsBlocked(cell); }), to);
}

Fixed2 NavigationSystem::ClosestUnblockedArea(const Fixed2& to, Fixed radius,
                                              const std::function<bool(const Fixed2&)>& predicate) {
  const int32_t steps = Fixed::RoundToInt(radius / grid_.Size());
  const auto isAccepted = [&](CellID cell) {
    return !grid_.IsBlocked(cell) && (!predicate || predicate(grid_.GetPosition(cell)));
  };
  const CellID center =
      grid_.Find(grid_.GetCellID(to), [&](CellID cell) { return MatchRadialPattern(cell, steps, isAccepted); });
  return grid_.ClampInCell(center, to);
}

Fixed2 NavigationSystem::ClosestReachablePoint(const Fixed2& from, const Fixed2& to, NavigationLayer layer) {
  const uint8_t region = grid_.GetRegion(grid_.GetCellID(from), layer);
  if (region == NavigationGrid::INVALID_REGION) {
    throw std::runtime_error(
        fmt::format("[NavigationSystem] 'from' point has a invalid region ('{0}') assigned", region));
  }
  const auto isReachable = [&](CellID cell) {
    return !grid_.IsBlocked(cell) && grid_.GetRegion(cell, layer) == region;
  };
  try {
    return grid_.ClampInCell(grid_.Find(grid_.GetCellID(to), isReachable), to);
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(fmt::format(
        "[NavigationSystem] Unable to find a point in the same region ('{0}') as from. Inner-exception: {1}", region,
        error.what()));
  }
}

Fixed2 NavigationSystem::ClosestReachablePoint(const Fixed2& from, const INavigationBlocker* to,
                                               NavigationLayer layer) {
  const CellID start = grid_.GetCellID(from);
  Fixed best = Fixed::MaxValue;
  std::optional<Fixed2> closest;
  for (const CellID cell : grid_.GetUnblockedNeighbours(to)) {
    if (!grid_.CanReach(start, cell, layer)) continue;
    const Fixed2 position = grid_.GetPosition(cell);
    const Fixed sqrDistance = (position - from).SqrMagnitude();
    if (sqrDistance >= best) continue;
    best = sqrDistance;
    closest = position;
  }
  return closest ? *closest : ClosestReachablePoint(from, GetPosition(to->Owner()).XZ(), layer);
}

Fixed NavigationSystem::GetDistance(const Fixed2& from, const INavigationBlocker* to) {
  Fixed best = Fixed::MaxValue;
  for (const CellID cell : grid_.GetUnblockedNeighbours(to)) {
    best = Fixed::Min(best, (grid_.GetPosition(cell) - from).SqrMagnitude());
  }
  return Fixed::Sqrt(best);
}

Fixed2 NavigationSystem::GetForce(const Fixed2& position, Fixed radius) {
  Fixed2 force;
  if (radius <= Fixed::Zero) return force;
  const Fixed2 reach(radius, radius);
  // Most units are far from any wall.
  if (!grid_.IsAnyBlocked(grid_.GetCellID(position - reach), grid_.GetCellID(position + reach))) return force;
  grid_.ForEachCell(position - reach, position + reach, [&](CellID cell) {
    if (!grid_.IsBlocked(cell)) return;
    const Fixed2 way = position - grid_.GetPosition(cell);
    const Fixed distance = way.Magnitude();
    const Fixed2 direction = distance > Fixed::Zero ? way / distance : Fixed2::Up;
    const Fixed strength = Fixed::Clamp01(1 - distance / radius);
    force += direction * strength * BLOCKER_SEPERATION_FORCE;
  });
  return force;
}

}  // namespace game

// Naive reference implementations of the grid queries. The real ones must give bit-identical results.
#pragma once

#include <algorithm>
#include <map>
#include <vector>

#include "simulation/navigation/navigation_grid.h"

namespace game::plain {

// GetPosition gives the centre of a cell, so rounding finds the nearest one: 1.4 cells from the
// centre of cell 0 is cell 1. Points outside the grid are clamped to the cells at its edge, which
// also keeps the casts to uint8_t in range.
inline CellID GetCellID(const NavigationGrid& grid, const Fixed2& point) {
  const Fixed2 way = point - grid.GetPosition({0, 0});
  const Fixed x = Fixed::Round(Fixed::Max(0, way.X) / grid.Size());
  const Fixed y = Fixed::Round(Fixed::Max(0, way.Y) / grid.Size());
  return {static_cast<uint8_t>(static_cast<int32_t>(Fixed::Min(x, grid.Width() - 1))),
          static_cast<uint8_t>(static_cast<int32_t>(Fixed::Min(y, grid.Height() - 1)))};
}

// The order of the directions is part of the result: GetPath opens neighbours in this order, and
// among equal estimates the one opened first wins. Cells at the edge have fewer neighbours.
inline std::vector<CellID> GetNeighbours(const NavigationGrid& grid, CellID cell) {
  std::vector<CellID> neighbours;
  for (const auto& [x, y] : {std::pair(0, 1), {0, -1}, {-1, 0}, {1, 0}}) {
    const int column = cell.X + x;
    const int row = cell.Y + y;
    if (column < 0 || column >= grid.Width() || row < 0 || row >= grid.Height()) continue;
    neighbours.push_back({static_cast<uint8_t>(column), static_cast<uint8_t>(row)});
  }
  return neighbours;
}

/// Tests every cell in the rectangle between the two points.
inline RayHit2D Raycast(const NavigationGrid& grid, const Fixed2& from, const Fixed2& to) {
  // Moving both ends alike keeps the direction and the length, but decides to which cell a point
  // on a border belongs.
  const Fixed2 a = from + Fixed2(Fixed::Epsilon, Fixed::Epsilon);
  const Fixed2 b = to + Fixed2(Fixed::Epsilon, Fixed::Epsilon);
  const Fixed length = (b - a).Magnitude();
  // Without this, equal points would lead to a division by zero below. They never hit anything,
  // even inside a blocked cell.
  if (length == Fixed::Zero) return {false, 0, Fixed2::Zero};

  const CellID s = plain::GetCellID(grid, a);
  const CellID e = plain::GetCellID(grid, b);
  const int columns = e.X - s.X;
  const int rows = e.Y - s.Y;
  const Ray2D ray(a, (b - a) / length);
  RayHit2D nearest{false, Fixed::MaxValue, Fixed2::Zero};
  // Counts steps from the start cell towards the end cell, both included. From column 5 to column
  // 3, columns is -2 and the loop visits 5, 4 and 3.
  for (int i = 0; i <= std::abs(columns); ++i) {
    for (int k = 0; k <= std::abs(rows); ++k) {
      const CellID cell = {static_cast<uint8_t>(s.X + (columns < 0 ? -i : i)),
                           static_cast<uint8_t>(s.Y + (rows < 0 ? -k : k))};
      if (grid.GetCell(cell).BlockerCount == 0) continue;
      const RayHit2D hit = AARectangle(grid.GetPosition(cell), {grid.Size(), grid.Size()}).Raycast(ray);
      // Of two hits at the same time the first one tested stays, so the order of the loops can
      // decide the normal.
      if (hit && hit.time < nearest.time) nearest = {true, hit.time, hit.surfaceNormal};
    }
  }
  // The ray has no end, so a hit may lie beyond the target point. The direction has length 1,
  // which makes time a distance. Only the flag is cleared; time and normal keep their values.
  if (nearest.time > length) nearest.isHit = false;
  return nearest;
}

// Every blocker in the cell must allow the same way of crossing. A cell with two blockers, one
// only destructable and one only jumpable, stays closed even if the layer allows both.
inline bool CanEnter(const NavigationCell& cell, NavigationLayer layer) {
  const int bits = static_cast<int>(layer);
  return cell.BlockerCount == 0 || ((bits & 2) != 0 && cell.BlockerCount == cell.DestructableCount) ||
         ((bits & 4) != 0 && cell.BlockerCount == cell.JumpableCount);
}

/// The region of each cell, column-major.
inline std::vector<int> GetRegions(const NavigationGrid& grid, NavigationLayer layer) {
  std::vector<int> regions(size_t{grid.Width()} * grid.Height());
  const auto regionOf = [&](CellID cell) -> int& { return regions[size_t{cell.X} * grid.Height() + cell.Y]; };
  // Regions are numbered from 1 in the order in which the scan meets them, as 0 marks a cell that
  // has not been visited.
  int last = 0;
  for (int x = 0; x < grid.Width(); ++x) {
    for (int y = 0; y < grid.Height(); ++y) {
      std::vector<CellID> connected = {{static_cast<uint8_t>(x), static_cast<uint8_t>(y)}};
      if (regionOf(connected[0]) != 0) continue;
      if (!CanEnter(grid.GetCell(connected[0]), layer)) {
        regionOf(connected[0]) = NavigationGrid::INVALID_REGION;
        continue;
      }
      regionOf(connected[0]) = ++last;
      while (!connected.empty()) {
        const CellID cell = connected.back();
        connected.pop_back();
        for (const CellID neighbour : plain::GetNeighbours(grid, cell)) {
          if (regionOf(neighbour) != 0 || !CanEnter(grid.GetCell(neighbour), layer)) continue;
          // Marked before it is pushed, so no cell is pushed twice.
          regionOf(neighbour) = last;
          connected.push_back(neighbour);
        }
      }
    }
  }
  return regions;
}

/// Empty if there is no path.
inline std::vector<CellID> GetPath(const NavigationGrid& grid, CellID start, CellID goal, NavigationLayer layer) {
  struct State {
    int g = 0;
    int f = 0;
    bool isOpen = false;
    bool isClosed = false;
    std::vector<CellID> path;
  };
  const bool canDestroy = (static_cast<int>(layer) & 2) != 0;
  const bool canJump = (static_cast<int>(layer) & 4) != 0;
  // A quarter of the squared distance, rounded down. Far away this exceeds the real cost: 10 cells
  // in a line give 25. So the path found need not be the cheapest, and another estimate would find
  // other paths.
  const auto estimate = [&](CellID cell) {
    return ((cell.Y - goal.Y) * (cell.Y - goal.Y) + (cell.X - goal.X) * (cell.X - goal.X)) / 4;
  };
  std::map<std::pair<int, int>, State> states;
  const auto stateOf = [&](CellID cell) -> State& { return states[{cell.X, cell.Y}]; };

  std::vector<CellID> open = {start};
  stateOf(start) = {0, estimate(start), true, false, {start}};
  while (!open.empty()) {
    // Takes the first of equal minima. Erasing keeps the order of the rest, so that is the cell
    // opened earliest.
    const auto best = std::ranges::min_element(open, {}, [&](CellID cell) { return stateOf(cell).f; });
    const CellID current = *best;
    open.erase(best);
    // This reference stays valid while stateOf adds neighbours below, because a std::map does not
    // move its elements.
    State& state = stateOf(current);
    if (current == goal) return state.path;
    state.isOpen = false;
    state.isClosed = true;
    for (const CellID neighbour : plain::GetNeighbours(grid, current)) {
      const auto& [blockers, destructable, jumpable] = grid.GetCell(neighbour);
      const bool isFree = blockers == 0;
      const bool isJump = canJump && jumpable == blockers;
      // If jumping is allowed, no wall can be attacked from a cell that holds something to jump
      // over.
      const bool isDestruction =
          canDestroy && destructable == blockers && (!canJump || grid.GetCell(current).JumpableCount == 0);
      State& next = stateOf(neighbour);
      if (next.isClosed || !(isFree || isJump || isDestruction)) continue;
      // A wall that allows both is charged as a jump.
      const int g = state.g + (isFree ? 1 : isJump ? 17 : 75);
      // An equal cost doesn't replace the earlier path. A cheaper one does, but the cell keeps its
      // place in the open list.
      if (next.isOpen && g >= next.g) continue;
      if (!next.isOpen) open.push_back(neighbour);
      next = {g, g + estimate(neighbour), true, false, state.path};
      next.path.push_back(neighbour);
    }
  }
  return {};
}

}  // namespace game::plain

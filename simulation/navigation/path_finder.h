#pragma once

#include <unordered_map>
#include <vector>

#include "simulation/navigation/a_star.h"

namespace game {

/// Finds paths on the grid, and remembers them until the grid changes: units often look for the same path as others, or
/// as a moment ago.
class PathFinder {
 public:
  explicit PathFinder(const NavigationGrid* grid) : grid_(grid), aStar_(grid) {}

  /// The cells from start to goal, inclusive. Both must be unblocked. Empty if there is no path. Valid until the next
  /// call.
  const std::vector<CellID>& Find(CellID start, CellID goal, NavigationLayer layer);

 private:
  static constexpr size_t MAX_PATHS = 4096;

  const NavigationGrid* grid_;
  AStar aStar_;
  std::unordered_map<uint64_t, std::vector<CellID>> paths_;  // for look-ups only, never iterated
  int64_t version_ = 0;                                      // the grid's version that the paths belong to
};

}  // namespace game

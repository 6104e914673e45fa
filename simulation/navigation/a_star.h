#pragma once

#include <compare>
#include <cstdint>
#include <vector>

#include "simulation/navigation/navigation_grid.h"

namespace game {

/// Searches ways over a grid. They go around walls when the detour is short, and otherwise over or through them.
///
/// The estimate of what is left exceeds the true costs, so a way isn't always the cheapest one. Matches rely on each.
class AStar {
 public:
  explicit AStar(const NavigationGrid* grid) : grid_(grid) {}

  /// The cells from the start to the goal, both included. Both have to be free. False, and an unchanged path, if there
  /// is no way.
  bool GetPath(CellID start, CellID goal, std::vector<CellID>* path, NavigationLayer layer);

 private:
  /// What the last search that reached a cell knows of it.
  struct Visit {
    int32_t search = 0;
    int32_t GScore = 0;  // the costs from the start
    int32_t place = 0;   // among the opened cells
    CellID cameFrom;
    bool isClosed = false;
  };

  /// Of equal scores, the cell that was opened first is the better one.
  struct Candidate {
    int32_t FScore;
    int32_t place;
    auto operator<=>(const Candidate&) const = default;
  };

  Visit* VisitOf(CellID cell) { return &visits_[size_t{cell.X} * grid_->Height() + cell.Y]; }
  void Reach(CellID cell, CellID cameFrom, int32_t GScore, CellID goal);
  void ReconstructPath(CellID start, CellID goal, std::vector<CellID>* path);

  const NavigationGrid* grid_;
  std::vector<Visit> visits_;
  int32_t search_ = 0;
  std::vector<CellID> opened_;         // in their order
  std::vector<Candidate> candidates_;  // a heap; a cell whose score fell is in it again
};

}  // namespace game

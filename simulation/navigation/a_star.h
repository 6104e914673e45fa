#pragma once

#include <cstdint>
#include <vector>

#include "simulation/navigation/navigation_grid.h"

namespace game {

/// A* path finding on the grid. Paths go around walls if the detour is short, and otherwise over or through them.
///
/// The heuristic overestimates long distances, so the path isn't always the cheapest. Don't change it: recorded matches
/// depend on these paths.
class AStar {
 public:
  explicit AStar(const NavigationGrid* grid) : grid_(grid), visits_(size_t{grid->Width()} * grid->Height()) {}

  /// Fills `path` with the cells from start to goal, inclusive. Both must be unblocked. Returns false and leaves `path`
  /// unchanged if there is no path.
  bool GetPath(CellID start, CellID goal, std::vector<CellID>* path, NavigationLayer layer);

 private:
  /// A cell's state in the last search that reached it.
  struct Visit {
    int32_t search = 0;
    int32_t GScore = 0;  // the cost from the start
    uint32_t place = 0;  // the index in reached_
    CellID cameFrom;
    bool isClosed = false;
  };

  Visit* VisitOf(CellID cell) { return &visits_[size_t{cell.X} * grid_->Height() + cell.Y]; }
  bool IsClosed(CellID cell) { return VisitOf(cell)->search == search_ && VisitOf(cell)->isClosed; }
  void Reach(CellID cell, CellID cameFrom, int32_t GScore, CellID goal);
  CellID TakeBestCandidate();
  void ReconstructPath(CellID start, CellID goal, std::vector<CellID>* path);

  const NavigationGrid* grid_;
  std::vector<Visit> visits_;
  int32_t search_ = 0;
  std::vector<CellID> reached_;  // in the order in which they were first reached

  // The open set, as a min-heap. An entry has the F score in its upper 32 bits and the index in reached_ in its lower
  // 32 bits, so ties go to the cell reached first. A cell is pushed again when a cheaper path to it is found.
  std::vector<uint64_t> candidates_;
};

}  // namespace game

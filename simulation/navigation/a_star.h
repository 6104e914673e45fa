#pragma once

#include <cstdint>
#include <vector>

#include "simulation/navigation/navigation_grid.h"

namespace game {

/// Searches ways over a grid. They go around walls when the detour is short, and otherwise over or through them.
///
/// The estimate of the remaining costs is too high for a long way, so what is found isn't always the cheapest. Recorded
/// matches rely on what it is.
class AStar {
 public:
  explicit AStar(const NavigationGrid* grid) : grid_(grid), visits_(size_t{grid->Width()} * grid->Height()) {}

  /// The cells from the start to the goal, with both, which have to be free. Returns false, and leaves the path as it
  /// is, if there is no way.
  bool GetPath(CellID start, CellID goal, std::vector<CellID>* path, NavigationLayer layer);

 private:
  /// What the last search that reached a cell knows of it.
  struct Visit {
    int32_t search = 0;
    int32_t GScore = 0;  // the costs from the start
    uint32_t place = 0;  // among the reached cells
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
  std::vector<CellID> reached_;  // in their order

  // A heap of the estimated costs of whole ways, with the cell's place among the reached ones in the lower half: of
  // equal ways, the first is the better one. A cell to which a cheaper way was found is in it again.
  std::vector<uint64_t> candidates_;
};

}  // namespace game

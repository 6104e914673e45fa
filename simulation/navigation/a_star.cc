/*
 * Finds paths with a heap of candidate cells. Reach notes a cheaper way to a cell and queues it,
 * GetPath closes the best candidate and reaches its neighbours, and ReconstructPath follows
 * cameFrom back from the goal. Visits outlive a search and carry its number, so the grid needs no
 * clearing, but one instance can run only one search at a time.
 */
#include "simulation/navigation/a_star.h"

#include <algorithm>
#include <functional>

namespace game {
namespace {

constexpr int32_t ACCURACY = 4;
constexpr int32_t NORMAL_CELL_COST = 1;
constexpr int32_t JUMPABLE_CELL_COST = 17;
constexpr int32_t DESTRUCTABLE_CELL_COST = 75;

// Squared distance, not distance: 10 cells in a straight line give 100 / 4 = 25, though ten normal
// steps cost 10. A cell next to the goal gives 1 / 4 = 0.
int32_t EstimateCost(CellID a, CellID b) {
  const int32_t x = a.X - b.X;
  const int32_t y = a.Y - b.Y;
  return (y * y + x * x) / ACCURACY;
}

/// The cost of a step, or zero if the unit can't take it.
int32_t GetStepCost(const NavigationCell& from, const NavigationCell& to, NavigationLayer layer) {
  if (!to.IsBlocked()) return NORMAL_CELL_COST;
  // Jumping is tried first, so a layer that can do both pays 17 and not 75.
  if (CanJumpWalls(layer) && to.IsJumpable()) return JUMPABLE_CELL_COST;
  // A unit can't start destroying a wall in the middle of a jump.
  const bool isJumping = CanJumpWalls(layer) && from.JumpableCount != 0;
  return CanDestroyWalls(layer) && to.IsDestructable() && !isJumping ? DESTRUCTABLE_CELL_COST : 0;
}

}  // namespace

bool AStar::GetPath(CellID start, CellID goal, std::vector<CellID>* path, NavigationLayer layer) {
  // Makes all earlier visits stale. The count starts at zero, so a cell that was never reached
  // looks stale too.
  ++search_;
  reached_.clear();
  candidates_.clear();
  Reach(start, start, 0, goal);
  while (!candidates_.empty()) {
    const CellID cell = TakeBestCandidate();
    if (cell == goal) {
      ReconstructPath(start, goal, path);
      return true;
    }
    // A cell that was queued again leaves its dearer entry in the heap, which is dropped here.
    if (IsClosed(cell)) continue;
    Visit* visit = VisitOf(cell);
    visit->isClosed = true;
    grid_->ForEachNeighbour(cell, [&](CellID neighbour) {
      if (IsClosed(neighbour)) return;
      const int32_t cost = GetStepCost(grid_->GetCell(cell), grid_->GetCell(neighbour), layer);
      if (cost != 0) Reach(neighbour, cell, visit->GScore + cost, goal);
    });
  }
  return false;
}

void AStar::Reach(CellID cell, CellID cameFrom, int32_t GScore, CellID goal) {
  Visit* visit = VisitOf(cell);
  if (visit->search != search_) {
    visit->search = search_;
    visit->place = static_cast<uint32_t>(reached_.size());
    visit->isClosed = false;
    reached_.push_back(cell);
  } else if (GScore >= visit->GScore) {
    return;
  }
  visit->GScore = GScore;
  visit->cameFrom = cameFrom;
  // The costs must stay non-negative and fit in 32 bits. GScore 3, estimate 2 and place 7 give 5
  // << 32 | 7, which comes out before 5 << 32 | 9.
  const auto FScore = static_cast<uint64_t>(GScore + EstimateCost(cell, goal));
  candidates_.push_back(FScore << 32 | visit->place);
  std::ranges::push_heap(candidates_, std::greater());
}

CellID AStar::TakeBestCandidate() {
  std::ranges::pop_heap(candidates_, std::greater());
  const uint64_t best = candidates_.back();
  candidates_.pop_back();
  // The cast drops the F score and leaves the index.
  return reached_[static_cast<uint32_t>(best)];
}

void AStar::ReconstructPath(CellID start, CellID goal, std::vector<CellID>* path) {
  // Without a step, when start equals goal, the path is that one cell.
  path->assign({goal});
  while (path->back() != start) path->push_back(VisitOf(path->back())->cameFrom);
  std::ranges::reverse(*path);
}

}  // namespace game

#include "simulation/navigation/a_star.h"

#include <algorithm>
#include <functional>

namespace game {
namespace {

constexpr int32_t ACCURACY = 4;
constexpr int32_t NORMAL_CELL_COST = 1;
constexpr int32_t JUMPABLE_CELL_COST = 17;
constexpr int32_t DESTRUCTABLE_CELL_COST = 75;

int32_t EstimateCost(CellID a, CellID b) {
  const int32_t x = a.X - b.X;
  const int32_t y = a.Y - b.Y;
  return (y * y + x * x) / ACCURACY;
}

/// What a step costs, or nothing if the unit can't go there.
int32_t GetStepCost(const NavigationCell& from, const NavigationCell& to, NavigationLayer layer) {
  if (!to.IsBlocked()) return NORMAL_CELL_COST;
  if (CanJumpWalls(layer) && to.IsJumpable()) return JUMPABLE_CELL_COST;
  // In the middle of a jump it can't begin to destroy something.
  const bool isJumping = CanJumpWalls(layer) && from.JumpableCount != 0;
  return CanDestroyWalls(layer) && to.IsDestructable() && !isJumping ? DESTRUCTABLE_CELL_COST : 0;
}

}  // namespace

bool AStar::GetPath(CellID start, CellID goal, std::vector<CellID>* path, NavigationLayer layer) {
  visits_.resize(size_t{grid_->Width()} * grid_->Height());
  ++search_;
  opened_.clear();
  candidates_.clear();
  Reach(start, start, 0, goal);
  while (!candidates_.empty()) {
    const CellID cell = opened_[static_cast<size_t>(candidates_.front().place)];
    std::ranges::pop_heap(candidates_, std::greater());
    candidates_.pop_back();
    if (cell == goal) {
      ReconstructPath(start, goal, path);
      return true;
    }
    Visit* visit = VisitOf(cell);
    if (visit->isClosed) continue;
    visit->isClosed = true;
    grid_->ForEachNeighbour(cell, [&](CellID neighbour) {
      const int32_t cost = GetStepCost(grid_->GetCell(cell), grid_->GetCell(neighbour), layer);
      if (cost != 0) Reach(neighbour, cell, visit->GScore + cost, goal);
    });
  }
  return false;
}

void AStar::Reach(CellID cell, CellID cameFrom, int32_t GScore, CellID goal) {
  Visit* visit = VisitOf(cell);
  if (visit->search != search_) {
    *visit = {search_, GScore, static_cast<int32_t>(opened_.size()), cameFrom, false};
    opened_.push_back(cell);
  } else if (visit->isClosed || GScore >= visit->GScore) {
    return;
  }
  visit->GScore = GScore;
  visit->cameFrom = cameFrom;
  candidates_.push_back({GScore + EstimateCost(cell, goal), visit->place});
  std::ranges::push_heap(candidates_, std::greater());
}

void AStar::ReconstructPath(CellID start, CellID goal, std::vector<CellID>* path) {
  path->assign({goal});
  while (path->back() != start) path->push_back(VisitOf(path->back())->cameFrom);
  std::ranges::reverse(*path);
}

}  // namespace game

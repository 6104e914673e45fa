#include "simulation/navigation/path_finder.h"

namespace game {

const std::vector<CellID>& PathFinder::Find(CellID start, CellID goal, NavigationLayer layer) {
  if (version_ != grid_->Version() || paths_.size() == MAX_PATHS) {
    paths_.clear();
    version_ = grid_->Version();
  }
  auto key = static_cast<uint64_t>(layer);
  for (const uint8_t part : {start.X, start.Y, goal.X, goal.Y}) key = key << 8 | part;
  const auto [known, isNew] = paths_.try_emplace(key);
  std::vector<CellID>& path = known->second;
  if (isNew) aStar_.GetPath(start, goal, &path, layer);
  return path;
}

}  // namespace game

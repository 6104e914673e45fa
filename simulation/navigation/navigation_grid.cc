#include "simulation/navigation/navigation_grid.h"

#include <fmt/format.h>

namespace game {
namespace {

/// Blockers are tested against cells from the ground up to this height.
constexpr Fixed GRID_BLOCK_HEIGHT = 7;

constexpr std::array LAYERS = {NavigationLayer::Normal, NavigationLayer::Destructable, NavigationLayer::Jumpable,
                               NavigationLayer::DestructableAndJumpable};
constexpr std::array<std::string_view, 4> LAYER_NAMES = {"Normal", "Destructable", "Jumpable",
                                                         "DestructableAndJumpable"};

size_t PlaceOf(NavigationLayer layer) {
  for (size_t i = 0; i < LAYERS.size(); ++i) {
    if (LAYERS[i] == layer) return i;
  }
  throw std::out_of_range(fmt::format("[NavigationCell] No region for layer: {}", static_cast<int>(layer)));
}

bool CanEnter(const NavigationCell& cell, NavigationLayer layer) {
  return !cell.IsBlocked() || (CanDestroyWalls(layer) && cell.IsDestructable()) ||
         (CanJumpWalls(layer) && cell.IsJumpable());
}

}  // namespace

std::string CellID::ToString() const { return fmt::format("[{}, {}]", X, Y); }

NavigationGrid::NavigationGrid(const Fixed2& center, uint8_t width, uint8_t height, Fixed size)
    : width_(width),
      height_(height),
      size_(size),
      offset_(Fixed2(-(width * size) / 2, -(height * size) / 2) - center),
      cells_(size_t{width} * height) {}

void NavigationGrid::RegisterBlocker(INavigationBlocker* blocker) {
  blockers_.Insert(blocker, {});
  Footprint* footprint = blockers_.Find(blocker);
  Count(*footprint, -1);
  footprint->isDestructable = blocker->Destructable();
  footprint->isJumpable = blocker->Jumpable();
  GetCells(blocker->GetBoundingBox(), &footprint->cells);
  std::erase_if(footprint->cells, [&](CellID cell) {
    const Fixed2 position = GetPosition(cell);
    return !blocker->IsOverlapping(
        AABox({position.X, GRID_BLOCK_HEIGHT * Fixed::Half, position.Y}, {size_, GRID_BLOCK_HEIGHT, size_}));
  });
  Count(*footprint, 1);
}

void NavigationGrid::UnregisterBlocker(INavigationBlocker* blocker) {
  if (const Footprint* footprint = blockers_.Find(blocker)) Count(*footprint, -1);
  blockers_.Remove(blocker);
}

void NavigationGrid::Count(const Footprint& footprint, int difference) {
  const auto add = [&](uint8_t* count) { *count = static_cast<uint8_t>(*count + difference); };
  for (const CellID id : footprint.cells) {
    NavigationCell& cell = cells_[IndexOf(id)];
    add(&cell.BlockerCount);
    if (footprint.isDestructable) add(&cell.DestructableCount);
    if (footprint.isJumpable) add(&cell.JumpableCount);
  }
  isDirty_ = true;
}

CellID NavigationGrid::GetCellID(const Fixed2& point) const {
  const auto indexOf = [&](Fixed distance, uint8_t count) {
    const Fixed index = Fixed::Round(Fixed::Max(0, distance) / size_);
    return static_cast<uint8_t>(Fixed::FloorToInt(Fixed::Min(index, count - 1)));
  };
  const Fixed2 way = point - offset_;
  return {indexOf(way.X, width_), indexOf(way.Y, height_)};
}

void NavigationGrid::GetCells(const AABox& box, std::vector<CellID>* output) const {
  const CellID first = GetCellID(box.Min().XZ());
  const CellID last = GetCellID(box.Max().XZ());
  output->clear();
  for (int y = first.Y; y <= last.Y; ++y) {
    for (int x = first.X; x <= last.X; ++x) {
      output->push_back({static_cast<uint8_t>(x), static_cast<uint8_t>(y)});
    }
  }
}

INavigationBlocker* NavigationGrid::GetBlocker(CellID cell) const {
  size_t position = 0;
  while (const auto* entry = blockers_.Next(&position)) {
    const std::vector<CellID>& cells = entry->second.cells;
    if (std::ranges::find(cells, cell) != cells.end()) return entry->first;
  }
  return nullptr;
}

void NavigationGrid::GetUnblockedNeighbours(const INavigationBlocker* blocker, std::vector<CellID>* output) const {
  const Footprint* footprint = blockers_.Find(const_cast<INavigationBlocker*>(blocker));
  if (!footprint) throw std::out_of_range("[NavigationGrid] The blocker isn't registered");
  output->clear();
  for (const CellID cell : footprint->cells) {
    ForEachNeighbour(cell, [&](CellID neighbour) {
      if (!IsBlocked(neighbour)) output->push_back(neighbour);
    });
  }
}

uint8_t NavigationGrid::GetRegion(CellID cell, NavigationLayer layer) {
  if (isDirty_) {
    for (const NavigationLayer each : LAYERS) AssignRegions(each);
    isDirty_ = false;
  }
  return regions_[PlaceOf(layer)][IndexOf(cell)];
}

void NavigationGrid::AssignRegions(NavigationLayer layer) {
  std::vector<uint8_t>& regions = regions_[PlaceOf(layer)];
  regions.assign(cells_.size(), 0);
  int region = 0;
  for (int x = 0; x < width_; ++x) {
    for (int y = 0; y < height_; ++y) {
      const CellID first = {static_cast<uint8_t>(x), static_cast<uint8_t>(y)};
      if (regions[IndexOf(first)] != 0) continue;
      if (!CanEnter(GetCell(first), layer)) {
        regions[IndexOf(first)] = INVALID_REGION;
        continue;
      }
      if (++region == INVALID_REGION) {
        throw std::runtime_error(fmt::format("[NavigationGrid] More than 254 regions are not supported! layer: {}",
                                             LAYER_NAMES[PlaceOf(layer)]));
      }
      regions[IndexOf(first)] = static_cast<uint8_t>(region);
      queue_.assign({first});
      while (!queue_.empty()) {
        const CellID cell = queue_.back();
        queue_.pop_back();
        ForEachNeighbour(cell, [&](CellID neighbour) {
          uint8_t& found = regions[IndexOf(neighbour)];
          if (found != 0) return;
          const bool isConnected = CanEnter(GetCell(neighbour), layer);
          found = isConnected ? static_cast<uint8_t>(region) : INVALID_REGION;
          if (isConnected) queue_.push_back(neighbour);
        });
      }
    }
  }
}

RayHit2D NavigationGrid::Raycast(const Fixed2& from, const Fixed2& to) const {
  // Points on the border of two cells belong to the upper one.
  const Fixed2 shift(Fixed::Epsilon, Fixed::Epsilon);
  const Fixed2 origin = from + shift;
  const Fixed2 way = to + shift - origin;
  const Fixed length = way.Magnitude();
  if (length == Fixed::Zero) return {};

  const CellID start = GetCellID(origin);
  const CellID end = GetCellID(to + shift);
  const int stepX = (end.X > start.X) - (end.X < start.X);
  const int stepY = (end.Y > start.Y) - (end.Y < start.Y);
  const Ray2D ray(origin, way / length);
  RayHit2D nearest{false, Fixed::MaxValue, Fixed2::Zero};
  for (int i = 0; i <= std::abs(end.X - start.X); ++i) {
    for (int k = 0; k <= std::abs(end.Y - start.Y); ++k) {
      const CellID cell = {static_cast<uint8_t>(start.X + i * stepX), static_cast<uint8_t>(start.Y + k * stepY)};
      if (!IsBlocked(cell)) continue;
      const RayHit2D hit = AARectangle(GetPosition(cell), {size_, size_}).Raycast(ray);
      if (hit && hit.time < nearest.time) nearest = hit;
    }
  }
  nearest.isHit = nearest.isHit && nearest.time <= length;
  return nearest;
}

Fixed2 NavigationGrid::ClampOnGrid(const Fixed2& point) const {
  const Fixed2 way = point - offset_;
  return Fixed2(Fixed::Clamp(way.X, 0, width_ * size_), Fixed::Clamp(way.Y, 0, height_ * size_)) + offset_;
}

Fixed2 NavigationGrid::ClampInCell(CellID cell, const Fixed2& point) const {
  const Fixed edge = size_ - Fixed::SmallNumber;
  return AARectangle(GetPosition(cell), {edge, edge}).FindClosestPoint(point);
}

}  // namespace game

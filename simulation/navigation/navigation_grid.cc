#include "simulation/navigation/navigation_grid.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {
namespace {

/// Blockers are tested against cells from the ground up to this height.
constexpr Fixed GRID_BLOCK_HEIGHT = 7;

constexpr std::array<std::string_view, 4> LAYER_NAMES = {"Normal", "Destructable", "Jumpable",
                                                         "DestructableAndJumpable"};

/// Marks a walkable cell that has no region yet.
constexpr uint8_t UNASSIGNED = 0;

size_t PlaceOf(NavigationLayer layer) {
  const auto value = static_cast<size_t>(layer);
  if (value % 2 != 0 || value / 2 >= LAYER_NAMES.size()) {
    throw std::out_of_range(fmt::format("[NavigationCell] No region for layer: {}", value));
  }
  return value / 2;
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
      cellsPerUnit_(1 / size),
      offset_(Fixed2(-(width * size) / 2, -(height * size) / 2) - center),
      cells_(size_t{width} * height) {}

void NavigationGrid::RegisterBlocker(INavigationBlocker* blocker) {
  blockers_.Insert(blocker, {});
  Footprint* footprint = blockers_.Find(blocker);
  Count(*footprint, -1);
  footprint->isDestructable = blocker->Destructable();
  footprint->isJumpable = blocker->Jumpable();
  footprint->cells.clear();
  const AABox bounds = blocker->GetBoundingBox();
  ForEachCell(bounds.Min().XZ(), bounds.Max().XZ(), [&](CellID cell) {
    const Fixed2 position = GetPosition(cell);
    const AABox space({position.X, GRID_BLOCK_HEIGHT * Fixed::Half, position.Y}, {size_, GRID_BLOCK_HEIGHT, size_});
    if (blocker->IsOverlapping(space)) footprint->cells.push_back(cell);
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
  for (Regions& regions : regions_) regions.isDirty = true;
  ++version_;
}

CellID NavigationGrid::GetCellID(const Fixed2& point) const {
  const auto indexOf = [&](Fixed distance, uint8_t count) {
    if (distance <= 0) return uint8_t{0};
    // Multiplying by the reciprocal is faster but inexact, so use a division near a cell border.
    const Fixed index = distance * cellsPerUnit_;
    const bool isNearBorder = Fixed::Aprox(index - Fixed::Floor(index), Fixed::Half);
    const int32_t nearest = isNearBorder ? Fixed::RoundToInt(distance / size_) : Fixed::FloorToInt(index + Fixed::Half);
    return static_cast<uint8_t>(std::min(nearest, count - 1));
  };
  const Fixed2 way = point - offset_;
  return {indexOf(way.X, width_), indexOf(way.Y, height_)};
}

INavigationBlocker* NavigationGrid::GetBlocker(CellID cell) const {
  size_t position = 0;
  while (const auto* entry = blockers_.Next(&position)) {
    const std::vector<CellID>& cells = entry->second.cells;
    if (std::ranges::find(cells, cell) != cells.end()) return entry->first;
  }
  return nullptr;
}

const std::vector<CellID>& NavigationGrid::GetUnblockedNeighbours(const INavigationBlocker* blocker) {
  Footprint* footprint = blockers_.Find(const_cast<INavigationBlocker*>(blocker));
  if (!footprint) throw std::out_of_range("[NavigationGrid] The blocker isn't registered");
  std::vector<CellID>& neighbours = footprint->neighbours;
  if (footprint->neighboursVersion == version_) return neighbours;
  footprint->neighboursVersion = version_;
  neighbours.clear();
  for (const CellID cell : footprint->cells) {
    ForEachNeighbour(cell, [&](CellID neighbour) {
      if (!IsBlocked(neighbour)) neighbours.push_back(neighbour);
    });
  }
  return neighbours;
}

uint8_t NavigationGrid::GetRegion(CellID cell, NavigationLayer layer) {
  Regions* regions = &regions_[PlaceOf(layer)];
  if (regions->isDirty) AssignRegions(layer, regions);
  return regions->numbers[IndexOf(cell)];
}

void NavigationGrid::AssignRegions(NavigationLayer layer, Regions* regions) {
  std::vector<uint8_t>& numbers = regions->numbers;
  numbers.resize(cells_.size());
  std::ranges::transform(cells_, numbers.begin(), [&](const NavigationCell& cell) -> uint8_t {
    return CanEnter(cell, layer) ? UNASSIGNED : INVALID_REGION;
  });
  int region = 0;
  for (size_t i = 0; i < numbers.size(); ++i) {
    if (numbers[i] != UNASSIGNED) continue;
    if (++region == INVALID_REGION) {
      throw std::runtime_error(fmt::format("[NavigationGrid] More than 254 regions are not supported! layer: {}",
                                           LAYER_NAMES[PlaceOf(layer)]));
    }
    FillRegion(i, static_cast<uint8_t>(region), &numbers);
  }
  regions->isDirty = false;
}

void NavigationGrid::FillRegion(size_t start, uint8_t region, std::vector<uint8_t>* numbers) {
  const auto isOpen = [&](size_t i) { return (*numbers)[i] == UNASSIGNED; };
  starts_.assign({start});
  while (!starts_.empty()) {
    size_t i = starts_.back();
    starts_.pop_back();
    const size_t columnBegin = i - i % height_;
    const size_t columnEnd = columnBegin + height_;
    while (i > columnBegin && isOpen(i - 1)) --i;

    // Scanline flood fill: push only the first cell of each open run in the two neighbouring columns.
    bool wasLeftOpen = false;
    bool wasRightOpen = false;
    for (; i < columnEnd && isOpen(i); ++i) {
      (*numbers)[i] = region;
      const bool isLeftOpen = columnBegin > 0 && isOpen(i - height_);
      const bool isRightOpen = columnEnd < numbers->size() && isOpen(i + height_);
      if (isLeftOpen && !wasLeftOpen) starts_.push_back(i - height_);
      if (isRightOpen && !wasRightOpen) starts_.push_back(i + height_);
      wasLeftOpen = isLeftOpen;
      wasRightOpen = isRightOpen;
    }
  }
}

RayHit2D NavigationGrid::Raycast(const Fixed2& from, const Fixed2& to) const {
  // A point on the border of two cells belongs to the one with the higher index.
  const Fixed2 shift(Fixed::Epsilon, Fixed::Epsilon);
  const Fixed2 way = to - from;
  if (way.SqrMagnitude() == Fixed::Zero) return {};

  const CellID start = GetCellID(from + shift);
  const CellID end = GetCellID(to + shift);
  // Fast path: most rays have no blocked cell nearby.
  if (!IsAnyBlocked(start, end)) return {false, Fixed::MaxValue, Fixed2::Zero};
  const Fixed length = way.Magnitude();
  return Raycast(Ray2D(from + shift, way / length), start, end, length);
}

bool NavigationGrid::IsAnyBlocked(CellID a, CellID b) const {
  if (countedVersion_ != version_) CountBlocked();
  const auto countBefore = [&](size_t x, size_t y) { return blockedCounts_[x * (height_ + size_t{1}) + y]; };
  const size_t left = std::min(a.X, b.X);
  const size_t right = std::max(a.X, b.X) + size_t{1};
  const size_t bottom = std::min(a.Y, b.Y);
  const size_t top = std::max(a.Y, b.Y) + size_t{1};
  return countBefore(right, top) - countBefore(right, bottom) != countBefore(left, top) - countBefore(left, bottom);
}

void NavigationGrid::CountBlocked() const {
  const size_t rows = height_ + size_t{1};
  blockedCounts_.assign((width_ + size_t{1}) * rows, 0);
  for (size_t x = 0; x < width_; ++x) {
    size_t inColumn = 0;
    for (size_t y = 0; y < height_; ++y) {
      if (cells_[x * height_ + y].IsBlocked()) ++inColumn;
      const size_t place = x * rows + y + 1;
      blockedCounts_[place + rows] = static_cast<uint16_t>(blockedCounts_[place] + inColumn);
    }
  }
  countedVersion_ = version_;
}

RayHit2D NavigationGrid::Raycast(const Ray2D& ray, CellID start, CellID end, Fixed length) const {
  const int stepX = end.X < start.X ? -1 : 1;
  const int stepY = end.Y < start.Y ? -1 : 1;
  const int lastColumn = (end.X - start.X) * stepX;
  const int lastRow = (end.Y - start.Y) * stepY;

  // The time at which the ray crosses a column's or row's edge. `edge` is that edge's offset from the cell centre.
  const Fixed2 firstCell = GetPosition(start) - ray.Origin;
  const auto reachColumn = [&](int column, Fixed edge) {
    return (firstCell.X + (column * size_ + edge) * stepX) * ray.DirectionFrac.X;
  };
  const auto reachRow = [&](int row, Fixed edge) {
    return (firstCell.Y + (row * size_ + edge) * stepY) * ray.DirectionFrac.Y;
  };

  // The result is the nearest hit among all cells of the rectangle; the first one wins ties. In a large rectangle, only
  // the cells that the ray crosses are tested. That shortcut needs times that grow from cell to cell, so thin
  // rectangles don't use it: the times of a ray that is nearly parallel to an axis may overflow.
  const bool isLarge = std::min(lastColumn, lastRow) > 3;
  const Fixed edge = size_ * Fixed::Half;
  int first = 0;
  int last = isLarge ? 0 : lastRow;
  RayHit2D nearest{false, Fixed::MaxValue, Fixed2::Zero};
  for (int column = 0; column <= lastColumn; ++column) {
    if (isLarge) {
      const Fixed entry = reachColumn(column, -edge);
      const Fixed exit = reachColumn(column, edge);
      if (entry >= nearest.time) break;
      while (first < lastRow && reachRow(first, edge) < entry) ++first;
      while (last < lastRow && reachRow(last + 1, -edge) <= exit) ++last;
    }
    for (int row = first; row <= last; ++row) {
      const CellID cell = {static_cast<uint8_t>(start.X + column * stepX), static_cast<uint8_t>(start.Y + row * stepY)};
      if (!IsBlocked(cell)) continue;
      const RayHit2D hit = AARectangle(GetPosition(cell), {size_, size_}).Raycast(ray);
      if (hit && hit.time < nearest.time) nearest = {hit.time <= length, hit.time, hit.surfaceNormal};
    }
  }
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

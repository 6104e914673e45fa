#pragma once

#include <array>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

#include "simulation/entities/ordered_table.h"
#include "simulation/math/boxes.h"
#include "simulation/math/ray.h"

namespace game {

class Entity;

/// Which kinds of walls a unit can cross.
enum class NavigationLayer : uint8_t { Normal = 0, Destructable = 2, Jumpable = 4, DestructableAndJumpable = 6 };

constexpr bool CanDestroyWalls(NavigationLayer layer) { return (static_cast<int>(layer) & 2) != 0; }
constexpr bool CanJumpWalls(NavigationLayer layer) { return (static_cast<int>(layer) & 4) != 0; }

/// An obstacle on the navigation grid.
class INavigationBlocker {
 public:
  virtual Entity* Owner() const = 0;
  virtual bool Destructable() const = 0;
  virtual bool Jumpable() const = 0;
  /// Encloses all colliders of the obstacle.
  virtual AABox GetBoundingBox() const = 0;
  virtual bool IsOverlapping(const AABox& box) const = 0;
};

/// The column and the row of a cell.
struct CellID {
  uint8_t X = 0;
  uint8_t Y = 0;

  friend bool operator==(CellID, CellID) = default;
  std::string ToString() const;
};

/// The number of obstacles in a cell, in total and by kind. An obstacle can be both destructible and jumpable.
struct NavigationCell {
  uint8_t BlockerCount = 0;
  uint8_t DestructableCount = 0;
  uint8_t JumpableCount = 0;

  bool IsBlocked() const { return BlockerCount != 0; }
  /// Whether every obstacle in the cell can be jumped.
  bool IsJumpable() const { return JumpableCount == BlockerCount; }
  bool IsDestructable() const { return DestructableCount == BlockerCount; }
};

/// A grid of square cells over the battlefield. It tracks the obstacles in each cell, and so where units can go.
class NavigationGrid {
 public:
  /// The region of cells that can't be entered on a layer.
  static constexpr uint8_t INVALID_REGION = 255;

  /// `size` is the edge length of a cell, and must be at least 1.
  NavigationGrid(const Fixed2& center, uint8_t width, uint8_t height, Fixed size);
  NavigationGrid(const NavigationGrid&) = delete;
  NavigationGrid& operator=(const NavigationGrid&) = delete;

  uint8_t Width() const { return width_; }
  uint8_t Height() const { return height_; }
  /// The length of a cell's edge.
  Fixed Size() const { return size_; }
  /// Goes up whenever a blocker is added, moved or removed.
  int64_t Version() const { return version_; }
  /// How often `Find` was called, for tests and benchmarks.
  int64_t SearchCount() const { return searchCount_; }

  /// Call this again whenever the blocker moves or changes shape.
  void RegisterBlocker(INavigationBlocker* blocker);
  void UnregisterBlocker(INavigationBlocker* blocker);

  /// The cell that holds the point, or the nearest one on the edge of the grid.
  CellID GetCellID(const Fixed2& point) const;
  const NavigationCell& GetCell(CellID cell) const { return cells_[IndexOf(cell)]; }
  /// The centre of the cell.
  Fixed2 GetPosition(CellID cell) const { return offset_ + Fixed2(cell.X * size_, cell.Y * size_); }
  /// Cells outside the grid count as blocked.
  bool IsBlocked(CellID cell) const { return cell.X >= width_ || cell.Y >= height_ || GetCell(cell).IsBlocked(); }
  /// Whether any cell is blocked in the rectangle spanned by two cells of the grid. As fast for a large one.
  bool IsAnyBlocked(CellID a, CellID b) const;

  /// Calls `visit` for the up to four adjacent cells. The order breaks ties between equally good paths.
  template <class Visitor>
  void ForEachNeighbour(CellID cell, Visitor visit) const;
  /// Calls `visit` for the cells of the rectangle between two corners, row by row.
  template <class Visitor>
  void ForEachCell(const Fixed2& min, const Fixed2& max, Visitor visit) const;

  /// The first blocker that occupies the cell, or null.
  INavigationBlocker* GetBlocker(CellID cell) const;
  /// The unblocked cells adjacent to a registered blocker. A cell appears once for each blocker cell that it touches.
  /// Valid until a blocker changes.
  const std::vector<CellID>& GetUnblockedNeighbours(const INavigationBlocker* blocker);

  /// Cells with the same region number are connected.
  uint8_t GetRegion(CellID cell, NavigationLayer layer);
  /// Also true if neither cell can be entered.
  bool CanReach(CellID from, CellID to, NavigationLayer layer) {
    return GetRegion(from, layer) == GetRegion(to, layer);
  }

  /// The nearest matching cell, by breadth-first search. Throws std::runtime_error if no cell matches.
  template <class Matcher>
  CellID Find(CellID origin, Matcher matches);

  /// Where the segment enters the first blocked cell; the time is the distance. A miss may still carry the time and
  /// normal of a cell beyond `to`.
  RayHit2D Raycast(const Fixed2& from, const Fixed2& to) const;

  Fixed2 ClampOnGrid(const Fixed2& point) const;
  Fixed2 ClampInCell(CellID cell, const Fixed2& point) const;

 private:
  /// A blocker's cells and flags at registration, so that its counts can be undone even after it has changed.
  struct Footprint {
    std::vector<CellID> cells;
    std::vector<CellID> neighbours;  // those that weren't blocked when the grid had this version
    int64_t neighboursVersion = -1;
    bool isDestructable = false;
    bool isJumpable = false;
  };

  /// The region numbers of all cells on one layer, computed on demand.
  struct Regions {
    std::vector<uint8_t> numbers;
    bool isDirty = true;
  };

  size_t IndexOf(CellID cell) const { return size_t{cell.X} * height_ + cell.Y; }
  void Count(const Footprint& footprint, int difference);
  void AssignRegions(NavigationLayer layer, Regions* regions);
  void FillRegion(size_t start, uint8_t region, std::vector<uint8_t>* numbers);
  void CountBlocked() const;
  RayHit2D Raycast(const Ray2D& ray, CellID start, CellID end, Fixed length) const;

  uint8_t width_, height_;
  Fixed size_, cellsPerUnit_;
  Fixed2 offset_;                      // the centre of the first cell
  std::vector<NavigationCell> cells_;  // column-major, like the region numbers
  OrderedTable<INavigationBlocker*, Footprint> blockers_;
  std::array<Regions, 4> regions_;
  int64_t version_ = 0;
  int64_t searchCount_ = 0;

  // How many cells are blocked between the grid's first corner and each corner of a cell, when the grid had this
  // version. Counted when it is needed.
  mutable std::vector<uint16_t> blockedCounts_;
  mutable int64_t countedVersion_ = -1;

  // Scratch buffers, reused between searches.
  std::vector<CellID> queue_;
  std::vector<bool> isQueued_;
  std::vector<size_t> starts_;
};

template <class Visitor>
void NavigationGrid::ForEachNeighbour(CellID cell, Visitor visit) const {
  const auto [x, y] = cell;
  if (y + 1 < height_) visit(CellID{x, static_cast<uint8_t>(y + 1)});
  if (y > 0) visit(CellID{x, static_cast<uint8_t>(y - 1)});
  if (x > 0) visit(CellID{static_cast<uint8_t>(x - 1), y});
  if (x + 1 < width_) visit(CellID{static_cast<uint8_t>(x + 1), y});
}

template <class Visitor>
void NavigationGrid::ForEachCell(const Fixed2& min, const Fixed2& max, Visitor visit) const {
  const CellID first = GetCellID(min);
  const CellID last = GetCellID(max);
  for (int y = first.Y; y <= last.Y; ++y) {
    for (int x = first.X; x <= last.X; ++x) visit(CellID{static_cast<uint8_t>(x), static_cast<uint8_t>(y)});
  }
}

template <class Matcher>
CellID NavigationGrid::Find(CellID origin, Matcher matches) {
  ++searchCount_;
  queue_.assign({origin});
  isQueued_.assign(cells_.size(), false);
  isQueued_[IndexOf(origin)] = true;
  // Breadth-first, so the first match is the nearest.
  for (size_t next = 0; next < queue_.size(); ++next) {
    const CellID cell = queue_[next];
    if (matches(cell)) return cell;
    ForEachNeighbour(cell, [&](CellID neighbour) {
      if (isQueued_[IndexOf(neighbour)]) return;
      isQueued_[IndexOf(neighbour)] = true;
      queue_.push_back(neighbour);
    });
  }
  throw std::runtime_error("[NavigationGrid] Unable to find pattern of cells that matches the given validator");
}

}  // namespace game

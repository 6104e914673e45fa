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

/// Which walls a unit gets past.
enum class NavigationLayer : uint8_t { Normal = 0, Destructable = 2, Jumpable = 4, DestructableAndJumpable = 6 };

constexpr bool CanDestroyWalls(NavigationLayer layer) { return (static_cast<int>(layer) & 2) != 0; }
constexpr bool CanJumpWalls(NavigationLayer layer) { return (static_cast<int>(layer) & 4) != 0; }

/// An obstacle, as the grid sees it.
class INavigationBlocker {
 public:
  virtual Entity* Owner() const = 0;
  virtual bool Destructable() const = 0;
  virtual bool Jumpable() const = 0;
  /// Holds all colliders of the obstacle.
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

/// How many obstacles stand in a cell, and of which kinds. One can be of both.
struct NavigationCell {
  uint8_t BlockerCount = 0;
  uint8_t DestructableCount = 0;
  uint8_t JumpableCount = 0;

  bool IsBlocked() const { return BlockerCount != 0; }
  /// Whether a unit that jumps gets over all that stands here.
  bool IsJumpable() const { return JumpableCount == BlockerCount; }
  bool IsDestructable() const { return DestructableCount == BlockerCount; }
};

/// Square cells over the ground of the battlefield. They know which obstacles stand in them, and so where units can go.
class NavigationGrid {
 public:
  /// The region of a cell in which no unit can be.
  static constexpr uint8_t INVALID_REGION = 255;

  /// The size is that of a cell, and at least one.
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

  /// Again after the blocker moved or changed its shape.
  void RegisterBlocker(INavigationBlocker* blocker);
  void UnregisterBlocker(INavigationBlocker* blocker);

  /// The cell that holds the point, or the nearest one on the edge of the grid.
  CellID GetCellID(const Fixed2& point) const;
  const NavigationCell& GetCell(CellID cell) const { return cells_[IndexOf(cell)]; }
  /// The middle of the cell.
  Fixed2 GetPosition(CellID cell) const { return offset_ + Fixed2(cell.X * size_, cell.Y * size_); }
  /// True outside of the grid.
  bool IsBlocked(CellID cell) const { return cell.X >= width_ || cell.Y >= height_ || GetCell(cell).IsBlocked(); }

  /// Calls `visit` with the cells at the four sides, in the order that decides between ways that are equally good.
  template <class Visitor>
  void ForEachNeighbour(CellID cell, Visitor visit) const;
  /// The cells under the box, row by row.
  void GetCells(const AABox& box, std::vector<CellID>* output) const;

  /// The first of the blockers that stand in the cell, or none.
  INavigationBlocker* GetBlocker(CellID cell) const;
  /// The free cells at the sides of a registered blocker. One that is next to several of its cells comes as often.
  void GetUnblockedNeighbours(const INavigationBlocker* blocker, std::vector<CellID>* output) const;

  /// Cells are connected when they have the same number.
  uint8_t GetRegion(CellID cell, NavigationLayer layer);
  /// Also true between two cells in which no unit can be.
  bool CanReach(CellID from, CellID to, NavigationLayer layer) {
    return GetRegion(from, layer) == GetRegion(to, layer);
  }

  /// The nearest cell that matches, counted in steps from cell to cell. Throws std::runtime_error if none does.
  template <class Matcher>
  CellID Find(CellID origin, Matcher matches);

  /// Where the way enters the first blocked cell; the time is the distance. A miss may tell of a cell behind the end.
  RayHit2D Raycast(const Fixed2& from, const Fixed2& to) const;

  Fixed2 ClampOnGrid(const Fixed2& point) const;
  Fixed2 ClampInCell(CellID cell, const Fixed2& point) const;

 private:
  /// What was counted for a blocker, whatever it has become since.
  struct Footprint {
    std::vector<CellID> cells;
    bool isDestructable = false;
    bool isJumpable = false;
  };

  /// The numbers of all cells on one layer, worked out when somebody asks.
  struct Regions {
    std::vector<uint8_t> numbers;
    bool isDirty = true;
  };

  size_t IndexOf(CellID cell) const { return size_t{cell.X} * height_ + cell.Y; }
  void Count(const Footprint& footprint, int difference);
  void AssignRegions(NavigationLayer layer, Regions* regions);
  void FillRegion(size_t start, uint8_t region, std::vector<uint8_t>* numbers);
  /// In the rectangle between the two.
  bool IsAnyBlocked(CellID a, CellID b) const;
  RayHit2D Raycast(const Ray2D& ray, CellID start, CellID end, Fixed length) const;

  uint8_t width_, height_;
  Fixed size_, cellsPerUnit_;
  Fixed2 offset_;                      // the middle of the first cell
  std::vector<NavigationCell> cells_;  // column by column, as the regions
  OrderedTable<INavigationBlocker*, Footprint> blockers_;
  std::array<Regions, 4> regions_;
  int64_t version_ = 0;
  int64_t searchCount_ = 0;

  // Kept for the next search.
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

template <class Matcher>
CellID NavigationGrid::Find(CellID origin, Matcher matches) {
  ++searchCount_;
  queue_.assign({origin});
  isQueued_.assign(cells_.size(), false);
  isQueued_[IndexOf(origin)] = true;
  // The first that is queued is also the first that is reached.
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

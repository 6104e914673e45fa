// Maps of tests, drawn as text: up is up, and the last line is the lowest row of cells.
//
//   #  rock                 j  can be jumped
//   .  free                 d  can be destroyed
//   A  to Z: free, for      b  can be both
//      tests to name        x  two obstacles, of which one can be jumped and the other destroyed
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "simulation/navigation/navigation_grid.h"

namespace game {

/// A box that blocks one cell.
class DrawnWall final : public INavigationBlocker {
 public:
  DrawnWall(const NavigationGrid& grid, CellID cell, char kind)
      : box_(grid.GetPosition(cell).X0Y(), Fixed3::One * grid.Size() * Fixed::Half), kind_(kind) {}

  Entity* Owner() const override { return nullptr; }
  bool Destructable() const override { return kind_ == 'd' || kind_ == 'b'; }
  bool Jumpable() const override { return kind_ == 'j' || kind_ == 'b'; }
  AABox GetBoundingBox() const override { return box_; }
  bool IsOverlapping(const AABox& box) const override { return box_.IsOverlapping(box); }

 private:
  AABox box_;
  char kind_;
};

using Drawing = std::vector<std::string>;

/// Calls `visit` with each cell of the drawing and its letter, line by line.
template <class Visitor>
void ForEachDrawn(const Drawing& drawing, Visitor visit) {
  for (size_t line = 0; line < drawing.size(); ++line) {
    for (size_t x = 0; x < drawing[line].size(); ++x) {
      visit(CellID{static_cast<uint8_t>(x), static_cast<uint8_t>(drawing.size() - 1 - line)}, drawing[line][x]);
    }
  }
}

inline CellID FindDrawn(const Drawing& drawing, char name) {
  CellID found;
  ForEachDrawn(drawing, [&](CellID cell, char letter) {
    if (letter == name) found = cell;
  });
  return found;
}

/// Keeps the walls for whoever they are registered with.
class DrawnWalls {
 public:
  template <class Navigation>
  void Add(Navigation* navigation, const NavigationGrid& grid, CellID cell, char kind) {
    if (kind == '.' || (kind >= 'A' && kind <= 'Z')) return;
    navigation->RegisterBlocker(&walls_.emplace_back(grid, cell, kind == 'x' ? 'd' : kind));
    if (kind == 'x') Add(navigation, grid, cell, 'j');
  }

  DrawnWall* First() { return &walls_.front(); }
  DrawnWall* Last() { return &walls_.back(); }

 private:
  std::deque<DrawnWall> walls_;
};

/// As large as that of a match.
struct DrawnGrid : NavigationGrid {
  DrawnGrid() : NavigationGrid(Fixed2::Zero, 56, 56, Fixed::FromRaw(6442450943)) {}
  explicit DrawnGrid(const Drawing& drawing)
      : NavigationGrid(Fixed2::Zero, static_cast<uint8_t>(drawing[0].size()), static_cast<uint8_t>(drawing.size()), 1) {
    ForEachDrawn(drawing, [&](CellID cell, char kind) { Draw(cell, kind); });
  }

  void Draw(CellID cell, char kind) { walls.Add(this, *this, cell, kind); }
  void Draw(int x, int y, char kind) { Draw({static_cast<uint8_t>(x), static_cast<uint8_t>(y)}, kind); }

  DrawnWalls walls;
};

}  // namespace game

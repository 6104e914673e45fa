// Test maps, drawn as text. Y points up, so the last line is row 0.
//
//   .  free               #  rock
//   j  can be jumped      d  can be destroyed
//   b  can be both        x  two obstacles, one that can be jumped and one that can be destroyed
//
// Letters from A to Z are free cells that a test names.
#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "simulation/navigation/navigation_grid.h"

namespace game {

class DrawnWall final : public INavigationBlocker {
 public:
  DrawnWall(const AABox& box, char kind) : box_(box), kind_(kind) {}
  Entity* Owner() const override { return nullptr; }
  bool Destructable() const override { return kind_ == 'd' || kind_ == 'b'; }
  bool Jumpable() const override { return kind_ == 'j' || kind_ == 'b'; }
  AABox GetBoundingBox() const override { return box_; }
  bool IsOverlapping(const AABox& box) const override { return box_.IsOverlapping(box); }

 private:
  AABox box_;
  char kind_;
};

/// Puts a wall into each cell that isn't free.
template <class Navigation>
class DrawnMap {
 public:
  DrawnMap(Navigation* navigation, const NavigationGrid& grid, const std::vector<std::string_view>& lines)
      : navigation_(navigation), grid_(grid) {
    for (size_t line = 0; line < lines.size(); ++line) {
      for (size_t column = 0; column < lines[line].size(); ++column) {
        const CellID cell = {static_cast<uint8_t>(column), static_cast<uint8_t>(lines.size() - 1 - line)};
        Draw(cell, lines[line][column]);
      }
    }
  }

  void Draw(CellID cell, char kind) {
    if (kind == 'x') {
      Draw(cell, 'd');
      Draw(cell, 'j');
    } else if (kind >= 'A' && kind <= 'Z') {
      names_.push_back({kind, cell});
    } else if (kind != '.') {
      const Fixed edge = grid_.Size() * Fixed::Half;
      navigation_->RegisterBlocker(&walls.emplace_back(AABox(grid_.GetPosition(cell).X0Y(), {edge, edge, edge}), kind));
    }
  }

  CellID Cell(char name) const {
    for (const auto& [known, cell] : names_) {
      if (known == name) return cell;
    }
    throw std::out_of_range("The map has no such cell");
  }
  Fixed2 At(char name) const { return grid_.GetPosition(Cell(name)); }

  std::deque<DrawnWall> walls;  // in the order in which they were drawn

 private:
  Navigation* navigation_;
  const NavigationGrid& grid_;
  std::vector<std::pair<char, CellID>> names_;
};

/// A grid that owns its walls. It has the size of a match's grid, or of the drawing if one is given.
struct DrawnGrid : NavigationGrid {
  DrawnGrid() : NavigationGrid(Fixed2::Zero, 56, 56, Fixed::FromRaw(6442450943)), map(this, *this, {}) {}
  explicit DrawnGrid(const std::vector<std::string_view>& lines)
      : NavigationGrid(Fixed2::Zero, static_cast<uint8_t>(lines[0].size()), static_cast<uint8_t>(lines.size()), 1),
        map(this, *this, lines) {}

  void Draw(int x, int y, char kind) { map.Draw({static_cast<uint8_t>(x), static_cast<uint8_t>(y)}, kind); }

  DrawnMap<NavigationGrid> map;
};

}  // namespace game

#include "simulation/navigation/navigation_grid.h"

#include "simulation/math/rng.h"
#include "simulation/navigation/a_star.h"
#include "tests/simulation/navigation/drawn_grid.h"
#include "tests/simulation/navigation/plain_grid.h"

namespace game {
namespace {

constexpr std::array LAYERS = {NavigationLayer::Normal, NavigationLayer::Destructable, NavigationLayer::Jumpable,
                               NavigationLayer::DestructableAndJumpable};

/// A grid as matches have it, with so many obstacles in a hundred cells.
struct RandomMap {
  RandomMap(RNG* generator, int density) : random(generator) {
    for (int x = 0; x < 56; ++x) {
      for (int y = 0; y < 56; ++y) {
        const CellID cell = {static_cast<uint8_t>(x), static_cast<uint8_t>(y)};
        if (Between(0, 100) < density) map.Draw(cell, "#jdbx"[Between(0, 5)]);
      }
    }
  }

  int Between(int min, int max) { return RNGUtils::RandomBetween(*random, min, max); }
  CellID Cell() {
    const int x = Between(0, 56);
    const int y = Between(0, 56);
    return {static_cast<uint8_t>(x), static_cast<uint8_t>(y)};
  }
  /// Often on a border between cells, sometimes outside of the grid.
  Fixed Coordinate() {
    const Fixed border = grid.GetPosition({static_cast<uint8_t>(Between(0, 56)), 0}).X + grid.Size() * Fixed::Half;
    switch (Between(0, 4)) {
      case 0:
        return border + Fixed::FromRaw(Between(-3, 4));
      case 1:
        return border - grid.Size() * Fixed::Half;
      default:
        return RNGUtils::RandomBetween(*random, Fixed(-50), Fixed(50));
    }
  }

  Fixed2 Point() {
    const Fixed x = Coordinate();
    const Fixed y = Coordinate();
    return {x, y};
  }

  RNG* random;
  NavigationGrid grid{Fixed2::Zero, 56, 56, Fixed::FromRaw(6442450943)};
  DrawnMap<NavigationGrid> map{&grid, grid, {}};
};

TEST(NavigationGrid, AnswersAsThePlainWayDoes) {
  RNG random(3);
  for (const int density : {1, 5, 15, 30, 45}) {
    RandomMap battle(&random, density);
    NavigationGrid& grid = battle.grid;
    AStar aStar(&grid);
    for (const NavigationLayer layer : LAYERS) {
      const std::vector<int> regions = plain::GetRegions(grid, layer);
      for (size_t i = 0; i < regions.size(); ++i) {
        const CellID cell = {static_cast<uint8_t>(i / 56), static_cast<uint8_t>(i % 56)};
        ASSERT_EQ(grid.GetRegion(cell, layer), regions[i]) << cell.ToString();
      }
      for (int i = 0; i < 50; ++i) {
        const CellID start = battle.Cell();
        const CellID goal = battle.Cell();
        std::vector<CellID> path;
        aStar.GetPath(start, goal, &path, layer);
        ASSERT_EQ(path, plain::GetPath(grid, start, goal, layer)) << start.ToString() << goal.ToString();
      }
    }
    for (int i = 0; i < 20000; ++i) {
      const Fixed2 from = battle.Point();
      const Fixed2 to = battle.Point();
      ASSERT_EQ(grid.GetCellID(from), plain::GetCellID(grid, from)) << from.ToString();
      const RayHit2D hit = grid.Raycast(from, to);
      const RayHit2D expected = plain::Raycast(grid, from, to);
      ASSERT_EQ(hit.isHit, expected.isHit) << from.ToString() << to.ToString();
      ASSERT_EQ(hit.time, expected.time) << from.ToString() << to.ToString();
      ASSERT_EQ(hit.surfaceNormal, expected.surfaceNormal) << from.ToString() << to.ToString();
    }
  }
}

}  // namespace
}  // namespace game

/*
 * Tests the grid's regions, cell lookup, paths and rays, first on small maps with known answers
 * and then on random ones. For the random maps, slow and plain versions of the same queries supply
 * the expected results. A region is a connected set of cells that a layer lets through, and its
 * number depends on the layer.
 */
#include "simulation/navigation/navigation_grid.h"

#include <gmock/gmock.h>

#include "simulation/math/rng.h"
#include "simulation/navigation/a_star.h"
#include "tests/simulation/navigation/drawn_grid.h"
#include "tests/simulation/navigation/plain_grid.h"

namespace game {
namespace {

using testing::ThrowsMessage;

constexpr std::array LAYERS = {NavigationLayer::Normal, NavigationLayer::Destructable, NavigationLayer::Jumpable,
                               NavigationLayer::DestructableAndJumpable};

// A cell is open to a layer only if that layer gets past all of its obstacles. The x holds one
// obstacle of each kind, so it stays closed even to DestructableAndJumpable, while b is open to
// all layers but Normal.
TEST(NavigationGrid, ConnectsWhatEachLayerLetsThrough) {
  DrawnGrid grid({".j.d.b.x.#."});
  const auto regions = [&](NavigationLayer layer) {
    std::string text;
    for (uint8_t x = 0; x < grid.Width(); ++x) {
      const uint8_t region = grid.GetRegion({x, 0}, layer);
      text += region == NavigationGrid::INVALID_REGION ? "x" : std::to_string(region);
    }
    return text;
  };
  EXPECT_EQ(regions(NavigationLayer::Normal), "1x2x3x4x5x6");
  EXPECT_EQ(regions(NavigationLayer::Destructable), "1x22222x3x4");
  EXPECT_EQ(regions(NavigationLayer::Jumpable), "111x222x3x4");
  EXPECT_EQ(regions(NavigationLayer::DestructableAndJumpable), "1111111x2x3");

  // Regions are renumbered after a wall is removed.
  grid.UnregisterBlocker(&grid.map.walls.front());
  EXPECT_EQ(regions(NavigationLayer::Normal), "111x2x3x4x5");
}

// The checkerboard leaves 1568 free cells that touch only at their corners, so each is a region of
// its own, far more than 254. The Jumpable layer passes all the walls and still answers, so the
// limit applies to each layer by itself.
TEST(NavigationGrid, RefusesMoreRegionsThanItCanNumber) {
  DrawnGrid grid;
  for (int x = 0; x < 56; ++x) {
    for (int y = 0; y < 56; ++y) {
      if ((x + y) % 2 == 0) grid.Draw(x, y, 'j');
    }
  }
  EXPECT_TRUE(grid.CanReach({0, 0}, {55, 55}, NavigationLayer::Jumpable));
  EXPECT_THAT(
      [&] {
        grid.GetRegion({0, 0}, NavigationLayer::Destructable);
      },
      ThrowsMessage<std::runtime_error>(
          "[NavigationGrid] More than 254 regions are not supported! layer: Destructable"));
}

TEST(NavigationGrid, FindsACellForEveryPoint) {
  // The centre of the first cell is at -3.
  const NavigationGrid grid(Fixed2::Zero, 6, 6, 1);
  const Fixed half = Fixed::Half;
  // The offsets from the first centre are 0.5 and 1.5 cells, which round to 0 and 2.
  EXPECT_EQ(grid.GetCellID({-3 + half, -2 + half}), (CellID{0, 2}));  // borders round to the even cell
  EXPECT_EQ(grid.GetCellID({-100, 100}), (CellID{0, 5}));
  EXPECT_EQ(grid.ClampOnGrid({-100, 100}), Fixed2(-3, 3));
  EXPECT_EQ(grid.ClampOnGrid({1, half}), Fixed2(1, half));
}

/// A random map in which `density` percent of the cells hold an obstacle.
struct RandomGrid : DrawnGrid {
  RandomGrid(RNG* generator, int density) : random(generator) {
    for (int x = 0; x < 56; ++x) {
      for (int y = 0; y < 56; ++y) {
        if (Between(0, 100) < density) Draw(x, y, "#jdbx"[Between(0, 5)]);
      }
    }
  }

  // The upper bound must be exclusive: callers use 56 for cells 0 to 55, and 5 for an index into
  // five letters.
  int Between(int min, int max) { return RNGUtils::RandomBetween(*random, min, max); }
  CellID RandomCell() {
    const int x = Between(0, 56);
    const int y = Between(0, 56);
    return {static_cast<uint8_t>(x), static_cast<uint8_t>(y)};
  }
  /// Often at the centre or on the border of a cell, sometimes outside the grid.
  Fixed2 RandomPoint() {
    // Each coordinate gets its own kind. Kind 0 lands within three raw units of a cell's border,
    // where rounding matters, kind 1 scales the value by up to 49 and often leaves the grid, kind
    // 2 keeps the centre, and the others shift it by up to 1.
    Fixed2 point = GetPosition(RandomCell());
    for (Fixed* coordinate : {&point.X, &point.Y}) {
      const int kind = Between(0, 8);
      if (kind == 0) *coordinate += Size() * Fixed::Half + Fixed::FromRaw(Between(-3, 4));
      if (kind == 1) *coordinate *= Between(1, 50);
      if (kind > 2) *coordinate += RNGUtils::RandomBetween(*random, Fixed(-1), Fixed(1));
    }
    return point;
  }

  RNG* random;
};

TEST(NavigationGrid, AnswersAsThePlainWayDoes) {
  // The fixed seed makes failures repeatable. All maps share one generator, so an added or removed
  // draw changes everything after it.
  RNG random(3);
  for (const int density : {1, 5, 15, 30, 45}) {
    RandomGrid grid(&random, density);
    AStar aStar(&grid);
    for (const NavigationLayer layer : LAYERS) {
      const std::vector<int> regions = plain::GetRegions(grid, layer);
      for (size_t i = 0; i < regions.size(); ++i) {
        // The plain regions are stored column by column: index 57 is cell 1,1.
        const CellID cell = {static_cast<uint8_t>(i / 56), static_cast<uint8_t>(i % 56)};
        ASSERT_EQ(grid.GetRegion(cell, layer), regions[i]) << cell.ToString();
      }
      for (int i = 0; i < 5; ++i) {
        const CellID start = grid.RandomCell();
        const CellID goal = grid.RandomCell();
        std::vector<CellID> path;
        aStar.GetPath(start, goal, &path, layer);
        // The whole path is compared, not just its length, so ties between equally short paths
        // must be resolved in the same way.
        ASSERT_EQ(path, plain::GetPath(grid, start, goal, layer)) << start.ToString() << goal.ToString();
      }
    }
    for (int i = 0; i < 4000; ++i) {
      const Fixed2 from = grid.RandomPoint();
      const Fixed2 to = grid.RandomPoint();
      const RayHit2D hit = grid.Raycast(from, to);
      const RayHit2D expected = plain::Raycast(grid, from, to);
      const bool isEqual =
          hit.isHit == expected.isHit && hit.time == expected.time && hit.surfaceNormal == expected.surfaceNormal;
      ASSERT_TRUE(isEqual) << from.ToString() << to.ToString();
    }
  }
}

}  // namespace
}  // namespace game

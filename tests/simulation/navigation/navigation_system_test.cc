/*
 * Runs a NavigationSystem on small maps drawn as text and checks its paths, nearest points,
 * distances and wall forces. DrawnBattlefield draws the text into the corner of the grid, and its
 * Path method asks for a way from A to B and turns the waypoints into one string of cell
 * coordinates that a test can compare. Some tests draw or remove walls between queries, so the
 * order of their steps matters: each expectation holds for the walls present at that moment.
 */
#include "simulation/navigation/navigation_system.h"

#include <gmock/gmock.h>

#include "tests/simulation/battle.h"
#include "tests/simulation/navigation/drawn_grid.h"

namespace game {
namespace {

using testing::ThrowsMessage;

/// A map in the corner of the battlefield, closed off by rock.
struct DrawnBattlefield {
  explicit DrawnBattlefield(std::vector<std::string> lines) : map(&navigation, navigation.Grid(), Enclose(&lines)) {}

  // Adds '#' at the end of each line and then a full line of '#' in front; the edge of the grid
  // closes the other two sides. {"A..B"} becomes {"#####", "A..B#"}. The last line is row 0, so
  // the added line lies above the map. The views point into the given strings, which must live
  // until the map has been drawn.
  static std::vector<std::string_view> Enclose(std::vector<std::string>* lines) {
    for (std::string& line : *lines) line += '#';
    lines->insert(lines->begin(), std::string(lines->front().size(), '#'));
    return {lines->begin(), lines->end()};
  }

  std::string Name(const Fixed2& position) const {
    const CellID cell = navigation.Grid().GetCellID(position);
    return std::to_string(cell.X) + "," + std::to_string(cell.Y);
  }

  /// The path from A to B, such as "0,0 0,0>2,0 2,0 2,0!3,0", where ">" is a jump and "!" a wall to destroy.
  std::string Path(NavigationLayer layer) {
    // The list starts with a leftover waypoint that GetPath has to discard, even when it fails.
    // Otherwise an extra cell would show up in the text, also after "none".
    std::vector<NavigationWaypoint> path = {NavigationWaypoint::CreateMove({1, 2})};
    std::string text = navigation.GetPath(map.At('A'), map.At('B'), &path, layer) ? "" : "none";
    for (const NavigationWaypoint& waypoint : path) {
      if (!text.empty()) text += ' ';
      text += Name(waypoint.Position);
      if (waypoint.WayPointType == WaypointType::Jump) text += '>' + Name(waypoint.JumpTarget);
      if (waypoint.WayPointType == WaypointType::Destroy) {
        // A wall is named by the cell under the centre of its bounding box.
        text += '!' + Name(waypoint.DestroyTarget->GetBoundingBox().Center.XZ());
      }
    }
    return text;
  }

  // The order of these members matters: navigation holds a pointer to entities, and map draws into
  // navigation, so each has to be built before the next and destroyed after it.
  EntitySet entities{false};
  NavigationSystem navigation{&entities};
  DrawnMap<NavigationSystem> map;
};

TEST(NavigationSystem, CrossesTheWallsThatEachLayerAllows) {
  struct {
    std::string map, normal, destructable, jumpable, both;
  } const cases[] = {
      {"A..B", "0,0 0,0 1,0 2,0 3,0", "0,0 0,0 1,0 2,0 3,0", "0,0 0,0 1,0 2,0 3,0", "0,0 0,0 1,0 2,0 3,0"},
      {"AjjB", "none", "none", "0,0 0,0 0,0>3,0 3,0", "0,0 0,0 0,0>3,0 3,0"},
      {"AddB", "none", "0,0 0,0 0,0!1,0 3,0", "none", "0,0 0,0 0,0!1,0 3,0"},
      {"AbB", "none", "0,0 0,0 0,0!1,0 2,0", "0,0 0,0 0,0>2,0 2,0", "0,0 0,0 0,0>2,0 2,0"},
      {"AxB", "none", "none", "none", "none"},
      // A unit can't start destroying a wall in the middle of a jump.
      {"AjdB", "none", "none", "none", "none"},
      {"AdjB", "none", "none", "none", "0,0 0,0 0,0!1,0 3,0"},
  };
  // The cell of A appears twice at the start of each path found. Where a wall can be both jumped
  // and destroyed, as in "AbB", the path jumps if the layer allows both. In "AddB" the unit stops
  // at 0,0 to destroy the wall at 1,0, and the next waypoint is already 3,0.
  for (const auto& [map, normal, destructable, jumpable, both] : cases) {
    SCOPED_TRACE(map);
    DrawnBattlefield battlefield({map});
    EXPECT_EQ(battlefield.Path(NavigationLayer::Normal), normal);
    EXPECT_EQ(battlefield.Path(NavigationLayer::Destructable), destructable);
    EXPECT_EQ(battlefield.Path(NavigationLayer::Jumpable), jumpable);
    EXPECT_EQ(battlefield.Path(NavigationLayer::DestructableAndJumpable), both);
  }
}

TEST(NavigationSystem, ChoosesAmongWays) {
  // A short detour beats jumping a wall, and jumping beats a long detour.
  EXPECT_EQ(DrawnBattlefield({"...", "AjB"}).Path(NavigationLayer::Jumpable), "0,0 0,0 0,1 1,1 2,1 2,0");
  // Eight rows of rock make the way round 9 + 2 + 9 = 20 steps long. By the costs in plain_grid.h
  // the jump takes 17 for the wall and 1 for the last step, 18 in all. With one row less, both
  // would cost 18.
  EXPECT_EQ(DrawnBattlefield({"...", ".#.", ".#.", ".#.", ".#.", ".#.", ".#.", ".#.", ".#.", "AjB"})
                .Path(NavigationLayer::Jumpable),
            "0,0 0,0 0,0>2,0 2,0");
  // Among equally good paths, the one explored first wins.
  EXPECT_EQ(DrawnBattlefield({"..B", "...", "A.."}).Path(NavigationLayer::Normal), "0,0 0,0 0,1 1,1 1,2 2,2");
}

/// Paths and the free cells beside a wall are remembered only until a wall changes.
TEST(NavigationSystem, SeesAtOnceThatAWallWasBuiltOrHasFallen) {
  DrawnBattlefield battlefield({"....", "A..B"});
  NavigationSystem& navigation = battlefield.navigation;
  const std::string straight = "0,0 0,0 1,0 2,0 3,0";
  battlefield.map.Draw({2, 1}, '#');
  // This pointer is used again after another wall has been drawn, so the list of walls must not
  // move its elements when it grows.
  const DrawnWall* old = &battlefield.map.walls.back();
  const Fixed2 besideIt = navigation.Grid().GetPosition({2, 0});
  EXPECT_EQ(battlefield.Path(NavigationLayer::Normal), straight);
  EXPECT_EQ(navigation.GetDistance(besideIt, old), 0);

  // This closes the last gap in column 2, as 2,1 is already rock. It also fills the very cell that
  // besideIt lies in, so that point no longer counts as next to the old wall.
  battlefield.map.Draw({2, 0}, '#');
  EXPECT_EQ(battlefield.Path(NavigationLayer::Normal), "none");
  EXPECT_GT(navigation.GetDistance(besideIt, old), 0);

  // Only the newest wall, the one at 2,0, is taken away. The wall at 2,1 stays, and the straight
  // path is free again.
  navigation.UnregisterBlocker(&battlefield.map.walls.back());
  EXPECT_EQ(battlefield.Path(NavigationLayer::Normal), straight);
  EXPECT_EQ(navigation.GetDistance(besideIt, old), 0);
}

TEST(NavigationSystem, FindsTheNearestPointThatWillDo) {
  DrawnBattlefield battlefield({
      "....##.",
      "A..BWC.",
      "....##.",
  });
  NavigationSystem& navigation = battlefield.navigation;
  const Fixed2 a = battlefield.map.At('A');
  const Fixed2 b = battlefield.map.At('B');
  // Rock in W closes the only gap between the two rock blocks. C stays free but can no longer be
  // reached from A.
  battlefield.map.Draw(battlefield.map.Cell('W'), '#');
  const DrawnWall* wall = &battlefield.map.walls.back();

  // The point itself if it is free, otherwise a point just inside the nearest free cell.
  const Fixed2 nearB = b + Fixed2(Fixed::Half, Fixed::Half);
  // Slightly less than half a cell, so that the expected point still belongs to B's cell and not
  // to the border it shares with W.
  const Fixed reach = (navigation.Grid().Size() - Fixed::SmallNumber) * Fixed::Half;
  EXPECT_EQ(navigation.ClosestUnblockedPoint(nearB), nearB);
  EXPECT_EQ(navigation.ClosestUnblockedPoint(battlefield.map.At('W')), b + Fixed2(reach, 0));
  EXPECT_EQ(navigation.ClosestReachablePoint(a, battlefield.map.At('C'), NavigationLayer::Normal),
            b + Fixed2(reach, 0));

  // A wall counts as reached from a free cell beside it. The answer is then the centre of that
  // cell, here B, and not a point at its edge as above.
  EXPECT_TRUE(navigation.CanReach(a, wall, NavigationLayer::Normal));
  EXPECT_EQ(navigation.ClosestReachablePoint(a, wall, NavigationLayer::Normal), b);
  EXPECT_EQ(navigation.GetDistance(a, wall), (b - a).Magnitude());

  const auto areaAt = [&](Fixed radius, auto predicate) {
    return battlefield.Name(navigation.ClosestUnblockedArea(b, radius, predicate));
  };
  EXPECT_EQ(areaAt(0, nullptr), "3,1");
  // Around B the area would touch the rock in column 4, so it moves one cell to the left.
  EXPECT_EQ(areaAt(2, nullptr), "2,1");
  // The centre of 2,1 already lies left of B, yet 1,1 is expected: the predicate has to hold for
  // the rest of the area too, not just for its centre.
  EXPECT_EQ(areaAt(2, [&](const Fixed2& point) { return point.X < b.X; }), "1,1");
  EXPECT_THAT([&] { areaAt(50, nullptr); },
              ThrowsMessage<std::runtime_error>(
                  "[NavigationGrid] Unable to find pattern of cells that matches the given validator"));
}

TEST(NavigationSystem, FindsNoReachablePointForWhoStandsInAWall) {
  DrawnBattlefield battlefield({"##d#"});
  const auto from = [&](uint8_t x, NavigationLayer layer) {
    return [&battlefield, x, layer] {
      NavigationSystem& navigation = battlefield.navigation;
      navigation.ClosestReachablePoint(navigation.Grid().GetPosition({x, 0}), Fixed2::Zero, layer);
    };
  };
  EXPECT_THAT(
      from(0, NavigationLayer::Normal),
      ThrowsMessage<std::runtime_error>("[NavigationSystem] 'from' point has a invalid region ('255') assigned"));
  // On this layer the destructable wall may be entered, so it forms a region of its own. That
  // region has no other cell and none without a wall, so there is no point to return. The open
  // field gets number 1, as its cells in column 0 are numbered first.
  EXPECT_THAT(from(2, NavigationLayer::Destructable),
              ThrowsMessage<std::runtime_error>(
                  "[NavigationSystem] Unable to find a point in the same region ('2') as from. Inner-exception: "
                  "[NavigationGrid] Unable to find pattern of cells that matches the given validator"));
}

TEST(NavigationSystem, WallsPushAway) {
  EntitySet entities(false);
  NavigationSystem navigation(&entities);
  DrawnMap<NavigationSystem> map(&navigation, navigation.Grid(), {});
  map.Draw({28, 28}, '#');
  const Fixed2 wall = navigation.Grid().GetPosition({28, 28});
  const Fixed fifth = Fixed(1) / 5;
  // The strength falls evenly with distance: a fifth at the centre of the wall, half of that at
  // distance 1, and nothing at distance 2, which equals the radius. At the very centre no
  // direction leads away, so the push goes along the second axis.
  EXPECT_EQ(navigation.GetForce(wall, 2), Fixed2(0, fifth));
  EXPECT_EQ(navigation.GetForce(wall - Fixed2(1, 0), 2), Fixed2(-Fixed::Half, 0) * fifth);
  EXPECT_EQ(navigation.GetForce(wall - Fixed2(2, 0), 2), Fixed2::Zero);
  EXPECT_EQ(navigation.GetForce(wall, 0), Fixed2::Zero);
}

}  // namespace
}  // namespace game

#include "simulation/navigation/navigation_system.h"

#include "tests/simulation/navigation/drawn_grid.h"

namespace game {
namespace {

/// A corner of the battlefield, closed off by rock.
struct Corner {
  explicit Corner(std::vector<std::string> lines) : map(&navigation, navigation.Grid(), Enclose(&lines)) {}

  static std::vector<std::string_view> Enclose(std::vector<std::string>* lines) {
    for (std::string& line : *lines) line += '#';
    lines->insert(lines->begin(), std::string(lines->front().size(), '#'));
    return {lines->begin(), lines->end()};
  }

  std::string Name(const Fixed2& position) const {
    const CellID cell = navigation.Grid().GetCellID(position);
    return std::to_string(cell.X) + "," + std::to_string(cell.Y);
  }

  /// The way from A to B, such as "0,0 0,0>2,0 2,0 2,0!3,0" with a jump and a wall to destroy.
  std::string Path(NavigationLayer layer) {
    std::vector<NavigationWaypoint> path;
    std::string text = navigation.GetPath(map.At('A'), map.At('B'), &path, layer) ? "" : "none";
    for (const NavigationWaypoint& waypoint : path) {
      if (!text.empty()) text += ' ';
      text += Name(waypoint.Position);
      if (waypoint.WayPointType == WaypointType::Jump) text += '>' + Name(waypoint.JumpTarget);
      if (waypoint.WayPointType == WaypointType::Destroy) {
        text += '!' + Name(waypoint.DestroyTarget->GetBoundingBox().Center.XZ());
      }
    }
    return text;
  }

  EntitySet entities{false};
  NavigationSystem navigation{&entities};
  DrawnMap<NavigationSystem> map;
};

TEST(NavigationSystem, FindsTheWaypointsThatEachLayerAllows) {
  struct {
    std::vector<std::string> map;
    std::string normal, destructable, jumpable, both;
  } const cases[] = {
      {{"A..B"}, "0,0 0,0 1,0 2,0 3,0", "0,0 0,0 1,0 2,0 3,0", "0,0 0,0 1,0 2,0 3,0", "0,0 0,0 1,0 2,0 3,0"},
      {{"AjjB"}, "none", "none", "0,0 0,0 0,0>3,0 3,0", "0,0 0,0 0,0>3,0 3,0"},
      {{"AddB"}, "none", "0,0 0,0 0,0!1,0 3,0", "none", "0,0 0,0 0,0!1,0 3,0"},
      {{"AbB"}, "none", "0,0 0,0 0,0!1,0 2,0", "0,0 0,0 0,0>2,0 2,0", "0,0 0,0 0,0>2,0 2,0"},
      {{"AxB"}, "none", "none", "none", "none"},
      // Nobody begins to destroy a wall in the middle of a jump.
      {{"AjdB"}, "none", "none", "none", "none"},
      {{"AdjB"}, "none", "none", "none", "0,0 0,0 0,0!1,0 3,0"},
      // A short detour is better than any wall.
      {{"...", "AbB"},
       "0,0 0,0 0,1 1,1 2,1 2,0",
       "0,0 0,0 0,1 1,1 2,1 2,0",
       "0,0 0,0 0,1 1,1 2,1 2,0",
       "0,0 0,0 0,1 1,1 2,1 2,0"},
      // Of ways that are equally good, the one that was begun first.
      {{"..B", "...", "A.."},
       "0,0 0,0 0,1 1,1 1,2 2,2",
       "0,0 0,0 0,1 1,1 1,2 2,2",
       "0,0 0,0 0,1 1,1 1,2 2,2",
       "0,0 0,0 0,1 1,1 1,2 2,2"},
  };
  for (const auto& [map, normal, destructable, jumpable, both] : cases) {
    SCOPED_TRACE(testing::PrintToString(map));
    Corner corner(map);
    EXPECT_EQ(corner.Path(NavigationLayer::Normal), normal);
    EXPECT_EQ(corner.Path(NavigationLayer::Destructable), destructable);
    EXPECT_EQ(corner.Path(NavigationLayer::Jumpable), jumpable);
    EXPECT_EQ(corner.Path(NavigationLayer::DestructableAndJumpable), both);
  }
}

}  // namespace
}  // namespace game

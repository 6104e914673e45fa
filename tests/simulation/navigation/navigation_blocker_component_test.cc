/*
 * Checks that blocker components keep the navigation grid in step with the entities they belong
 * to. Most tests place or move entities in a Battle and then read the obstacle counts of a cell,
 * which must rise and fall as blockers come, move and go. The last one asks for a way to a blocker
 * that is walled in by others.
 */
#include "simulation/navigation/navigation_blocker_component.h"

#include <gmock/gmock.h>

#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;

/// A wall that covers exactly one cell.
core::Entity Wall() {
  core::NavigationBlockerComponent blocker;
  blocker.set_jumpable(true);
  return StoredEntity("wall", Health(100), Body(Fixed::Half), blocker);
}

/// The counts of the cell at a point: all obstacles, destructible ones and jumpable ones.
std::vector<int> CountsAt(const NavigationSystem& navigation, const Fixed2& point) {
  // The grid counts obstacles instead of storing a flag, so one of two walls in a cell can leave
  // without freeing it.
  const auto [blockers, destructable, jumpable] = navigation.Grid().GetCell(navigation.Grid().GetCellID(point));
  return {blockers, destructable, jumpable};
}

TEST(NavigationBlockerComponent, FollowsItsEntityUntilThatLeaves) {
  Battle battle({Wall()});
  const NavigationSystem& navigation = battle.Navigation;
  Entity* wall = battle.Place("wall", &battle.Defenders, {0, 0, 0});
  battle.Place("wall", &battle.Defenders, {0, 0, 0});
  EXPECT_THAT(CountsAt(navigation, {0, 0}), ElementsAre(2, 2, 2));

  SetPosition(wall, {9, 0, 0});
  EXPECT_THAT(CountsAt(navigation, {0, 0}), ElementsAre(1, 1, 1));
  EXPECT_THAT(CountsAt(navigation, {9, 0}), ElementsAre(1, 1, 1));

  // Unregistering takes the wall out of the grid at once. The move that follows must not bring it
  // back, so the count at the origin stays at 1 for the second wall.
  battle.ActiveEntities.Unregister(wall);
  SetPosition(wall, {0, 0, 0});
  EXPECT_THAT(CountsAt(navigation, {0, 0}), ElementsAre(1, 1, 1));
  EXPECT_THAT(CountsAt(navigation, {9, 0}), ElementsAre(0, 0, 0));
}

TEST(NavigationBlockerComponent, LeavesNothingBehindWhenItAloneIsDestroyed) {
  Battle battle({Wall()});
  Entity* wall = battle.Place("wall", &battle.Defenders, {0, 0, 0});
  wall->DestroyComponent(wall->TryGetComponent<NavigationBlockerComponent>());
  // The entity lives on without its blocker, so moving it shows whether anything still reacts to
  // its position.
  SetPosition(wall, {0, 0, 0});
  EXPECT_THAT(CountsAt(battle.Navigation, {0, 0}), ElementsAre(0, 0, 0));
}

// Health alone would make the blocker destructible, as it does for the wall, but the pylon
// component rules that out. The jumpable count is 0 because the flag isn't set here.
TEST(NavigationBlockerComponent, CannotBeDestroyedOnUnits) {
  Battle battle(
      {StoredEntity("pylon", Health(100), Body(1), core::PylonComponent(), core::NavigationBlockerComponent())});
  battle.Place("pylon", &battle.Defenders, {0, 0, 0});
  EXPECT_THAT(CountsAt(battle.Navigation, {0, 0}), ElementsAre(1, 0, 0));
}

TEST(NavigationBlockerComponent, StandsInTheWayHoweverItCame) {
  Battle battle({Wall(), StoredEntity("tree", Body(Fixed::Half))});
  battle.Place("wall", &battle.Defenders, {0, 0, 0});
  // This second navigation system is created after the wall was placed, so it has to pick up the
  // entities that are already there.
  NavigationSystem navigation(&battle.ActiveEntities);
  EXPECT_TRUE(navigation.IsBlocked({0, 0}));
  Entity* tree = battle.Place("tree", nullptr, {9, 0, 0});
  EXPECT_FALSE(navigation.IsBlocked({9, 0}));
  tree->AddComponent<NavigationBlockerComponent>();
  EXPECT_TRUE(navigation.IsBlocked({9, 0}));

  // After Dispose, the system no longer takes in new entities.
  navigation.Dispose();
  battle.Place("wall", &battle.Defenders, {18, 0, 0});
  EXPECT_FALSE(navigation.IsBlocked({18, 0}));
}

TEST(NavigationBlockerComponent, IsOutOfReachAmongOthers) {
  Battle battle({Wall()});
  Entity* middle = nullptr;
  // Builds a closed block of 3 by 3 cells. The middle wall touches only other walls, so no free
  // cell borders it.
  for (int x = -1; x <= 1; ++x) {
    for (int z = -1; z <= 1; ++z) {
      Entity* wall = battle.Place("wall", &battle.Defenders, Fixed3(x, 0, z) * battle.Navigation.Grid().Size());
      if (x == 0 && z == 0) middle = wall;
    }
  }
  const auto* blocker = middle->TryGetComponent<NavigationBlockerComponent>();
  NavigationSystem& navigation = battle.Navigation;
  EXPECT_FALSE(navigation.CanReach({-9, 0}, blocker, NavigationLayer::Normal));
  // The root of the largest number stands for "unreachable" here, so callers can still compare it
  // with real distances.
  EXPECT_EQ(navigation.GetDistance({-9, 0}, blocker), Fixed::Sqrt(Fixed::MaxValue));
  // Falls back to the free point nearest to the blocker, which is above it.
  const Fixed2 closest = navigation.ClosestReachablePoint({-9, 0}, blocker, NavigationLayer::Normal);
  // The middle wall is in cell 28,28 and the block covers 27 to 29 both ways, so 30 is the first
  // free row above it. The start on the left doesn't draw the result to its side.
  EXPECT_EQ(navigation.Grid().GetCellID(closest), (CellID{28, 30}));
}

}  // namespace
}  // namespace game

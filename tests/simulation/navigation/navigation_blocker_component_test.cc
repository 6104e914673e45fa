#include "simulation/navigation/navigation_blocker_component.h"

#include "tests/simulation/battle.h"

namespace game {
namespace {

/// Covers the cell in which it stands.
core::Entity Wall() {
  core::NavigationBlockerComponent blocker;
  blocker.set_jumpable(true);
  return StoredEntity("wall", Health(100), Body(Fixed::Half), blocker);
}

TEST(NavigationBlockerComponent, FollowsItsEntityUntilThatLeaves) {
  Battle battle({Wall()});
  Entity* wall = battle.Place("wall", &battle.Defenders, {0, 0, 0});
  battle.Place("wall", &battle.Defenders, {20, 0, 0});
  EXPECT_TRUE(battle.Navigation.IsBlocked({0, 0}));

  SetPosition(wall, {10, 0, 0});
  EXPECT_FALSE(battle.Navigation.IsBlocked({0, 0}));
  EXPECT_TRUE(battle.Navigation.IsBlocked({10, 0}));

  battle.ActiveEntities.Unregister(wall);
  SetPosition(wall, {0, 0, 0});
  EXPECT_FALSE(battle.Navigation.IsBlocked({0, 0}));
  EXPECT_FALSE(battle.Navigation.IsBlocked({10, 0}));
  EXPECT_TRUE(battle.Navigation.IsBlocked({20, 0}));
}

TEST(NavigationBlockerComponent, LeavesNothingBehindWhenItAloneIsDestroyed) {
  Battle battle({Wall()});
  Entity* wall = battle.Place("wall", &battle.Defenders, {0, 0, 0});
  const NavigationGrid& grid = battle.Navigation.Grid();
  const NavigationCell& cell = grid.GetCell(grid.GetCellID({0, 0}));
  EXPECT_EQ(cell.BlockerCount, 1);
  EXPECT_EQ(cell.DestructableCount, 1);
  EXPECT_EQ(cell.JumpableCount, 1);

  wall->DestroyComponent(wall->TryGetComponent<NavigationBlockerComponent>());
  SetPosition(wall, {0, 0, 0});
  EXPECT_EQ(cell.BlockerCount, 0);
  EXPECT_EQ(cell.DestructableCount, 0);
  EXPECT_EQ(cell.JumpableCount, 0);
}

}  // namespace
}  // namespace game

// Questions whose answers come from the components of several subsystems.
#include "simulation/abilities/status_effects.h"
#include "simulation/combat/turret_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction.h"
#include "simulation/match/faction_member_component.h"
#include "simulation/navigation/flock_member_component.h"
#include "simulation/physics/collider_components.h"
#include "simulation/units/deployment_components.h"
#include "simulation/units/unit_tags.h"
#include "tests/components.h"

namespace game {
namespace {

TEST(EntityQueries, DeploymentsTakeTheRoomOfTheWholeSquad) {
  Entity entity("a");
  EXPECT_EQ(GetDeployRadius(&entity), 0);
  entity.AddComponent<BoxColliderComponent>()->SetSize({2, 9, 4});
  EXPECT_EQ(GetDeployRadius(&entity), 2) << "the larger horizontal half of the bounds";
  entity.AddComponent<FlockMemberComponent>();
  EXPECT_EQ(GetDeployRadius(&entity), 1);
  *entity.AddComponent<DeployBlockerComponent>()->MutableStored()->mutable_sradius() = ToStored(3);
  EXPECT_EQ(GetDeployRadius(&entity), 3);

  auto* group = entity.AddComponent<GroupDeployComponent>()->MutableStored();
  EXPECT_EQ(GetDeployRadius(&entity), 0) << "a squad without members";
  *group->add_sdeploymentoffsets() = ToStored(Fixed3(3, 9, 4));
  *group->add_sdeploymentoffsets() = ToStored(Fixed3::Zero);
  EXPECT_EQ(GetDeployRadius(&entity), 3 + 5 * Fixed::Half) << "half the distance to the outermost, seen from above";
}

TEST(EntityQueries, AimAtTheMiddleOfWhatHasNoTarget) {
  Entity entity("a");
  EXPECT_EQ(GetAimTarget(&entity), Fixed3::Zero);
  SetPosition(&entity, {1, 0, 0});
  entity.AddComponent<BoxColliderComponent>([](BoxColliderComponent* box) {
    box->SetCenter({0, 2, 0});
    box->SetSize({2, 4, 2});
  });
  EXPECT_EQ(GetAimTarget(&entity, 5), Fixed3(1, 2, 0));
  EXPECT_EQ(GetHealthBarOffset(&entity), 4);
}

TEST(EntityQueries, StandOnTheGroundUpToASmallHeight) {
  for (const auto& [height, isGrounded] :
       {std::pair(Fixed(-7), true), {Fixed::SmallNumber, true}, {Fixed::SmallNumber + Fixed::Epsilon, false}}) {
    Entity entity("a");
    SetPosition(&entity, {0, height, 0});
    EXPECT_EQ(IsGrounded(&entity), isGrounded) << height.ToString();
  }
}

TEST(EntityQueries, TheFrenziedFightTheirOwnSide) {
  Entity frenzied("a"), other("b"), opponent("c");
  EXPECT_TRUE(IsFriendly(&frenzied, &other)) << "neither has a side";
  EXPECT_FALSE(IsOpponent(&frenzied, &other));
  for (Entity* entity : {&frenzied, &other, &opponent}) {
    entity->AddComponent<FactionMemberComponent>()->SetFactionID(entity == &opponent ? 1 : 0);
  }
  frenzied.AddComponent<FrenziedComponent>();
  EXPECT_TRUE(IsOpponent(&frenzied, &other));
  EXPECT_FALSE(IsOpponent(&other, &frenzied));
  EXPECT_TRUE(IsOpponent(&other, &opponent));
}

TEST(EntityQueries, TurretsAloneAreNoUnitsInTheScene) {
  Faction faction(0, false);
  Entity wall("a"), turret("b"), drone("c");
  turret.AddComponent<TurretComponent>();
  drone.AddComponent<DroneComponent>();
  for (Entity* entity : {&wall, &turret}) faction.Register(entity);
  EXPECT_TRUE(IsUnit(&turret));
  EXPECT_FALSE(faction.HasUnitsInScene());
  faction.Register(&drone);
  EXPECT_TRUE(faction.HasUnitsInScene());
}

}  // namespace
}  // namespace game

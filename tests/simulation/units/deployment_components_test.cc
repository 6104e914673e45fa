#include "simulation/units/deployment_components.h"

#include <gmock/gmock.h>

#include "schemas/navigation.pb.h"
#include "schemas/physics.pb.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

TEST(DeployCooldownComponent, DescribesTheLevelAndTheNext) {
  DeployCooldownComponent cooldown;
  EXPECT_EQ(cooldown.GetCooldown(1), Fixed::Zero);
  for (const int32_t seconds : {10, 8, 6}) *cooldown.MutableStored()->add_scooldown() = ToStored(Fixed(seconds));

  for (const auto& [level, seconds, next] : {std::tuple(0, 10, 10), {1, 10, 8}, {3, 6, 6}, {9, 6, 6}}) {
    const ComponentDescription description = cooldown.GetDescription(level, -1);
    ASSERT_THAT(description.ComponentStats, SizeIs(1));
    const auto& stat = std::get<ComponentStatFixed>(description.ComponentStats[0]);
    EXPECT_EQ(stat.Value, Fixed(seconds)) << level;
    EXPECT_EQ(stat.NextValue, Fixed(next)) << level;
  }
  EXPECT_THAT(cooldown.GetDescription(1, 2).ComponentStats, IsEmpty());
}

TEST(DeployBlockerComponent, IsACircleOnTheGround) {
  Entity wall("wall");
  SetPosition(&wall, {3, 7, -2});
  auto* blocker = wall.AddComponent<DeployBlockerComponent>();
  EXPECT_EQ(blocker->Position(), Fixed2(3, -2));
  EXPECT_EQ(blocker->Radius(), Fixed(1));
  *blocker->MutableStored()->mutable_sradius() = ToStored(Fixed(0));
  EXPECT_EQ(blocker->Radius(), Fixed(0));
}

TEST(DeployRadius, HoldsTheWholeSquad) {
  core::DeployBlockerComponent blocker;
  *blocker.mutable_sradius() = ToStored(Fixed(1));
  core::FlockMemberComponent member;
  *member.mutable_sradius() = ToStored(Fixed(2));
  core::BoxColliderComponent box;
  *box.mutable_ssize() = ToStored(Fixed3(4, 20, 6));
  core::GroupDeployComponent squad;
  for (const Fixed3& offset : {Fixed3(3, 9, 4), Fixed3::Zero}) *squad.add_sdeploymentoffsets() = ToStored(offset);
  const struct {
    core::Entity stored;
    Fixed radius;
  } cases[] = {
      {StoredEntity("bare"), 0},
      {StoredEntity("box", box), 3},
      {StoredEntity("member", box, member), 2},
      {StoredEntity("blocker", box, member, blocker), 1},
      {StoredEntity("squad", blocker, squad), Fixed(3.5)},
      {StoredEntity("squad of nobody", blocker, core::GroupDeployComponent()), 0},
  };
  for (const auto& [stored, radius] : cases) {
    Entity entity(stored);
    EXPECT_EQ(GetDeployRadius(&entity), radius) << entity.UID();
  }
}

}  // namespace
}  // namespace game

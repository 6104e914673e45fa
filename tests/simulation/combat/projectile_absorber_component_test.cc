/*
 * Checks that an absorber collects projectile hits in order and hands them over to the first clone
 * made afterwards. Cloning thus changes the original, and a second clone gets no hits but still
 * knows when the last one came.
 */
#include "simulation/combat/projectile_absorber_component.h"

#include <gmock/gmock.h>

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "tests/components.h"

namespace game {
namespace {

TEST(ProjectileAbsorberComponent, HandsEachHitToOneClone) {
  Entity wall("wall");
  // Without the component nothing takes the hit, which the return value tells the caller.
  EXPECT_FALSE(ProjectileHit(&wall, {}));
  auto* absorber = wall.AddComponent<ProjectileAbsorberComponent>();
  Recorder recorder(Fixed(0.125));
  recorder.Register(absorber);
  // Moves the recorder's time on to 0.25, the timestamp expected for both hits below.
  recorder.Update();
  EXPECT_TRUE(ProjectileHit(&wall, {Fixed3::Up, Fixed3::Back, Fixed3::Forward}));
  EXPECT_TRUE(ProjectileHit(&wall, {Fixed3::Right, Fixed3::Back, Fixed3::Forward}));

  // The order of these two calls matters: whichever clone is made first empties the list.
  const auto first = absorber->Clone();
  const auto second = absorber->Clone();
  const auto& taken = static_cast<const ProjectileAbsorberComponent&>(*first);
  ASSERT_EQ(taken.Hits().size(), 2U);
  EXPECT_EQ(taken.Hits()[0].Position, Fixed3::Up);
  EXPECT_EQ(taken.Hits()[1].Position, Fixed3::Right);
  const auto& nothing = static_cast<const ProjectileAbsorberComponent&>(*second);
  EXPECT_TRUE(nothing.Hits().empty());
  EXPECT_EQ(nothing.LastHitTimestamp(), Fixed(0.25));
}

}  // namespace
}  // namespace game

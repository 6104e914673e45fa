/*
 * Checks that an aim target is the position plus a stored offset, led by a smoothed velocity
 * measured from frame to frame.
 */
#include "simulation/combat/aim_target_component.h"

#include <gmock/gmock.h>

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/math/stored_fixed.h"
#include "tests/components.h"

namespace game {
namespace {

TEST(AimTargetComponent, LeadsWhatMoves) {
  core::AimTargetComponent stored;
  *stored.mutable_saimoffset() = ToStored(Fixed3::Up);
  Entity runner(StoredEntity("runner", stored));
  auto* aim = runner.TryGetComponent<AimTargetComponent>();
  Recorder recorder(Fixed(0.125));
  recorder.Update();
  recorder.Register(aim);

  SetPosition(&runner, {100, 0, 0});
  recorder.Update();
  EXPECT_EQ(aim->GetAimTarget(1), Fixed3(100, 1, 0));

  // The runner moves 8 units a second.
  int32_t x = 100;
  // Each update closes a quarter of the gap to the true 8: 0 + 8 / 4 = 2, then 2 + 6 / 4 = 3.5,
  // then 3.5 + 4.5 / 4 = 4.625.
  for (const double speed : {2.0, 3.5, 4.625, 5.46875}) {
    SetPosition(&runner, {++x, 0, 0});
    recorder.Update();
    EXPECT_EQ(aim->GetAimTarget(0), Fixed3(x, 1, 0));
    EXPECT_EQ(aim->GetAimTarget(2), Fixed3(x + Fixed(speed) * 2, 1, 0));
  }
}

}  // namespace
}  // namespace game

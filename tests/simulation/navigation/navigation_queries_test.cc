/*
 * Checks three small unit features through the free functions that query them: how far a taunt
 * reaches, how a flock member sums its pushes, and when an activation delay ends. Each test builds
 * bare Entity objects, without a battle or a navigation grid. Only the delay depends on time, so
 * its tests register the component with a Recorder and advance the clock by Update.
 */
#include <gmock/gmock.h>

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/navigation/activation_delay_component.h"
#include "simulation/navigation/flock_member_component.h"
#include "tests/components.h"

namespace game {
namespace {

TEST(Taunt, ReachesUpToItsRange) {
  const struct {
    Fixed range, sqrDistance;
    bool isTaunted;
  } cases[] = {
      {3, 0, true},
      {3, 9, true},
      {3, 9 + Fixed::Epsilon, false},
      {0, Fixed::Epsilon, false},
  };
  // The second argument of IsTaunted is a squared distance, so a range of 3 includes 9 and ends
  // one Epsilon later.
  for (const auto& [range, sqrDistance, isTaunted] : cases) {
    Entity unit("unit");
    EXPECT_FALSE(IsTaunted(&unit, 0));
    GiveTaunt(&unit, range);
    GiveTaunt(&unit, 100);  // only the first taunt counts
    EXPECT_EQ(IsTaunted(&unit, sqrDistance), isTaunted) << range.ToString() << ", " << sqrDistance.ToString();
  }
}

TEST(FlockMember, GathersPushes) {
  Entity unit("unit");
  // A push without the component has to be ignored. If it were kept, the force below would be more
  // than (3, 0) + (-1, 2) = (2, 2).
  Push(&unit, Fixed2::One);
  EXPECT_EQ(GetFlockRadius(&unit), 0);
  const auto* member = unit.AddComponent<FlockMemberComponent>();
  EXPECT_EQ(GetFlockRadius(&unit), 1);
  Push(&unit, {3, 0});
  Push(&unit, {-1, 2});
  EXPECT_EQ(member->Force(), Fixed2(2, 2));
}

TEST(ActivationDelay, LastsAsLongAsTheLevelSays) {
  const struct {
    int32_t level;
    std::vector<int32_t> times;
    Fixed duration;
  } cases[] = {{1, {4, 6}, 4}, {2, {4, 6}, 6}, {9, {4, 6}, 6}, {1, {}, 0}};
  // The level picks an entry counted from 1: level 2 of {4, 6} gives 6. Level 9 falls back to the
  // last entry, and an empty list gives 0.
  for (const auto& [level, times, duration] : cases) {
    Entity unit("unit");
    SetRuntimeLevel(&unit, level);
    auto* delay = unit.AddComponent<ActivationDelayComponent>();
    for (const int32_t time : times) *delay->MutableStored()->add_sactivationtime() = ToStored(Fixed(time));
    EXPECT_EQ(GetActivationEndTime(&unit), duration);

    Recorder recorder(1);
    recorder.Update();
    const Fixed begin = recorder.CurrentTime();
    const Fixed end = begin + duration;
    recorder.Register(delay);
    // Once registered, the delay reports its end on the recorder's clock, begin + duration,
    // instead of the bare duration checked above.
    recorder.Record(end, [&] { EXPECT_EQ(GetActivationEndTime(&unit), end); });
    while (IsActivating(&unit) && recorder.CurrentTime() < 99) recorder.Update();
    // The delay ends in the frame that reaches its end time.
    EXPECT_EQ(recorder.CurrentTime(), begin + Fixed::Max(duration, 1));
  }
}

TEST(ActivationDelay, IsKeptByCopies) {
  Entity unit("unit");
  SetRuntimeLevel(&unit, 2);
  auto* delay = unit.AddComponent<ActivationDelayComponent>();
  for (const int32_t time : {3, 4}) *delay->MutableStored()->add_sactivationtime() = ToStored(Fixed(time));
  Recorder recorder(1);
  recorder.Update();
  recorder.Register(delay);
  recorder.Update();

  Entity copy("copy");
  recorder.Register(static_cast<ActivationDelayComponent*>(copy.AddComponentClone(*delay)));
  // Level 2 picks 4 from {3, 4}, so the original is long finished after these updates, while the
  // copy still counts as activating.
  for (int i = 0; i < 9; ++i) recorder.Update();
  EXPECT_EQ(GetActivationEndTime(&copy), 6);
  EXPECT_TRUE(IsActivating(&copy));
  EXPECT_FALSE(IsActivating(&unit));
}

}  // namespace
}  // namespace game

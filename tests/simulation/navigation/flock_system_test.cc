/*
 * Checks how overlapping crowd members push each other apart, from single forces up to positions
 * after many frames. Members are placed through a Battle, and its flock system turns their forces
 * into movement. The expected results come from a table, a plain reference run, the limits of
 * walls and battlefield, and a recorded hash.
 */
#include "simulation/navigation/flock_system.h"

#include <gmock/gmock.h>

#include "simulation/math/fixed_hash.h"
#include "simulation/navigation/navigation_agent_component.h"
#include "tests/simulation/navigation/drawn_grid.h"
#include "tests/simulation/navigation/plain_crowd.h"

namespace game {
namespace {

/// Captures the members' forces before they are applied.
struct PushReader final : IThreadInteruptable {
  explicit PushReader(const Crowd& crowd) : members(crowd) {}
  // Runs inside Update, while the forces are still set. They are zero again afterwards, so they
  // have to be copied here.
  void MarkSafe() override {
    for (const FlockMemberComponent* member : members) pushes.push_back(member->Force());
  }
  Crowd members;
  std::vector<Fixed2> pushes;
};

// The table fits two members that touch at distance 2 and split half of their overlap, each in
// proportion to the other's weight. At distance 1 that half is 0.5, so weights 3 and 1 give pushes
// of 0.125 and 0.375. Zero weights split it equally, and at distance 0 the first member goes
// towards positive X.
TEST(FlockSystem, SharesTheOverlapByWeight) {
  const struct {
    Fixed distance;
    int32_t weight, otherWeight;
    double push, otherPush;
  } cases[] = {
      {Fixed::One + Fixed::Half, 1, 1, -0.125, 0.125},
      {Fixed::Half, 1, 1, -0.375, 0.375},
      {1, 3, 1, -0.125, 0.375},
      {1, 0, 0, -0.25, 0.25},
      {0, 1, 1, 0.5, -0.5},
      {2, 1, 1, 0, 0},
  };
  for (const auto& [distance, weight, otherWeight, push, otherPush] : cases) {
    Battle battle({CrowdMember()});
    Crowd pair;
    for (const auto& [x, w] : {std::pair(Fixed(0), weight), std::pair(distance, otherWeight)}) {
      pair.push_back(battle.Place("unit", &battle.Attackers, {x, 0, 0})->TryGetComponent<FlockMemberComponent>());
      *pair.back()->MutableStored()->mutable_sweight() = ToStored(Fixed(w));
    }
    PushReader reader(pair);
    battle.Flock.Update(&reader);
    // Two entries for two members mean that MarkSafe ran exactly once.
    ASSERT_EQ(reader.pushes.size(), 2);
    EXPECT_NEAR(double(reader.pushes[0].X), push, 1e-6) << distance.ToString();
    EXPECT_NEAR(double(reader.pushes[1].X), otherPush, 1e-6) << distance.ToString();
    // Only a strong force moves a unit, and forces are reset in every frame.
    EXPECT_EQ(pair[0]->Position() != Fixed2::Zero, push * push > 0.04);
    EXPECT_EQ(pair[0]->Force(), Fixed2::Zero);
  }
}

TEST(FlockSystem, PushesAsIfAllPairsWereTested) {
  for (const Fixed halfSide : {Fixed(1), Fixed(8), Fixed(40)}) {
    Battle battle({CrowdMember()});
    Battle plain({CrowdMember()});
    const Crowd crowd = PlaceCrowd(&battle, 100, {}, halfSide);
    const Crowd plainCrowd = PlaceCrowd(&plain, 100, {}, halfSide);
    for (int frame = 0; frame < 20; ++frame) {
      battle.Flock.Update();
      plain::CrowdStep(&plain.Navigation, plainCrowd);
    }
    // Compared exactly, without a tolerance, because a small difference in rounding would already
    // be a different result.
    for (size_t i = 0; i < crowd.size(); ++i) EXPECT_EQ(crowd[i]->Position(), plainCrowd[i]->Position()) << i;
  }
}

TEST(FlockSystem, PushesNobodyIntoWallsOrOffTheBattlefield) {
  Battle battle({CrowdMember()});
  // Rocks close the top and the right of this 3 by 3 room, the border of the grid closes the left
  // and the bottom. The two push directions together test all four sides.
  DrawnMap<NavigationSystem> map(&battle.Navigation, battle.Navigation.Grid(), {"####", "...#", ".A.#", "...#"});
  Entity* unit = battle.Place("unit", &battle.Attackers, map.At('A').X0Y());
  int moves = 0;
  for (int frame = 0; frame < 40; ++frame) {
    const Fixed2 before = GetPosition(unit).XZ();
    Push(unit, frame % 8 < 4 ? Fixed2(2, 2) : Fixed2(-2, -2));
    battle.Flock.Update();
    const Fixed2 position = GetPosition(unit).XZ();
    EXPECT_FALSE(battle.Navigation.IsBlocked(position));
    EXPECT_EQ(battle.Navigation.ClampOnNavigationSystem(position), position);
    if (position != before) ++moves;
  }
  EXPECT_GT(moves, 30);  // the unit slides along the walls
}

// Recorded matches depend on these exact results.
TEST(FlockSystem, LeadsACrowdThroughAGateWithTheSameBitsEverywhere) {
  core::NavigationAgentComponent agent;
  *agent.mutable_sspeed() = ToStored(Fixed(4));
  Battle battle({StoredEntity("unit", core::FlockMemberComponent(), agent)});
  DrawnMap<NavigationSystem> map(&battle.Navigation, battle.Navigation.Grid(),
                                 {"###########", "....#.....#", "..........#", "....#....A#", "....#.....#"});
  // The crowd starts left of the wall in column 4, whose only opening is in row 2.
  const Crowd crowd = PlaceCrowd(&battle, 30, {-40, -40}, 2);
  for (int frame = 0; frame < 60; ++frame) {
    for (FlockMemberComponent* member : crowd) {
      auto* walker = member->Owner()->TryGetComponent<NavigationAgentComponent>();
      walker->MoveTowards(map.At('A'), battle.Time.FrameDuration(), false);
    }
    battle.SimulateFrame();
  }
  FixedHash hash;
  for (const FlockMemberComponent* member : crowd) hash.Add(member->Position());
  EXPECT_EQ(hash.Value(), 4439645329212795512U);
}

}  // namespace
}  // namespace game

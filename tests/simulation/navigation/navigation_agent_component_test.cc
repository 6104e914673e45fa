/*
 * Tests how an agent plans paths, walks them and measures distances on small drawn maps. March
 * sets up a battle, draws the map into its navigation and puts one unit into cell A. The agent
 * reports arrivals through an event, which March turns into short texts that the tests compare.
 * Some tests call the agent directly with a fixed step, others simulate whole frames so that the
 * battle moves the unit.
 */
#include "simulation/navigation/navigation_agent_component.h"

#include <gmock/gmock.h>

#include "simulation/navigation/navigation_blocker_component.h"
#include "simulation/units/mount_component.h"
#include "tests/simulation/battle.h"
#include "tests/simulation/navigation/drawn_grid.h"

namespace game {
namespace {

using testing::ThrowsMessage;

core::JumpComponent Jumper() {
  core::JumpComponent jump;
  *jump.mutable_sspeed() = ToStored(Fixed(4));
  *jump.mutable_sheight() = ToStored(Fixed(2));
  *jump.mutable_slandtime() = ToStored(Fixed::Half);
  return jump;
}

core::NavigationAgentComponent Walker() {
  core::NavigationAgentComponent agent;
  *agent.mutable_sspeed() = ToStored(Fixed(12));  // one cell a frame
  return agent;
}

// Only the blueprint that really jumps in a test gets these clips. The hero merely plans jumps, so
// it does without them.
core::AnimationComponent WalkClips() {
  core::AnimationComponent clips;
  for (const char* name : {"jump", "fly_up", "fly_down", "land"}) *clips.add_animations() = Clip(name, 1);
  return clips;
}

/// A battlefield with a unit in the map's cell A.
struct March {
  // The members are initialized in the order of their declaration, and each needs the ones before
  // it: the map registers its walls in the battle, the unit stands in a cell of the map, and the
  // agent belongs to the unit. The event keeps a pointer to this object, so a March must stay
  // where it was created.
  March(const std::string& blueprint, const std::vector<std::string_view>& lines)
      : battle({
            StoredEntity("walker", Walker()),
            StoredEntity("jumper", Walker(), Jumper(), WalkClips()),
            StoredEntity("breaker", Walker(), core::WallDestroyMeleeUnitTargetFinderComponent()),
            StoredEntity("hero", Walker(), core::JumpComponent(), core::WallDestroyMeleeUnitTargetFinderComponent()),
            StoredEntity("goal"),
        }),
        map(&battle.Navigation, battle.Navigation.Grid(), lines),
        unit(battle.Place(blueprint, &battle.Attackers, map.At('A').X0Y())),
        agent(unit->TryGetComponent<NavigationAgentComponent>()) {
    agent->ArrivedAtWaypoint.Add<&March::OnArrived>(this);
  }

  std::string Name(const Fixed2& position) const {
    const CellID cell = battle.Navigation.Grid().GetCellID(position);
    return std::to_string(cell.X) + "," + std::to_string(cell.Y);
  }
  // Writes the cell as "x,y". A jump adds '>' and the cell where it lands, a wall to destroy adds
  // '!'. The unit must stand exactly on the waypoint when the event comes.
  void OnArrived(const NavigationWaypoint& waypoint) {
    EXPECT_EQ(GetPosition(unit), waypoint.Position.X0Y());
    std::string text = Name(waypoint.Position);
    if (waypoint.WayPointType == WaypointType::Jump) text += '>' + Name(waypoint.JumpTarget);
    if (waypoint.WayPointType == WaypointType::Destroy) text += '!';
    arrivals.push_back(text);
  }
  // At speed 12 an eighth of a second covers 1.5 units, the width of a cell.
  void Step(const Fixed2& goal, bool forceNewPath = false) { agent->MoveTowards(goal, Fixed(1) / 8, forceNewPath); }

  Battle battle;
  DrawnMap<NavigationSystem> map;
  Entity* unit;
  NavigationAgentComponent* agent;
  std::vector<std::string> arrivals;
};

// The event is repeated in each step in which the unit stands at its waypoint. B is four cells
// away in the first map, so steps 4, 5 and 6 report it. The second map needs two cells up and four
// to the right, so only step 6 does. The cell before the wall is one diagonal away, which takes
// two steps and leaves five reports. Where both ways are open, the hero plans the jump.
TEST(NavigationAgentComponent, WalksFromWaypointToWaypoint) {
  const struct {
    const char* unit;
    std::vector<std::string_view> map;
    std::vector<std::string> arrivals;  // in six frames
  } cases[] = {
      {"walker", {"A...B"}, {"4,0", "4,0", "4,0"}},
      {"walker", {"######", "....B#", ".####.", "A....#"}, {"4,2"}},
      // The agent stops in front of a wall: jumping and attacking are the brain's job.
      {"jumper", {"#####", "..jB#", "A.###"}, {"1,1>3,1", "1,1>3,1", "1,1>3,1", "1,1>3,1", "1,1>3,1"}},
      {"breaker", {"#####", "..dB#", "A.###"}, {"1,1!", "1,1!", "1,1!", "1,1!", "1,1!"}},
      {"hero", {"#####", "..bB#", "A.###"}, {"1,1>3,1", "1,1>3,1", "1,1>3,1", "1,1>3,1", "1,1>3,1"}},
      {"walker", {"#####", "..bB#", "A.###"}, {}},
  };
  for (const auto& [unit, map, arrivals] : cases) {
    SCOPED_TRACE(testing::PrintToString(map));
    March march(unit, map);
    for (int step = 0; step < 6; ++step) {
      march.Step(march.map.At('B'));
      EXPECT_TRUE(march.agent->IsPositionValid());
    }
    EXPECT_EQ(march.arrivals, arrivals);
  }
}

// B is about eleven cells from A, so the unit is still on its way in all of these steps. A changed
// goal is ignored for six steps and taken over in the seventh, unless a new path is forced.
TEST(NavigationAgentComponent, LooksForANewPathAtTimes) {
  March march("walker", {"############", ".........BC#", ".##########.", "A..........#"});
  const Fixed2 first = march.map.At('B');
  const Fixed2 second = march.map.At('C');
  const auto goal = [&] { return march.agent->CurrentPath().back().Position; };
  march.Step(march.map.At('A'));
  march.Step(first);  // finds a new path, because it was still at the start of the old one
  for (int step = 2; step < 8; ++step) {
    march.Step(second);
    EXPECT_EQ(goal(), first) << step;
  }
  march.Step(second);
  EXPECT_EQ(goal(), second);
  march.Step(first);
  EXPECT_EQ(goal(), second);
  march.Step(first, true);
  EXPECT_EQ(goal(), first);
}

TEST(NavigationAgentComponent, LeavesWallsAtTheEndOfTheFrame) {
  March march("walker", {"######", "..j.A#"});
  // Walls are kept in drawing order: the six rocks of the upper line come first, so index 6 is the
  // wall at 2,0.
  const Fixed2 wall = march.map.walls[6].GetBoundingBox().Center.XZ();
  const auto run = [&] {
    march.battle.SimulateFrame();
    return march.Name(GetPosition(march.unit).XZ());
  };
  SetPosition(march.unit, wall.X0Y());
  // The free cells 1,0 and 3,0 are equally near, and the result is the left one.
  EXPECT_EQ(run(), "1,0");
  SetPosition(march.unit, march.map.At('A').X0Y());
  EXPECT_EQ(run(), "4,0");
  // The name A outlives the drawing, so its cell can be blocked under the unit. Until the next
  // frame moves the unit out, it can neither reach anything nor get a walk target, not even for
  // itself.
  march.map.Draw(march.map.Cell('A'), '#');
  EXPECT_THAT([&] { march.agent->GetWalkTarget(march.unit); },
              ThrowsMessage<std::runtime_error>(
                  "[NavigationAgentComponent] Unable to get a walk-target if we are inside a blocked cell"));
  EXPECT_FALSE(march.agent->CanReach(march.unit));
  EXPECT_EQ(run(), "3,0");
}

TEST(NavigationAgentComponent, LeavesAJumpOverAWallAlone) {
  March march("jumper", {"#####", "A.jB#"});
  march.battle.SimulateFrame();
  Jump(march.unit, march.map.At('B'));
  int framesAboveWall = 0;
  while (IsJumping(march.unit)) {
    march.battle.SimulateFrame();
    // Counts frames in which the unit is in the air over a blocked cell. At least one is needed,
    // or the test wouldn't show that the agent leaves a flying unit there.
    if (!march.agent->IsPositionValid() && !IsGrounded(march.unit)) ++framesAboveWall;
  }
  EXPECT_GT(framesAboveWall, 0);
  EXPECT_EQ(GetPosition(march.unit).XZ(), march.map.At('B'));
}

// Only the first obstacle on the way counts. The hero gets no wall in "A.j.d.B#", because its path
// starts with a jump, although a destructible wall follows.
TEST(NavigationAgentComponent, FindsTheWallToDestroyFirst) {
  const struct {
    const char* unit;
    std::string_view map;
    std::string wall;
  } cases[] = {
      {"breaker", "A.ddB#", "2,0"},  {"hero", "A.d.j.B#", "2,0"},  {"hero", "A.j.d.B#", "none"},
      {"breaker", "A...B#", "none"}, {"walker", "A.d.B#", "none"},
  };
  for (const auto& [unit, map, wall] : cases) {
    SCOPED_TRACE(map);
    March march(unit, {"########", map});
    const Entity* target = march.battle.Place("goal", &march.battle.Defenders, march.map.At('B').X0Y());
    const INavigationBlocker* found = march.agent->GetDestructableBlocker(target);
    EXPECT_EQ(found ? march.Name(found->GetBoundingBox().Center.XZ()) : "none", wall);
    // Asking for a wall must not leave a path behind that the agent would then follow.
    EXPECT_FALSE(march.agent->HasPath());
  }
}

// Distances end at the target's edge: a giant of radius 2 at 10 is 8 away, and at 1 the result is
// -1, as the walker stands inside its circle. The tower blocks its own cell, so its 7.5 is the
// centre of the cell in front, 9 - 1.5.
TEST(NavigationAgentComponent, KnowsHowFarItsTargetsAre) {
  core::FlockMemberComponent circle;
  *circle.mutable_sradius() = ToStored(Fixed(2));
  Battle battle({
      StoredEntity("walker", Walker()),
      StoredEntity("marker", core::MountComponent()),
      StoredEntity("giant", circle, core::MountComponent()),
      StoredEntity("tower", Body(Fixed::Half), core::NavigationBlockerComponent(), core::MountComponent()),
      StoredEntity("rider", circle, core::MountedComponent()),
  });
  auto* agent = battle.Place("walker", &battle.Attackers, {})->TryGetComponent<NavigationAgentComponent>();
  const struct {
    const char* target;
    int32_t x;
    double distance, walkTarget;
  } cases[] = {{"marker", 10, 10, 10}, {"giant", 10, 8, 8}, {"giant", 1, -1, -1}, {"tower", 9, 7.5, 7.5}};
  // The targets of earlier cases stay on the field. The tower, the only one that blocks, comes
  // last and so can't disturb the others.
  for (const auto& [name, x, distance, walkTarget] : cases) {
    SCOPED_TRACE(name);
    Entity* target = battle.Place(name, &battle.Defenders, {x, 0, 0});
    // The rider stands far away at 30 and has a radius of its own, yet the same results are
    // expected, since a mounted unit is measured by its mount.
    Entity* rider = battle.Place("rider", &battle.Defenders, {30, 2, 0});
    rider->TryGetComponent<MountedComponent>()->Mount = target->TryGetComponent<MountComponent>();
    for (const Entity* who : {target, rider}) {
      EXPECT_NEAR(double(agent->GetDistance(who)), distance, 1e-6);
      EXPECT_NEAR(double(agent->GetWalkTarget(who).X), walkTarget, 1e-6);
      EXPECT_TRUE(agent->CanReach(who));
    }
  }
}

}  // namespace
}  // namespace game

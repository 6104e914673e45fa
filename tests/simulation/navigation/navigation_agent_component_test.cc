#include "simulation/navigation/navigation_agent_component.h"

#include "simulation/navigation/navigation_blocker_component.h"
#include "simulation/units/mount_component.h"
#include "tests/simulation/battle.h"
#include "tests/simulation/navigation/drawn_grid.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::ThrowsMessage;

core::NavigationAgentComponent Walker() {
  core::NavigationAgentComponent agent;
  *agent.mutable_sspeed() = ToStored(Fixed(12));  // a cell in each frame
  return agent;
}

/// A battlefield whose map has a unit on A.
struct March {
  March(const std::string& blueprint, const std::vector<std::string_view>& lines)
      : battle({
            StoredEntity("walker", Walker()),
            StoredEntity("jumper", Walker(), core::JumpComponent()),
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
  void OnArrived(const NavigationWaypoint& waypoint) {
    EXPECT_EQ(GetPosition(unit), waypoint.Position.X0Y());
    std::string text = Name(waypoint.Position);
    if (waypoint.WayPointType == WaypointType::Jump) text += '>' + Name(waypoint.JumpTarget);
    if (waypoint.WayPointType == WaypointType::Destroy) text += '!';
    arrivals.push_back(text);
  }
  void Step(const Fixed2& goal, bool forceNewPath = false) { agent->MoveTowards(goal, Fixed(1) / 8, forceNewPath); }

  Battle battle;
  DrawnMap<NavigationSystem> map;
  Entity* unit;
  NavigationAgentComponent* agent;
  std::vector<std::string> arrivals;
};

TEST(NavigationAgentComponent, WalksFromWaypointToWaypoint) {
  const struct {
    const char* unit;
    std::vector<std::string_view> map;
    std::vector<std::string> arrivals;
  } cases[] = {
      {"walker", {"A...B"}, {"4,0"}},
      {"walker", {"######", "....B#", ".####.", "A....#"}, {}},
      {"jumper", {"#####", "A.jB#"}, {"1,0>3,0", "1,0>3,0", "1,0>3,0", "1,0>3,0", "1,0>3,0"}},
      {"breaker", {"#####", "A.dB#"}, {"1,0!", "1,0!", "1,0!", "1,0!", "1,0!"}},
      {"walker", {"#####", "A.dB#"}, {}},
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

}  // namespace
}  // namespace game

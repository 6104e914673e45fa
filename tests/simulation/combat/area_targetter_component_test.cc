/*
 * Checks which entities an area finds, in which order, and what it tells its listeners. `Field`
 * sets up the same surroundings for each test. The main test asks twice: first the blueprint from
 * the library, with position, radius and faction passed in, then a placed copy that takes these
 * from its own state. Both must give the same list.
 */
#include "simulation/combat/area_targetter_component.h"

#include <gmock/gmock.h>

#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The radius is 5 at level 1 and 9 at level 2. A `maxTargets` of 0 sets no limit.
core::AreaTargetterComponent Area(core::FactionFilter faction, int32_t maxTargets = 0, const std::string& filter = "") {
  core::AreaTargetterComponent area;
  *area.mutable_sradius() = Levels({5, 9});
  area.set_faction(faction);
  area.set_maxtargets(maxTargets);
  area.set_scomponentfilter(filter);
  return area;
}

/// An area with its own collider, surrounded by units of both factions and a rock.
struct Field {
  explicit Field(const core::AreaTargetterComponent& area)
      : battle{StoredEntity("area", area, Body(1)),
               StoredEntity("far", core::DummyUnitComponent(), Health(1), Body(1)),
               StoredEntity("foe", core::DummyUnitComponent(), Health(1), Body(1)),
               StoredEntity("rock", Body(1)),
               StoredEntity("ally", core::DummyUnitComponent(), Health(1), Body(1), Body(2)),
               StoredEntity("flyer", core::DummyUnitComponent(), Health(1), Body(1))} {
    // Within reach only at level 2: 8 is beyond a radius of 5 but not of 9.
    battle.Place("far", &battle.Defenders, {8, 0, 0});
    battle.Place("foe", &battle.Defenders, {0, 0, 4});
    battle.Place("rock", &battle.Defenders, {0, 0, Fixed::Half});
    // Has two bodies, yet must be listed once and take up one place of a limit.
    battle.Place("ally", &battle.Attackers, {3, 0, 0});
    // Height doesn't count, so this is the nearest unit at a distance of 2, before "ally" at 3 and
    // "foe" at 4.
    battle.Place("flyer", &battle.Defenders, {0, 50, 2});
  }

  Battle battle;
};

std::vector<std::string> Names(const std::vector<Entity*>& entities) {
  std::vector<std::string> names;
  // Placed entities have UIDs of their own, so they are compared by the names they were stored
  // under.
  for (const Entity* entity : entities) names.push_back(GetOriginalEntityUID(entity));
  return names;
}

TEST(AreaTargetter, FindsTheSameAsItsPreview) {
  core::AreaTargetterComponent point = Area(core::All);
  point.clear_sradius();
  struct Case {
    const char* what;
    core::AreaTargetterComponent area;
    int32_t level;
    // Order matters. Without a limit it is that of joining, with one it is by distance, units
    // first: the rock at 0.5 comes after "foe" at 4.
    std::vector<std::string> targets;
  };
  for (const auto& [what, area, level, targets] : std::initializer_list<Case>{
           {"everybody once, as they joined, at any height", Area(core::All), 1, {"foe", "rock", "ally", "flyer"}},
           {"more at a higher level", Area(core::All), 2, {"far", "foe", "rock", "ally", "flyer"}},
           {"allies", Area(core::Friendly), 1, {"ally"}},
           {"opponents", Area(core::Opponent), 1, {"foe", "rock", "flyer"}},
           {"the nearest units", Area(core::All, 2), 1, {"flyer", "ally"}},
           {"others only behind all units", Area(core::All, 4), 1, {"flyer", "ally", "foe", "rock"}},
           {"one with two bodies leaves room for nobody else", Area(core::Friendly, 1), 1, {"ally"}},
           {"those with health", Area(core::Opponent, 0, "Game.Core.HealthComponent"), 1, {"foe", "flyer"}},
           {"nobody has what isn't known", Area(core::All, 0, "HealthComponent"), 1, {}},
           {"whoever stands on the point", point, 1, {"rock"}},
       }) {
    Field field(area);
    Battle& battle = field.battle;
    // Asked before the area is placed. The copy placed below brings its own collider into the
    // field and must not find itself.
    const auto* blueprint = battle.Library.Get("area")->TryGetComponent<AreaTargetterComponent>();
    EXPECT_EQ(Names(blueprint->GetTargets(battle.Physics, {}, blueprint->GetRadius(level), battle.Attackers)), targets)
        << what;
    Entity* placed = battle.Place("area", &battle.Attackers, {}, level);
    EXPECT_EQ(Names(placed->TryGetComponent<AreaTargetterComponent>()->RefreshTargets()), targets) << what;
  }
}

struct Viewer {
  std::vector<std::unique_ptr<Component>> samples;
  // Clones at the moment of the event, because the component itself goes on changing.
  void OnChanged(Component* component) { samples.push_back(component->Clone()); }
};

TEST(AreaTargetter, ShowsTheViewWhatItFound) {
  Field field(Area(core::Friendly));
  Entity* entity = field.battle.Place("area", nullptr, {});
  auto* area = entity->TryGetComponent<AreaTargetterComponent>();
  Viewer viewer;
  area->Changed.Add<&Viewer::OnChanged>(&viewer);
  EXPECT_THAT(area->RefreshTargets(), IsEmpty());  // the area has no faction
  EXPECT_EQ(area->CachedRadius(), 5);
  // The list was empty and still is, so there is nothing to announce, although the radius has been
  // cached.
  EXPECT_THAT(viewer.samples, IsEmpty());

  SetFaction(entity, &field.battle.Attackers);
  const std::string ally = area->RefreshTargets().at(0)->UID();
  // Moves away from everybody, so that the next refresh empties the list and raises the second
  // event.
  SetPosition(entity, {99, 0, 0});
  area->RefreshTargets();
  ASSERT_EQ(viewer.samples.size(), 2U);
  // Taken when the ally was found, and unaffected by the later refresh that emptied the live list.
  const auto& sample = static_cast<AreaTargetterComponent&>(*viewer.samples[0]);
  EXPECT_THAT(sample.Targets(), ElementsAre(ally));
  EXPECT_EQ(sample.CachedRadius(), 5);
  EXPECT_THAT(area->Targets(), IsEmpty());
}

}  // namespace
}  // namespace game

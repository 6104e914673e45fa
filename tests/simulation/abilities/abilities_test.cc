/*
 * Checks abilities of units and the queries about them. The tests of the door and the conversion
 * put a unit into a small match, let its timeline run and look at the moment when something
 * changes. The other two need no match: they fill stored components by hand and compare what the
 * queries return for a given time, level or set of bits.
 */
#include <gmock/gmock.h>

#include "simulation/abilities/convert_faction_component.h"
#include "simulation/abilities/door_component.h"
#include "simulation/abilities/effects_over_time.h"
#include "simulation/abilities/entity_spawner_component.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction.h"
#include "simulation/match/faction_manager_interface.h"
#include "tests/simulation/abilities/unit_in_match.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::ThrowsMessage;

TEST(Door, OpensAtTheFirstFrameAfterItsTime) {
  // Without a time, the component's own default counts. The wait isn't the same for each time: 5
  // gives 6, but 5.25 gives 6.5.
  const std::pair<std::optional<Fixed>, Fixed> cases[] = {
      {std::nullopt, Fixed(1.5)}, {0, 1}, {5, 6}, {Fixed(5.25), Fixed(6.5)}};
  for (const auto& [openTime, opened] : cases) {
    UnitInMatch match;
    match.unit.AddComponent<DoorComponent>([&, time = openTime](DoorComponent* door) {
      if (time) *door->MutableStored()->mutable_sopentime() = ToStored(*time);
    });
    while (match.scene.Contains(&match.unit) && match.timeline.CurrentTime() < 9) match.timeline.Update();
    EXPECT_EQ(match.timeline.FrameStartTime(), opened);
  }
}

TEST(ConvertFaction, TakesItsUnitToTheSideOfItsSource) {
  // Two sides are enough here. An unknown identifier gives null, which the last part of the test
  // relies on.
  struct Factions final : IFactionManager {
    Faction red{1, false};
    Faction blue{2, false};
    std::vector<Faction*> all{&red, &blue};
    const std::vector<Faction*>& AllFactions() const override { return all; }
    Faction* GetFaction(int32_t id) const override {
      const auto found = std::ranges::find(all, id, &Faction::Identifier);
      return found == all.end() ? nullptr : *found;
    }
    PlayerFaction* GetPlayerFaction(int32_t) const override { return nullptr; }
  } factions;
  Entity source("source");
  SetFaction(&source, &factions.blue);
  UnitInMatch match;
  SetFaction(&match.unit, &factions.red);
  // Level 2 picks the second duration, 3 and not 1. That is why the unit is still red at 3.5 and
  // has turned blue at 4.
  SetRuntimeLevel(&match.unit, 2);
  core::ConvertFactionComponent stored;
  *stored.mutable_sduration() = Levels({1, 3});
  auto* conversion = match.Add<ConvertFactionComponent>(stored);
  conversion->RegisterFactionManager(&factions);
  conversion->SetSourceEntity(&source);
  match.RunUntil(Fixed(3.5));
  EXPECT_EQ(GetFaction(&match.unit), &factions.red);
  match.RunUntil(4);
  EXPECT_EQ(GetFaction(&match.unit), &factions.blue);

  conversion = match.Add<ConvertFactionComponent>(stored);
  conversion->RegisterFactionManager(&factions);
  // This source was never given a side, so the lookup finds no faction and the conversion must
  // fail loudly.
  Entity bystander("on no side");
  conversion->SetSourceEntity(&bystander);
  EXPECT_THAT(
      [&] { match.RunUntil(9); },
      ThrowsMessage<std::runtime_error>("[ConvertFactionComponent] Unable to find faction with identifier: -999"));
}

TEST(AbilityQueries, ListTheUnitsOfTheFirstSpawner) {
  Entity gate("gate");
  EXPECT_THAT(GetSpawnedUnitIds(&gate, 9), IsEmpty());
  AddSpawn(&gate, 10, "late", 1, 2);
  // A second call adds a second spawner to the gate. Its spawn at time 0 must not appear in any
  // result.
  AddSpawn(&gate, 0, "of another spawner", 1, 2);
  auto* waves = gate.TryGetComponent<EntitySpawnerComponent>()->MutableStored()->mutable_waves();
  Entity other("other");
  AddSpawn(&other, 5, "early", 2, 2);
  // Appends the early wave behind the late one, so the stored order differs from the order in
  // time.
  waves->MergeFrom(other.TryGetComponent<EntitySpawnerComponent>()->Stored().waves());
  waves->Add()->add_unitspawns()->set_sunitid("without a time");
  EXPECT_THAT(GetSpawnedUnitIds(&gate, 0), IsEmpty());
  EXPECT_THAT(GetSpawnedUnitIds(&gate, 5), ElementsAre("early", "early", "without a time"));
  // The result keeps the stored order and doesn't sort by time, and a wave of two units names its
  // unit twice.
  EXPECT_THAT(GetSpawnedUnitIds(&gate, 10), ElementsAre("late", "early", "early", "without a time"));
}

TEST(AbilityStats, AnswerForTheLevelAndTheBitsAskedFor) {
  DecayComponent decay;
  *decay.MutableStored()->mutable_sarmormodifier() = Levels({1, 2, 3});
  *decay.MutableStored()->mutable_sdamagepersecond() = Levels({4, 5});
  struct Case {
    int32_t level;
    int32_t bits;
    std::vector<std::pair<Fixed, Fixed>> values;
  };
  // Bit 2 asks for the armor and bit 4 for the damage. Level 2 with bit 4 gives 5 and again 5, as
  // there is no third value to come next. Level 0 answers with the first value for both.
  const Case cases[] = {
      {1, -1, {{0, 0}, {1, 2}, {4, 5}}}, {2, 2, {{2, 3}}}, {2, 4, {{5, 5}}}, {0, 6, {{1, 1}, {4, 4}}}, {1, 0, {}}};
  for (const Case& each : cases) {
    std::vector<std::pair<Fixed, Fixed>> values;
    for (const ComponentStat& stat : decay.GetDescription(each.level, each.bits).ComponentStats) {
      const auto& number = std::get<ComponentStatFixed>(stat);
      values.emplace_back(number.Value, number.NextValue);
    }
    EXPECT_EQ(values, each.values);
  }
}

}  // namespace
}  // namespace game

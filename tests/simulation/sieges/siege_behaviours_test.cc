/*
 * Runs matches whose map carries a behaviour in its settings and watches what that changes: waves
 * of units from the gates, shorter cooldowns or another critical hit factor. Wave describes a
 * wave, and Reinforcements plays a whole match and turns the units that appear into lines of text,
 * which the tests compare.
 */
#include "simulation/sieges/siege_behaviours.h"

#include <gmock/gmock.h>

#include "simulation/abilities/entity_spawner_component.h"
#include "tests/simulation/match/duel.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Without a time the field stays unset, which is not the same message as a time of 0. Level 4 is
// the mark by which Reinforcements tells these units from others.
core::RandomGateSpawnBehaviour::SpawnWave Wave(std::optional<Fixed> time, std::initializer_list<const char*> units,
                                               int32_t amount) {
  core::RandomGateSpawnBehaviour::SpawnWave wave;
  if (time) *wave.mutable_stime() = ToStored(*time);
  for (const char* unit : units) {
    auto* spawn = wave.add_randompool();
    spawn->set_sunitid(unit);
    spawn->set_amount(amount);
    spawn->set_level(4);
  }
  return wave;
}

/// The times and units of the spawned waves, such as "30 ram ram".
std::vector<std::string> Reinforcements(Duel* duel, Fixed until, int32_t seed) {
  struct Watcher {
    void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
      if (GetRuntimeLevel(entity) != 4) return;
      const std::string time = match->CurrentTime().ToString();
      // Units that appear at the same time share a line. The space after the time keeps "4" from
      // matching a line that starts with "40".
      if (units.empty() || !units.back().starts_with(time + " ")) units.push_back(time);
      units.back() += " " + GetOriginalEntityUID(entity);
    }
    GameModel* match;
    std::vector<std::string> units;
  };
  const auto match = duel->Build(seed);
  Watcher watcher{match.get(), {}};
  // Subscribed after Build, so entities added while the match was being built are not reported.
  match->ActiveEntities()->EntityAdded.Add<&Watcher::OnEntityAdded>(&watcher);
  Play(match.get(), until);
  return watcher.units;
}

TEST(RandomGateSpawnBehaviour, SendsEachWaveOutOfAllGates) {
  Duel duel;
  for (const char* unit : {"ram", "ox"}) *duel.Blueprints.add_sentities() = StoredEntity(unit);
  core::RandomGateSpawnBehaviour stored;
  *stored.add_waves() = Wave(30, {"ram"}, 2);
  *stored.add_waves() = Wave(10, {}, 0);
  *stored.add_waves() = Wave(std::nullopt, {"ox"}, 1);
  *stored.add_waves() = Wave(5, {"ram"}, 0);
  *duel.Map.mutable_settings()->mutable_zozizbehaviours() = StoredEntity("rules", stored);
  // Each wave adds one frame to the start of the next, so the third comes two frames late.
  EXPECT_THAT(Reinforcements(&duel, 50, 1), ElementsAre("30 ram ram ram ram", "40.2509765625 ox ox"));
}

TEST(RandomGateSpawnBehaviour, DrawsOneUnitForAllGates) {
  Duel duel;
  for (const char* unit : {"ram", "ox"}) *duel.Blueprints.add_sentities() = StoredEntity(unit);
  core::RandomGateSpawnBehaviour stored;
  // Eight draws from two units allow 256 sequences, so two seeds are unlikely to give the same
  // one.
  for (int i = 0; i < 8; ++i) *stored.add_waves() = Wave(1, {"ram", "ox"}, 1);
  *duel.Map.mutable_settings()->mutable_zozizbehaviours() = StoredEntity("rules", stored);
  const auto units = Reinforcements(&duel, 12, 1);
  ASSERT_EQ(units.size(), 8);
  for (const std::string& wave : units) {
    EXPECT_TRUE(wave.ends_with(" ram ram") || wave.ends_with(" ox ox")) << wave;
  }
  EXPECT_EQ(Reinforcements(&duel, 12, 1), units);
  EXPECT_NE(Reinforcements(&duel, 12, 2), units);
}

TEST(QuantumRushBehaviour, ShortensTheCooldownsOfAllPlayersFromItsStart) {
  core::QuantumRushBehaviour stored;
  *stored.mutable_sstarttime() = ToStored(4);
  *stored.mutable_sdeploymentmultiplier() = ToStored(Fixed(0.25));
  Duel duel;
  *duel.Map.mutable_settings()->mutable_zozizbehaviours() = StoredEntity("rules", stored);
  const auto match = duel.Build();
  match->GetPlayerFaction(0)->Deploy("king", {0, 0, -30});
  Play(match.get(), Fixed(3.875));
  // The king was deployed at 0 with a cooldown of 8 seconds.
  EXPECT_EQ(match->GetPlayerFaction(0)->NextUnitDeploymentTime(), 8);
  match->SimulateFrame();
  // At 4 seconds a quarter is taken off the 4 that remain, and 4 + 3 = 7.
  EXPECT_EQ(match->GetPlayerFaction(0)->NextUnitDeploymentTime(), 7);
  // A new cooldown of 8 loses a quarter as well, also for the player who has deployed nothing. The
  // check at 9 seconds shows that the reduction isn't applied again.
  EXPECT_EQ(match->GetPlayerFaction(1)->AddAllModifiers(8), 6);
  Play(match.get(), 9);
  EXPECT_EQ(match->GetPlayerFaction(1)->AddAllModifiers(8), 6);

  const QuantumRushBehaviour plain;
  // Without a stored multiplier a cooldown loses one part in 1024, and RemoveModifier undoes
  // exactly that.
  EXPECT_EQ(plain.AddModifier(1024), 1023);
  EXPECT_EQ(plain.RemoveModifier(1023), 1024);
}

TEST(OverrideCritMultiplierBehaviour, HoldsOnlyForMatchesOnItsMap) {
  struct Probe final : TestComponent<Probe>, IConfigObserver {};
  RegisterTestComponent<Probe>();
  const auto factor = [](Duel* duel) {
    const auto match = duel->Build();
    const Entity* probe = match->Scene()->SpawnEmpty([](Entity* entity) { entity->AddComponent<Probe>(); });
    return probe->TryGetComponent<Probe>()->Config()->CriticalHitMultiplier();
  };
  core::OverrideCritMultiplierBehaviour stored;
  *stored.mutable_scritmultiplier() = ToStored(3);
  Duel duel;
  *duel.Map.mutable_settings()->mutable_zozizbehaviours() = StoredEntity("rules", stored);
  // The match with the override runs first, so a factor that leaked into shared configuration
  // would show in the second match.
  EXPECT_EQ(factor(&duel), 3);
  duel.Map.clear_settings();
  EXPECT_EQ(factor(&duel), 2);
}

}  // namespace
}  // namespace game

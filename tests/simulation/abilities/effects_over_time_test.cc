#include "simulation/abilities/effects_over_time.h"

#include <gmock/gmock.h>

#include "simulation/abilities/status_effects.h"
#include "simulation/combat/health_component.h"
#include "simulation/entities/entity_extensions.h"
#include "tests/simulation/abilities/unit_in_match.h"

namespace game {
namespace {

using testing::ElementsAre;

/// A unit with 60 of 100 health and 0.5 armour.
struct Patient {
  Patient() {
    core::HealthComponent stored;
    *stored.mutable_smaxhealth() = Levels({100});
    *stored.mutable_sarmor() = Levels({Fixed::Half});
    health = match.Add<HealthComponent>(stored);
    health->SetHealth(60);
    health->HealthChanged.Add<&Patient::OnHealthChanged>(this);
  }
  void OnHealthChanged(HealthComponent*, Fixed before, Fixed after) {
    changes.emplace_back(match.timeline.CurrentTime(), after - before);
  }

  UnitInMatch match;
  HealthComponent* health;
  std::vector<std::pair<Fixed, Fixed>> changes;  // when, and how much
};

template <class Message>
Message Damage(Fixed duration) {
  Message stored;
  *stored.mutable_sduration() = Levels({duration});
  *stored.mutable_sdamagepersecond() = Levels({8});
  return stored;
}

TEST(EffectsOverTime, ActAfterEachInterval) {
  core::RegenerationComponent regeneration;
  *regeneration.mutable_sduration() = Levels({1});
  *regeneration.mutable_shealpercentagepersecond() = Levels({Fixed(0.125)});
  const Fixed delay = Fixed(1) / 10;
  struct Case {
    void (*add)(UnitInMatch* match);
    std::vector<std::pair<Fixed, Fixed>> changes;
  };
  const Case cases[] = {
      {[](UnitInMatch* match) { match->Add<BleedingComponent>(Damage<core::BleedingComponent>(1)); },
       {{1 + delay, -4}, {Fixed(1.5) + delay, -4}}},
      {[](UnitInMatch* match) { match->Add<BurningComponent>(Damage<core::BurningComponent>(1)); },
       {{1 + delay, -2}, {Fixed(1.5) + delay, -2}}},
      {[](UnitInMatch* match) { match->Add<DecayComponent>(Damage<core::DecayComponent>(Fixed(0.09))); }, {}},
      {[](UnitInMatch* match) { match->Add<DecayComponent>(Damage<core::DecayComponent>(Fixed(0.11))); },
       {{1 + delay, -4}}},
  };
  for (const Case& each : cases) {
    Patient patient;
    each.add(&patient.match);
    patient.match.RunUntil(9);
    EXPECT_EQ(patient.changes, each.changes);
  }

  Patient patient;
  patient.match.Add<RegenerationComponent>(regeneration);
  patient.match.RunUntil(9);
  EXPECT_THAT(patient.changes, ElementsAre(std::pair(1, Fixed(6.25)), std::pair(Fixed(1.5), Fixed(6.25))));
}

TEST(EffectsOverTime, DegenerationGoesOnUntilDeath) {
  Patient patient;
  core::HealthDegenerationComponent stored;
  *stored.mutable_sdamagepersecond() = Levels({8});
  patient.match.Add<HealthDegenerationComponent>(stored);
  patient.match.RunUntil(99);
  EXPECT_EQ(patient.changes.size(), 60 / 4);
}

TEST(EffectsOverTime, BurningChangesTheSpeedTogetherWithSlowness) {
  UnitInMatch match;
  core::SlowedComponent slow;
  *slow.mutable_sspeedscale() = Levels({Fixed::Half});
  match.Add<SlowedComponent>(slow);
  match.Add<BurningComponent>({});
  EXPECT_EQ(GetTimeScale(&match.unit), Fixed(0.75));
}

TEST(TachyonTermination, KillsAtTheEnd) {
  Patient patient;
  core::TachyonTerminationComponent stored;
  *stored.mutable_skilltime() = Levels({Fixed(2.25)});
  patient.match.Add<TachyonTerminationComponent>(stored);
  patient.match.RunUntil(9);
  EXPECT_THAT(patient.changes, ElementsAre(std::pair(Fixed(3.25), -99999)));
  EXPECT_TRUE(IsDead(&patient.match.unit));
}

}  // namespace
}  // namespace game

#include <gmock/gmock.h>

#include "simulation/abilities/dynamos.h"
#include "simulation/abilities/effects_over_time.h"
#include "simulation/abilities/stat_modifiers.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/entities/entity_extensions.h"
#include "tests/components.h"
#include "tests/simulation/abilities/unit_in_match.h"

namespace game {
namespace {

using testing::ElementsAre;

template <class Message>
Message Modifier(Fixed factor) {
  Message stored;
  *stored.mutable_smodifier() = Levels({factor});
  return stored;
}

/// Armour, armour piercing, critical chance, damage, taken damage and time scale, each of them 1 without modifiers.
std::vector<Fixed> Stats(const Entity& entity) {
  return {GetModifiedArmor(&entity, nullptr, 1),       GetModifiedArmorPiercing(&entity, nullptr, 1),
          GetModifiedCritChance(&entity, nullptr, 1),  GetModifiedDamage(&entity, nullptr, 1),
          GetModifiedTakenDamage(&entity, nullptr, 1), GetTimeScale(&entity)};
}

TEST(StatModifiers, ChangeTheirOwnStat) {
  Entity modified(StoredEntity(
      "modified", Modifier<core::ArmorModifierComponent>(2), Modifier<core::ArmorPiercingModifierComponent>(3),
      Modifier<core::CritChanceModifierComponent>(4), Modifier<core::DamageModifierComponent>(5),
      Modifier<core::TakenDamageModifierComponent>(6), Modifier<core::TimeModifierComponent>(7)));
  EXPECT_THAT(Stats(modified), ElementsAre(2, 3, 4, 5, 6, 7));

  core::DecayComponent decay;
  *decay.mutable_sarmormodifier() = Levels({2});
  core::DenseComponent dense;
  *dense.mutable_stakendamagemodifier() = Levels({3});
  core::SlowedComponent slow;
  *slow.mutable_sspeedscale() = Levels({Fixed(0.5)});
  Entity affected(StoredEntity("affected", decay, dense, slow, Modifier<core::RageComponent>(3)));
  EXPECT_THAT(Stats(affected), ElementsAre(2, 1, 1, 1, 3, Fixed(1.5)));
}

TEST(StatModifiers, ApplyInTheOrderOfTheComponents) {
  // Half of the raw value 3 is rounded down to 1.
  const Fixed damage = Fixed::FromRaw(3);
  const auto half = Modifier<core::DamageModifierComponent>(Fixed::Half);
  const auto twice = Modifier<core::DamageModifierComponent>(2);
  Entity halfFirst(StoredEntity("0", half, twice));
  Entity twiceFirst(StoredEntity("1", twice, half));
  EXPECT_EQ(GetModifiedDamage(&halfFirst, nullptr, damage), Fixed::FromRaw(2));
  EXPECT_EQ(GetModifiedDamage(&twiceFirst, nullptr, damage), Fixed::FromRaw(3));
}

TEST(StatModifiers, AskTheOtherSideForTheirFilter) {
  Entity stunned(StoredEntity("stunned", core::StunnedComponent()));
  Entity plain("plain");
  struct Case {
    const char* filter;
    Entity* source;
    Fixed armor;
  };
  const Case cases[] = {
      {"", &plain, 2},
      {"Game.Core.StunnedComponent", &stunned, 2},
      {"Game.Core.BaseStatusEffect", &stunned, 2},
      {"Game.Core.SlowedComponent", &stunned, 1},
      {"Game.Core.StunnedComponent", &plain, 1},
      {"Game.Core.StunnedComponent", nullptr, 1},
      {"Game.Core.NoSuchComponent", &stunned, 1},
  };
  for (const Case& each : cases) {
    auto modifier = Modifier<core::ArmorModifierComponent>(2);
    modifier.set_scomponentfilter(each.filter);
    Entity defender(StoredEntity("defender", modifier));
    EXPECT_EQ(GetModifiedArmor(&defender, each.source, 1), each.armor) << each.filter;
  }
}

TEST(StatModifiers, EndOnlyIfTheirTimeIsLimited) {
  UnitInMatch match;
  auto modifier = Modifier<core::DamageModifierComponent>(3);
  *modifier.mutable_sduration() = Levels({1});
  match.Add<DamageModifierComponent>(modifier);
  modifier.set_limitedtime(true);
  match.Add<DamageModifierComponent>(modifier);
  match.timeline.Update();
  EXPECT_EQ(GetModifiedDamage(&match.unit, nullptr, 1), 9);
  match.RunUntil(9);
  EXPECT_EQ(GetModifiedDamage(&match.unit, nullptr, 1), 3);
}

TEST(Dynamos, ClimbWithTheTimeOfTheirUnit) {
  core::DpsDynamoComponent stored;
  *stored.mutable_stimeperboost() = Levels({2});
  *stored.mutable_smodifierperboost() = Levels({Fixed(0.25)});
  stored.set_smaxboosttier(3);
  struct Case {
    Fixed timeScale;
    std::vector<int32_t> tiers;  // sampled every 2 seconds
  };
  const Case cases[] = {{1, {1, 2, 3, 3}}, {Fixed(0.5), {0, 1, 1, 2}}, {3, {3, 3, 3, 3}}, {0, {0, 0, 0, 0}}};
  for (const Case& each : cases) {
    SCOPED_TRACE(each.timeScale.ToString());
    UnitInMatch match;
    match.Add<TimeModifierComponent>(Modifier<core::TimeModifierComponent>(each.timeScale));
    const auto* dynamo = match.Add<DpsDynamoComponent>(stored);
    for (const int32_t tier : each.tiers) {
      match.RunUntil(match.timeline.CurrentTime() + 2);
      EXPECT_EQ(dynamo->BoostTier(), tier);
      EXPECT_EQ(GetModifiedDamage(&match.unit, nullptr, 100), 100 + 25 * tier);
    }
    const auto clone = dynamo->Clone();
    EXPECT_EQ(static_cast<DpsDynamoComponent&>(*clone).BoostTier(), each.tiers.back());
    ResetDynamo(&match.unit);
    EXPECT_EQ(dynamo->BoostTier(), 0);
    match.timeline.Update();
    EXPECT_EQ(dynamo->BoostTier(), 0);
  }
}

}  // namespace
}  // namespace game

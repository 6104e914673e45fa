#include <gmock/gmock.h>

#include <future>

#include "simulation/combat/aim_group_component.h"
#include "simulation/combat/area_effects.h"
#include "simulation/combat/area_targetter_component.h"
#include "simulation/combat/damage_on_death_component.h"
#include "simulation/combat/melee_unit_component.h"
#include "simulation/combat/ranged_unit_component.h"
#include "simulation/combat/turret_component.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/physics/transform_component.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Each row as the inspector shows it: "term: value > value at the next level".
std::vector<std::string> Inspect(const IComponentDescription* component, int32_t unitLevel, int32_t statBitfield = -1) {
  std::vector<std::string> rows;
  for (const ComponentStat& stat : component->GetDescription(unitLevel, statBitfield).ComponentStats) {
    if (const auto* number = std::get_if<ComponentStatFixed>(&stat)) {
      EXPECT_EQ(number->DescriptionTerm, number->NameTerm + "_description");
      rows.push_back(number->NameTerm + ": " + number->Value.ToString(number->ValueFormat) + " > " +
                     number->NextValue.ToString(number->ValueFormat));
    } else if (const auto* text = std::get_if<ComponentStatText>(&stat)) {
      rows.push_back(text->NameTerm + ": " + text->Value);
    } else if (const auto* other = std::get_if<ComponentStatComponent>(&stat)) {
      const auto* value = dynamic_cast<const IComponentDescription*>(other->Value.get());
      for (const std::string& row : Inspect(value, other->OwnerLevel)) rows.push_back("  " + row);
    }
  }
  return rows;
}

TEST(Weapons, MissingNumbersAreFitForUse) {
  const TurretComponent turret;
  const ZozizEngineComponent engine;
  const RangedUnitComponent archer;
  for (const Fixed divisor : {turret.Range(), turret.Cooldown(), turret.ProjectileSpeed(), turret.YawRotationSpeed(),
                              turret.PitchRotationSpeed(), engine.MaxDistance(), engine.TrajectorySpeed(),
                              archer.ProjectileSpeed(), AimGroupComponent().Cooldown()}) {
    EXPECT_EQ(divisor, Fixed::SmallNumber);
  }
  EXPECT_EQ(turret.BurstSize(), 1);
  EXPECT_EQ(engine.ProjectileCount(), 1);
  EXPECT_EQ(archer.BurstSize(), 1);
  EXPECT_EQ(DamageOnAreaComponent().Shots(), 1);

  TurretComponent quick;
  quick.MutableStored()->mutable_scooldown();
  EXPECT_EQ(quick.Cooldown(), 0);
}

TEST(Weapons, NumbersFollowTheLevelOfWhoeverCountsForThem) {
  core::MeleeUnitComponent sword;
  *sword.mutable_sdamagepersecond() = Levels({10, 20, 30});
  core::DamageOnDeathComponent gift;
  *gift.mutable_spowerpercentage() = Levels({1, 2, 3});
  Entity unit(StoredEntity("unit", Level(2), sword, gift));
  EXPECT_EQ(unit.TryGetComponent<MeleeUnitComponent>()->DamagePerSecond(), 20);

  auto* given = unit.TryGetComponent<DamageOnDeathComponent>();
  EXPECT_EQ(given->PowerPercentage(), 1);
  given->SetLevel(3);
  EXPECT_EQ(given->PowerPercentage(), 3);
}

TEST(Weapons, TellTheInspectorWhatTheyDo) {
  TurretComponent turret;
  *turret.MutableStored()->mutable_sdamagepersecond() = Levels({10, 12});
  *turret.MutableStored()->mutable_sarmorpiercing() = Levels({Fixed::Half});
  *turret.MutableStored()->mutable_scooldown() = ToStored(2);
  EXPECT_THAT(Inspect(&turret, 1, 1),
              ElementsAre("Components/stat_damagepershot: 20 > 24", "unitinspector_stat_piercing: 50% > 50%"));
  EXPECT_THAT(Inspect(&turret, 1, 2), IsEmpty());

  ZozizEngineComponent engine;
  *engine.MutableStored()->mutable_sdamagepersecond() = Levels({10, 12, 15});
  EXPECT_THAT(Inspect(&engine, 2),
              ElementsAre("unitinspector_stat_dps: 12 > 15", "unitinspector_stat_piercing: 0% > 0%",
                          "unitinspector_stat_rateoffire: 8388608 > 8388608",
                          "unitinspector_stat_trajectory: unitinspector_stat_trajectory_direct"));
  *engine.MutableStored()->mutable_saimgroupdata()->mutable_scooldown() = ToStored(2);
  *engine.MutableStored()->mutable_strajectoryheight() = ToStored(5);
  EXPECT_THAT(Inspect(&engine, 3, 4 | 8),
              ElementsAre("unitinspector_stat_rateoffire: 0.5 > 0.5",
                          "unitinspector_stat_trajectory: unitinspector_stat_trajectory_ballistic"));

  // At the next level, it hits more often than once.
  DamageOnAreaComponent area;
  *area.MutableStored()->mutable_sdelay() = ToStored(Fixed::Half);
  *area.MutableStored()->mutable_spower() = Levels({60});
  for (const int32_t shots : {1, 6}) area.MutableStored()->add_sshots(shots);
  EXPECT_THAT(Inspect(&area, 1, 1), ElementsAre("unitinspector_stat_dps: 60 > 120"));
}

TEST(WeaponsThreads, DescribeWhatABlueprintHandsOut) {
  core::DamageOnDeathComponent bomb;
  *bomb.mutable_spowerpercentage() = Levels({1, 2});
  *bomb.mutable_sdamagedata()->mutable_sdamageradius() = ToStored(7);
  core::AddComponentOnAreaComponent area;
  *area.mutable_sduration() = Levels({3, 4});
  AnyUtils::Set(area.mutable_svalue(), bomb);
  Entity power(StoredEntity("power", area));
  power.Freeze();

  const auto inspect = [&] { return Inspect(power.TryGetComponent<AddComponentOnAreaComponent>(), 1); };
  auto elsewhere = std::async(std::launch::async, inspect);
  EXPECT_THAT(
      inspect(),
      ElementsAre("Components/stat_duration: 3 > 4", "Components/stat_component: Components/damageondeathcomponent",
                  "  Components/stat_powerpercentage: 100% > 200%", "  unitinspector_stat_piercing: 0% > 0%",
                  "  Components/stat_criticalhitchance: 0% > 0%", "    Components/stat_damageradius: 7 > 7"));
  EXPECT_EQ(elsewhere.get(), inspect());
}

TEST(Weapons, ReachAsFarAsTheirEntityIsAsked) {
  core::TransformComponent transform;
  *transform.mutable_sscale() = ToStored(Fixed3(1, 2, 1));
  core::AreaTargetterComponent area;
  *area.mutable_sradius() = Levels({4, 5});
  core::DamageComponent explosion;
  *explosion.mutable_sdamageradius() = ToStored(9);
  core::TurretComponent turret;
  *turret.mutable_smaxrange() = ToStored(30);
  core::MeleeUnitComponent sword;
  *sword.mutable_sattackrange() = ToStored(40);

  Entity entity(StoredEntity("entity", transform, area, explosion, turret, sword));
  EXPECT_EQ(GetEffectRadius(&entity, 1), 9);
  EXPECT_EQ(GetEffectRadius(&entity, 2), 10);
  EXPECT_EQ(GetAttackRange(&entity), 30);
  Entity nothing("nothing");
  EXPECT_EQ(GetEffectRadius(&nothing, 1), 0);
  EXPECT_EQ(GetAttackRange(&nothing), 0);
}

}  // namespace
}  // namespace game

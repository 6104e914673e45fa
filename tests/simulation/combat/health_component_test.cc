/*
 * Checks how a hit becomes damage and how health reacts to damage, healing and death.
 * CalculateDamage only computes, while TakeDamage and Heal change the component, which then raises
 * events and adds or removes marker components on its entity. Most tests use a patient that writes
 * all of this into one log, so that the order of events is checked along with the values. Damage
 * is the power, less the share of armour that isn't pierced, times the multiplier of a critical
 * hit.
 */
#include "simulation/combat/health_component.h"

#include <gmock/gmock.h>

#include "simulation/abilities/capabilities.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/configuration/game_config.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The lists hold a value for each level, so this describes level 1; further values can be
// appended.
core::HealthComponent HealthOf(Fixed maxHealth, Fixed armor = 0) {
  core::HealthComponent stored;
  *stored.add_smaxhealth() = ToStored(maxHealth);
  *stored.add_sarmor() = ToStored(armor);
  return stored;
}

/// A unit that logs its health events. The critical hit multiplier is 1.5.
class Patient {
 public:
  // The component keeps a pointer to config_, which is declared after it, so this has to happen in
  // the body, where config_ exists. The handlers come after Initialize, so that filling up the
  // health isn't logged. As they point at this object, a patient must not move.
  explicit Patient(Fixed maxHealth, Fixed armor = 0) : entity(StoredEntity("target", HealthOf(maxHealth, armor))) {
    health = entity.TryGetComponent<HealthComponent>();
    config_.SetCriticalHitMultiplier(Fixed(1.5));
    health->SetConfig(&config_);
    health->Initialize();
    health->HealthChanged.Add<&Patient::OnHealthChanged>(this);
    health->Changed.Add<&Patient::OnChanged>(this);
    health->WasHealed.Add<&Patient::OnHealed>(this);
    entity.Changed.Add<&Patient::OnEntityChanged>(this);
  }

  // Empties the log as well, so the next expectation sees just what happened since.
  std::vector<std::string> TakeLog() { return std::exchange(log_, {}); }

  Entity entity;
  HealthComponent* health;

 private:
  // These are the raw values, which may lie below zero; Health() in the next handler stops at 0.
  void OnHealthChanged(HealthComponent*, Fixed before, Fixed value) {
    log_.push_back(before.ToString() + " to " + value.ToString());
  }
  void OnChanged(Component*) { log_.push_back("changed, has " + health->Health().ToString()); }
  void OnHealed(HealthComponent*, Fixed before, Fixed value) {
    log_.push_back("healed by " + (value - before).ToString());
  }
  void OnEntityChanged(Entity*, EntityChange change, Component* component) {
    log_.push_back((change == EntityChange::ComponentAdded ? "+" : "-") + std::string(component->Type().name));
  }

  GameConfig config_{core::GameConfig()};
  std::vector<std::string> log_;
};

TEST(HealthComponent, TurnsHitsIntoDamage) {
  // A hit holds its source, power, armour piercing, whether it is critical and whether it is
  // hidden. In the second case 0.25 - 0.125 of armour remains, so 100 * 0.875 * 1.5 = 131.25.
  // Piercing beyond the armour counts as no armour, and armour beyond 1 gives 0 rather than a
  // negative damage.
  const struct {
    const char* name;
    DamageData hit;
    Fixed armor;
    Fixed damage;
  } cases[] = {
      {"plain", {nullptr, 100, 0, false, false}, 0, 100},
      {"critical against pierced armour", {nullptr, 100, Fixed(0.125), true, false}, Fixed(0.25), Fixed(131.25)},
      {"no bonus for more piercing than armour", {nullptr, 100, Fixed(0.5), false, false}, Fixed(0.25), 100},
      {"armour that stops all", {nullptr, 100, Fixed(0.125), false, false}, Fixed(1.25), 0},
      {"negative power doesn't heal", {nullptr, -100, 0, false, false}, 0, 0},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.name);
    const Patient target(1000, each.armor);
    EXPECT_EQ(CalculateDamage(&target.entity, each.hit), each.damage);
  }
}

/// Against one attacker, adds 0.25 armour and 10 damage taken.
class Grudge final : public TestComponent<Grudge>, public IArmorModifier, public ITakenDamageModifier {
 public:
  Fixed ModifyArmor(Entity* source, Fixed armor) const override {
    return source == against ? armor + Fixed(0.25) : armor;
  }
  Fixed ModifyTakenDamage(Entity* source, Fixed damage) const override {
    return source == against ? damage + 10 : damage;
  }

  // While this is null, hits without a source match it too.
  const Entity* against = nullptr;
};

TEST(HealthComponent, AsksModifiersAboutTheAttacker) {
  // The type has to be registered before an entity can take the component.
  RegisterTestComponent<Grudge>();
  Entity enemy("enemy");
  Patient target(1000, Fixed(0.25));
  target.entity.AddComponent<Grudge>()->against = &enemy;
  // The armour grows to 0.5 before the damage is computed, and the 10 are added afterwards: 100 *
  // 0.5 + 10 = 60. The other order would give 55.
  EXPECT_EQ(CalculateDamage(&target.entity, {&enemy, 100, 0, false, false}), 60);
  EXPECT_EQ(CalculateDamage(&target.entity, {nullptr, 100, 0, false, false}), 75);
}

TEST(HealthComponent, DiesOnce) {
  Patient target(30);
  // The health falls to -20 internally but is shown as 0. The unit is marked as dead before it is
  // marked as damaged.
  EXPECT_TRUE(TakeDamage(&target.entity, {nullptr, 50, 0, false, false}));
  EXPECT_THAT(target.TakeLog(),
              ElementsAre("30 to -20", "changed, has 0", "+Game.Core.DeadComponent", "+Game.Core.DamagedComponent"));

  // A dead unit still remembers what kind of hit it took last, but its health stays as it is.
  // Healing resets these flags without bringing it back, and a second death isn't announced.
  TakeDamage(&target.entity, {nullptr, 50, 0, true, true});
  EXPECT_TRUE(target.health->LastReceivedDamageCritical());
  EXPECT_TRUE(target.health->LastReceivedDamageHide());
  Heal(&target.entity, 30);
  EXPECT_FALSE(target.health->LastReceivedDamageCritical());
  EXPECT_FALSE(target.health->LastReceivedDamageHide());
  target.health->Kill();
  EXPECT_THAT(target.TakeLog(), IsEmpty());
}

TEST(HealthComponent, IsDamagedUntilItIsWhole) {
  Patient target(100);
  // A hit without power changes no health and raises no event, yet its flags are stored.
  TakeDamage(&target.entity, {nullptr, 0, 0, true, false});
  EXPECT_THAT(target.TakeLog(), IsEmpty());
  EXPECT_TRUE(target.health->LastReceivedDamageCritical());

  TakeDamage(&target.entity, {nullptr, 40, 0, false, false});
  // The marker is already there, so the second wound doesn't add it again.
  TakeDamage(&target.entity, {nullptr, 10, 0, false, false});
  EXPECT_THAT(target.TakeLog(), ElementsAre("100 to 60", "changed, has 60", "+Game.Core.DamagedComponent", "60 to 50",
                                            "changed, has 50"));
  // Negative healing is ignored and doesn't turn into damage.
  Heal(&target.entity, -10);
  EXPECT_THAT(target.TakeLog(), IsEmpty());
  Heal(&target.entity, 10);
  EXPECT_THAT(target.TakeLog(), ElementsAre("50 to 60", "changed, has 60", "healed by 10"));
  // Only the missing 40 of the 70 count. The marker goes before the healing is reported.
  Heal(&target.entity, 70);
  EXPECT_THAT(target.TakeLog(),
              ElementsAre("60 to 100", "changed, has 100", "-Game.Core.DamagedComponent", "healed by 40"));
}

TEST(HealthComponent, GrowsWithTheLevel) {
  // There are two values for the health but one for the armour, which therefore holds at level 2
  // as well.
  core::HealthComponent stored = HealthOf(100, Fixed(0.25));
  *stored.add_smaxhealth() = ToStored(150);
  Entity unit(StoredEntity("unit", stored, Level(2)));
  auto* health = unit.TryGetComponent<HealthComponent>();
  health->Initialize();
  EXPECT_EQ(GetHealth(&unit), 150);
  EXPECT_EQ(GetMaxHealth(&unit), 150);
  EXPECT_EQ(health->Armor(), Fixed(0.25));

  // Compares level 1 with the next: 100 and 150 for the health, then a row for the armour. With 2
  // as the second argument, the health row is left out.
  const auto rows = health->GetDescription(1, -1).ComponentStats;
  ASSERT_EQ(rows.size(), 2U);
  EXPECT_EQ(std::get<ComponentStatFixed>(rows[0]).Value, 100);
  EXPECT_EQ(std::get<ComponentStatFixed>(rows[0]).NextValue, 150);
  const auto armorOnly = health->GetDescription(1, 2).ComponentStats;
  ASSERT_EQ(armorOnly.size(), 1U);
  EXPECT_EQ(std::get<ComponentStatFixed>(armorOnly[0]).NameTerm, "unitinspector_stat_armor");
}

TEST(HealthComponent, TakesEveryHitAsCriticalWithoutLuck) {
  Patient target(1000);
  // The hit below isn't marked as critical, but the component makes it so: 100 * 1.5 = 150 is
  // lost.
  target.entity.AddComponent<UnluckyComponent>();
  TakeDamage(&target.entity, {nullptr, 100, 0, false, false});
  EXPECT_EQ(target.health->Health(), 850);
  EXPECT_TRUE(target.health->LastReceivedDamageCritical());
}

}  // namespace
}  // namespace game

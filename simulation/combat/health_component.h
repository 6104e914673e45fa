#pragma once

#include "schemas/combat.pb.h"
#include "simulation/combat/damage_data.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/capabilities.h"

namespace game {

/// Marks what is below its full health.
class DamagedComponent final : public ComponentOf<DamagedComponent, core::DamagedComponent> {};

/// Marks the dead. Whoever gets it leaves the match's scene at once.
class DeadComponent final : public ComponentOf<DeadComponent, core::DeadComponent>, public IViewComponent {
 public:
  void Check(DataCheck* check) const override;
};

/// Can be hurt, healed and killed. Health is full whenever the entity enters the scene.
class HealthComponent final : public ComponentOf<HealthComponent, core::HealthComponent>,
                              public IComponentDescription,
                              public IConfigObserver,
                              public IInitializable,
                              public IObservable,
                              public IViewComponent {
 public:
  struct ComponentStats {
    enum : int32_t { Health = 1, Armor = 2 };
  };

  /// These get the health before and the new one as it was asked for, which overkill takes below zero.
  Event<HealthComponent*, Fixed, Fixed> HealthChanged;
  Event<HealthComponent*, Fixed, Fixed> WasHealed;

  Fixed Health() const { return health_; }
  Fixed MaxHealth() const { return maxHealth_; }
  Fixed HealthPercentage() const;  // from 0 to 1
  Fixed Armor() const { return armor_; }
  Fixed HealthBarOffset() const;
  bool IsDead() const;

  // About the last hit, until the next healing.
  bool LastReceivedDamageCritical() const { return lastReceivedDamageCritical_; }
  bool LastReceivedDamageHide() const { return lastReceivedDamageHide_; }

  void Initialize() override;

  void TakeDamage(DamageData info);
  /// What the hit would take, if luck has no part in it.
  Fixed CalculateDamage(const DamageData& info) const;
  void Heal(Fixed amount, bool ignoreMaxHealth = false);
  void Kill();
  /// Changes nothing about the dead.
  void SetHealth(Fixed value);

  void Describe(DescriptionWriter* writer) const override;

 private:
  void CopyRuntime(const HealthComponent& from) override;

  Fixed health_, maxHealth_, armor_;
  bool lastReceivedDamageCritical_ = false;
  bool lastReceivedDamageHide_ = false;
};

}  // namespace game

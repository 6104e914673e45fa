#pragma once

#include "schemas/combat.pb.h"
#include "simulation/combat/damage_data.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/capabilities.h"

namespace game {

/// Marks an entity that is below its full health.
class DamagedComponent final : public ComponentOf<DamagedComponent, core::DamagedComponent> {};

/// Marks a dead entity. Adding it removes the entity from the scene immediately.
class DeadComponent final : public ComponentOf<DeadComponent, core::DeadComponent>, public IViewComponent {
 public:
  void Check(DataCheck* check) const override;
};

/// Lets an entity be damaged, healed and killed. Health is reset to full when the entity enters the scene.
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

  /// Handlers get the old health and the requested new health, which is negative in case of overkill.
  Event<HealthComponent*, Fixed, Fixed> HealthChanged;
  Event<HealthComponent*, Fixed, Fixed> WasHealed;

  Fixed Health() const { return health_; }
  Fixed MaxHealth() const { return maxHealth_; }
  Fixed HealthPercentage() const;  // from 0 to 1
  Fixed Armor() const { return armor_; }
  Fixed HealthBarOffset() const;
  bool IsDead() const;

  // These describe the last hit. Heal and Kill reset them.
  bool LastReceivedDamageCritical() const { return lastReceivedDamageCritical_; }
  bool LastReceivedDamageHide() const { return lastReceivedDamageHide_; }

  void Initialize() override;

  void TakeDamage(DamageData info);
  /// The damage that the hit would deal, ignoring the Unlucky effect.
  Fixed CalculateDamage(const DamageData& info) const;
  void Heal(Fixed amount, bool ignoreMaxHealth = false);
  void Kill();
  /// Does nothing if the entity is dead.
  void SetHealth(Fixed value);

  void Describe(DescriptionWriter* writer) const override;

 private:
  void CopyRuntime(const HealthComponent& from) override;

  Fixed health_, maxHealth_, armor_;
  bool lastReceivedDamageCritical_ = false;
  bool lastReceivedDamageHide_ = false;
};

}  // namespace game

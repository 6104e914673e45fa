// Units whose attack is an ability.
#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/combat/add_components_attack_component.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Waits for an opponent, charges up and then spawns an entity. It can do this a limited number of times.
class SpawnTriggerUnitComponent final : public ComponentOf<SpawnTriggerUnitComponent, core::SpawnTriggerUnitComponent>,
                                        public AnimatedAttacker,
                                        public IComponentDescription,
                                        public ISpawner,
                                        public IUnit {
 public:
  struct ComponentStats {
    enum : int32_t { ComponentValue = 1 };
  };

  Fixed Range() const override { return ToFixed(Stored().striggerrange()); }
  Attack CreateAttack(Entity* target) override;
  void Dispose() override { StopAttacking(); }
  Fixed ChargeUpTime() const { return ToFixed(Stored().schargeuptime()); }
  /// Doesn't rotate with the unit.
  Fixed3 ProjectileSpawnOffset() const { return ToFixed(Stored().sspawnentityoffset()); }

  void Check(DataCheck* check) const override;
  /// Puts the unit on the ground at the end of its first frame.
  void Update() override;

  void Describe(DescriptionWriter* writer) const override;

 private:
  void PerformAttack(const AnimatedAttack& attack) override;
  void OnHit() override;
  void Spawn();

  int32_t attackCount_ = 0;  // the number of attacks that have spawned their entity
  bool isSnapped_ = false;
};

/// Adds a blueprint's components to its target, and heals the target.
class SupportUnitAttackComponent final
    : public ComponentGiverOf<SupportUnitAttackComponent, core::SupportUnitAttackComponent> {
 public:
  struct ComponentStats {
    enum : int32_t { Hps = 1, ComponentValue = 2 };
  };

  Fixed HealAmount() const;

  void Describe(DescriptionWriter* writer) const override;

 private:
  void Give(Entity* target) override;
};

class SupportUnitComponent final : public ComponentOf<SupportUnitComponent, core::SupportUnitComponent>,
                                   public IUnit,
                                   public IViewComponent {};

}  // namespace game

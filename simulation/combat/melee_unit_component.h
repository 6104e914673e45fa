#pragma once

#include "schemas/weapons.pb.h"
#include "simulation/combat/animated_attack.h"
#include "simulation/combat/attacker.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Attacks by spawning an explosion on its target at the animation's hit trigger.
class MeleeUnitComponent final : public AttackerOf<MeleeUnitComponent, core::MeleeUnitComponent>,
                                 public AnimatedAttacker,
                                 public IComponentDescription,
                                 public ISceneObserver,
                                 public ISpawner,
                                 public IUnit {
 public:
  struct ComponentStats {
    enum : int32_t { Dps = 1, Piercing = 2, AttackType = 4 };
  };

  Fixed Range() const override { return ToFixed(Stored().sattackrange()); }
  Attack CreateAttack(Entity* target) override;
  void Dispose() override { StopAttacking(); }
  void Check(DataCheck* check) const override;

  void Describe(DescriptionWriter* writer) const override;

 private:
  void PerformAttack(const AnimatedAttack& attack) override;
  void OnHit() override;
};

}  // namespace game

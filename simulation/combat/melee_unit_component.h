#pragma once

#include "schemas/weapons.pb.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Strikes its target with an explosion at the right moment of an animation.
class MeleeUnitComponent final : public ComponentOf<MeleeUnitComponent, core::MeleeUnitComponent>,
                                 public IAttackComponent,
                                 public IComponentDescription,
                                 public IDamageDealer,
                                 public IUnit {
 public:
  struct ComponentStats {
    enum : int32_t { Dps = 1, Piercing = 2, AttackType = 4 };
  };

  Fixed Range() const override { return ToFixed(Stored().sattackrange()); }

  // At the unit's level, without modifiers.
  Fixed DamagePerSecond() const;
  Fixed ArmorPiercing() const;
  Fixed CriticalHitChance() const;  // for each second of an attack

  void Describe(DescriptionWriter* writer) const override;
};

}  // namespace game

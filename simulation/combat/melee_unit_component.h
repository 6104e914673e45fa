#pragma once

#include "schemas/weapons.pb.h"
#include "simulation/combat/attacker.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Strikes its target with an explosion at the right moment of an animation.
class MeleeUnitComponent final : public AttackerOf<MeleeUnitComponent, core::MeleeUnitComponent>,
                                 public IAttackComponent,
                                 public IComponentDescription,
                                 public IUnit {
 public:
  struct ComponentStats {
    enum : int32_t { Dps = 1, Piercing = 2, AttackType = 4 };
  };

  Fixed Range() const override { return ToFixed(Stored().sattackrange()); }

  void Describe(DescriptionWriter* writer) const override;
};

}  // namespace game

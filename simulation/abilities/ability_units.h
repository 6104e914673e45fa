// Units whose attack is an ability.
#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Waits for an opponent, charges up and then spawns something, a few times in its life.
class SpawnTriggerUnitComponent final : public ComponentOf<SpawnTriggerUnitComponent, core::SpawnTriggerUnitComponent>,
                                        public IAttackComponent,
                                        public IComponentDescription,
                                        public IUnit {
 public:
  struct ComponentStats {
    enum : int32_t { ComponentValue = 1 };
  };

  Fixed Range() const override { return ToFixed(Stored().striggerrange()); }
  Fixed ChargeUpTime() const { return ToFixed(Stored().schargeuptime()); }
  /// Doesn't turn with the unit.
  Fixed3 ProjectileSpawnOffset() const { return ToFixed(Stored().sspawnentityoffset()); }

  void Describe(DescriptionWriter* writer) const override;
};

/// Gives its target the components of another entity, and health.
class SupportUnitAttackComponent final
    : public ComponentOf<SupportUnitAttackComponent, core::SupportUnitAttackComponent>,
      public IAttackComponent,
      public IComponentDescription,
      public IUnit {
 public:
  struct ComponentStats {
    enum : int32_t { Hps = 1, ComponentValue = 2 };
  };

  Fixed Range() const override { return ToFixed(Stored().srange()); }
  Fixed HealAmount() const;

  void Describe(DescriptionWriter* writer) const override;
};

class SupportUnitComponent final : public ComponentOf<SupportUnitComponent, core::SupportUnitComponent>,
                                   public IUnit,
                                   public IViewComponent {};

}  // namespace game

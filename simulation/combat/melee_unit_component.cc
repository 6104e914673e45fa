#include "simulation/combat/melee_unit_component.h"

#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

Fixed MeleeUnitComponent::DamagePerSecond() const { return GetValueForLevel(Owner(), Stored().sdamagepersecond()); }

Fixed MeleeUnitComponent::ArmorPiercing() const { return GetValueForLevel(Owner(), Stored().sarmorpiercing()); }

Fixed MeleeUnitComponent::CriticalHitChance() const { return GetValueForLevel(Owner(), Stored().scriticalhitchance()); }

void MeleeUnitComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Dps, "unitinspector_stat_dps", Stored().sdamagepersecond(), "0.#");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  writer->AddText(ComponentStats::AttackType, "unitinspector_stat_attacktype", "unitinspector_stat_attacktype_melee");
}

}  // namespace game

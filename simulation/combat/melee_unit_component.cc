#include "simulation/combat/melee_unit_component.h"

#include "simulation/combat/description_writer.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

Fixed MeleeUnitComponent::DamagePerSecond() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().sdamagepersecond()));
}

Fixed MeleeUnitComponent::ArmorPiercing() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().sarmorpiercing()));
}

Fixed MeleeUnitComponent::CriticalHitChance() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().scriticalhitchance()));
}

ComponentDescription MeleeUnitComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  DescriptionWriter writer(unitLevel, statBitfield);
  writer.AddNumber(ComponentStats::Dps, "unitinspector_stat_dps", Stored().sdamagepersecond(), "0.#");
  writer.AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  writer.AddText(ComponentStats::AttackType, "unitinspector_stat_attacktype", "unitinspector_stat_attacktype_melee");
  return writer.Description();
}

}  // namespace game

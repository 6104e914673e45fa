#include "simulation/combat/ranged_unit_component.h"

#include "simulation/combat/description_writer.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

Fixed RangedUnitComponent::DamagePerSecond() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().sdamagepersecond()));
}

Fixed RangedUnitComponent::ArmorPiercing() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().sarmorpiercing()));
}

Fixed RangedUnitComponent::CriticalHitChance() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().scriticalhitchance()));
}

ComponentDescription RangedUnitComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  DescriptionWriter writer(unitLevel, statBitfield);
  writer.AddNumber(ComponentStats::Dps, "unitinspector_stat_dps", Stored().sdamagepersecond(), "0.#");
  writer.AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  writer.AddText(ComponentStats::AttackType, "unitinspector_stat_attacktype", "unitinspector_stat_attacktype_ranged");
  return writer.Description();
}

}  // namespace game

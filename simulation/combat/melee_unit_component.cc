#include "simulation/combat/melee_unit_component.h"

#include "simulation/entities/description_writer.h"

namespace game {

void MeleeUnitComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Dps, "unitinspector_stat_dps", Stored().sdamagepersecond(), "0.#");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  writer->AddText(ComponentStats::AttackType, "unitinspector_stat_attacktype", "unitinspector_stat_attacktype_melee");
}

}  // namespace game

#include "simulation/abilities/ability_units.h"

#include "simulation/combat/description_writer.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

ComponentDescription SpawnTriggerUnitComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  DescriptionWriter writer(unitLevel, statBitfield);
  ComponentStatEntity spawned;
  spawned.Value = Stored().sspawnentity();
  writer.Add(ComponentStats::ComponentValue, spawned);
  return writer.Description();
}

Fixed SupportUnitAttackComponent::HealAmount() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().shealamount()));
}

ComponentDescription SupportUnitAttackComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  DescriptionWriter writer(unitLevel, statBitfield);
  writer.AddNumber(ComponentStats::Hps, "unitinspector_stat_hps", Stored().shealamount(), "0.#");
  ComponentStatEntity source;
  source.Value = Stored().scomponentsource();
  writer.Add(ComponentStats::ComponentValue, source);
  return writer.Description();
}

}  // namespace game

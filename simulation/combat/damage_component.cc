#include "simulation/combat/damage_component.h"

#include "simulation/combat/description_writer.h"

namespace game {

ComponentDescription DamageComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  DescriptionWriter writer(unitLevel, statBitfield);
  writer.AddNumber(ComponentStats::DamageRadius, "Components/stat_damageradius", Radius(), Radius(), "0.#");
  return writer.Description();
}

}  // namespace game

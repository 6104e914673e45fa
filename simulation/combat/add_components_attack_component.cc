#include "simulation/combat/add_components_attack_component.h"

#include "simulation/combat/description_writer.h"

namespace game {

ComponentDescription AddComponentsAttackComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  ComponentStatEntity source;
  source.Value = Stored().scomponentsource();

  DescriptionWriter writer(unitLevel, statBitfield);
  writer.Add(ComponentStats::ComponentValue, source);
  return writer.Description();
}

}  // namespace game

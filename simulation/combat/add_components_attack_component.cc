#include "simulation/combat/add_components_attack_component.h"

#include "simulation/entities/description_writer.h"

namespace game {

void AddComponentsAttackComponent::Describe(DescriptionWriter* writer) const {
  ComponentStatEntity source;
  source.Value = Stored().scomponentsource();

  writer->Add(ComponentStats::ComponentValue, source);
}

}  // namespace game

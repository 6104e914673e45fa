#include "simulation/combat/damage_component.h"

#include "simulation/entities/description_writer.h"

namespace game {

void DamageComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::DamageRadius, "Components/stat_damageradius", Radius(), Radius(), "0.#");
}

}  // namespace game

#include "simulation/combat/add_components_attack_component.h"

#include "simulation/abilities/given_component.h"
#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_set.h"

namespace game {

void AddComponentsOfBlueprint(const std::string& blueprintId, const IReadOnlyEntitySet& library, Entity* giver,
                              Entity* target) {
  const Entity* source = library.Get(blueprintId);
  if (!source || !target) return;
  AddComponentsFrom(target, source, [&](Component* given) {
    SetLevelOfGiven(given, GetRuntimeLevel(giver));
    SetSourceOfGiven(given, giver);
  });
}

void AddComponentsAttackComponent::Describe(DescriptionWriter* writer) const {
  writer->AddEntity(ComponentStats::ComponentValue, Stored().scomponentsource());
}

}  // namespace game

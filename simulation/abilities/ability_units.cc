#include "simulation/abilities/ability_units.h"

#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void SpawnTriggerUnitComponent::Describe(DescriptionWriter* writer) const {
  ComponentStatEntity spawned;
  spawned.Value = Stored().sspawnentity();
  writer->Add(ComponentStats::ComponentValue, spawned);
}

Fixed SupportUnitAttackComponent::HealAmount() const { return GetValueForLevel(Owner(), Stored().shealamount()); }

void SupportUnitAttackComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Hps, "unitinspector_stat_hps", Stored().shealamount(), "0.#");
  ComponentStatEntity source;
  source.Value = Stored().scomponentsource();
  writer->Add(ComponentStats::ComponentValue, source);
}

}  // namespace game

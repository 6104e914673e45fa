#include "simulation/abilities/status_effects.h"

#include "simulation/combat/damage_data.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void SlowedComponent::Describe(DescriptionWriter* writer) const {
  DescribeDuration(writer);
  writer->AddNumber(ComponentStats::SpeedScale, "Components/stat_speedscale", Stored().sspeedscale(), "0.#%");
}

void DenseComponent::Describe(DescriptionWriter* writer) const {
  DescribeDuration(writer);
  writer->AddNumber(ComponentStats::TakenDamageModifier, "Components/stat_takendamagemodifier",
                    Stored().stakendamagemodifier(), "0.##");
}

void RageComponent::Describe(DescriptionWriter* writer) const {
  DescribeDuration(writer);
  writer->AddNumber(ComponentStats::TimescaleModifier, "Components/stat_damagepersecond", Stored().smodifier(), "0.#%");
}

void TachyonTerminationComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::KillTime, "Components/stat_killtime", Stored().skilltime(), "0.#");
}

void TachyonTerminationComponent::OnExpired() {
  DamageData kill;
  kill.Instigator = Owner();
  kill.Power = 99999;
  kill.ArmorPiercing = 1;
  TakeDamage(Owner(), kill);
}

}  // namespace game

#include "simulation/abilities/status_effects.h"

#include "simulation/combat/damage_data.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

ComponentDescription StunnedComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  return Describe(unitLevel, statBitfield).Description();
}

ComponentDescription SlowedComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  DescriptionWriter writer = Describe(unitLevel, statBitfield);
  writer.AddNumber(ComponentStats::SpeedScale, "Components/stat_speedscale", Stored().sspeedscale(), "0.#%");
  return writer.Description();
}

ComponentDescription FrenziedComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  return Describe(unitLevel, statBitfield).Description();
}

ComponentDescription UnluckyComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  return Describe(unitLevel, statBitfield).Description();
}

ComponentDescription DenseComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  DescriptionWriter writer = Describe(unitLevel, statBitfield);
  writer.AddNumber(ComponentStats::TakenDamageModifier, "Components/stat_takendamagemodifier",
                   Stored().stakendamagemodifier(), "0.#");
  return writer.Description();
}

ComponentDescription RageComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  DescriptionWriter writer = Describe(unitLevel, statBitfield);
  writer.AddNumber(ComponentStats::TimescaleModifier, "Components/stat_damagepersecond", Stored().smodifier(), "0.#%");
  return writer.Description();
}

ComponentDescription TachyonTerminationComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  DescriptionWriter writer(unitLevel, statBitfield);
  writer.AddNumber(ComponentStats::KillTime, "Components/stat_killtime", Stored().skilltime(), "0.#");
  return writer.Description();
}

void TachyonTerminationComponent::OnExpired() {
  DamageData kill;
  kill.Instigator = Owner();
  kill.Power = 99999;
  kill.ArmorPiercing = 1;
  TakeDamage(Owner(), kill);
}

}  // namespace game

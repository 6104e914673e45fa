#include "simulation/combat/damage_on_death_component.h"

#include "simulation/entities/description_writer.h"
#include "simulation/units/level_component.h"

namespace game {

Fixed DamageOnDeathComponent::PowerPercentage() const {
  return LevelComponent::GetValueForLevel(Stored().spowerpercentage(), Level());
}

Fixed DamageOnDeathComponent::ArmorPiercing() const {
  return LevelComponent::GetValueForLevel(Stored().sarmorpiercing(), Level());
}

Fixed DamageOnDeathComponent::CriticalHitChance() const {
  return LevelComponent::GetValueForLevel(Stored().scriticalhitchance(), Level());
}

void DamageOnDeathComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::PowerPercentage, "Components/stat_powerpercentage", Stored().spowerpercentage(),
                    "0.#%");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  writer->AddNumber(ComponentStats::CriticalHitChance, "Components/stat_criticalhitchance",
                    Stored().scriticalhitchance(), "0.#%");
  writer->AddComponent(ComponentStats::DamageData, &damageData_);
}

}  // namespace game

#include "simulation/combat/turret_component.h"

#include "simulation/combat/description_writer.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

Fixed TurretComponent::YawRotationSpeed() const {
  return Fixed::Max(ToFixed(Stored().syawrotationspeed()) * Fixed::Deg2Rad, Fixed::SmallNumber);
}

Fixed TurretComponent::PitchRotationSpeed() const {
  return Fixed::Max(ToFixed(Stored().spitchrotationspeed()) * Fixed::Deg2Rad, Fixed::SmallNumber);
}

Fixed TurretComponent::DamagePerSecond() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().sdamagepersecond()));
}

Fixed TurretComponent::ArmorPiercing() const { return ToFixed(GetValueForLevel(Owner(), Stored().sarmorpiercing())); }

Fixed TurretComponent::CriticalHitChance() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().scriticalhitchance()));
}

ComponentDescription TurretComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  const auto damagePerShot = [this](int32_t level) {
    return ToFixed(LevelComponent::GetValueForLevel(Stored().sdamagepersecond(), level)) * Cooldown();
  };
  DescriptionWriter writer(unitLevel, statBitfield);
  writer.AddNumber(ComponentStats::DamagePerShot, "Components/stat_damagepershot", damagePerShot(unitLevel),
                   damagePerShot(unitLevel + 1), "0.#");
  writer.AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  return writer.Description();
}

}  // namespace game

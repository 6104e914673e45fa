#include "simulation/combat/turret_component.h"

#include "simulation/entities/description_writer.h"

namespace game {

Fixed TurretComponent::YawRotationSpeed() const {
  return Fixed::Max(ToFixed(Stored().syawrotationspeed()) * Fixed::Deg2Rad, Fixed::SmallNumber);
}

Fixed TurretComponent::PitchRotationSpeed() const {
  return Fixed::Max(ToFixed(Stored().spitchrotationspeed()) * Fixed::Deg2Rad, Fixed::SmallNumber);
}

void TurretComponent::Describe(DescriptionWriter* writer) const {
  const auto damagePerShot = [this](int32_t level) {
    return LevelComponent::GetValueForLevel(Stored().sdamagepersecond(), level) * Cooldown();
  };
  writer->AddNumber(ComponentStats::DamagePerShot, "Components/stat_damagepershot", damagePerShot(writer->UnitLevel()),
                    damagePerShot(writer->UnitLevel() + 1), "0.#");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
}

}  // namespace game

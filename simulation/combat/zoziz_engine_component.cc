#include "simulation/combat/zoziz_engine_component.h"

#include "simulation/combat/description_writer.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

Fixed ZozizEngineComponent::DamagePerSecond() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().sdamagepersecond()));
}

Fixed ZozizEngineComponent::ArmorPiercing() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().sarmorpiercing()));
}

Fixed ZozizEngineComponent::CriticalHitChance() const {
  return ToFixed(GetValueForLevel(Owner(), Stored().scriticalhitchance()));
}

Fixed ZozizEngineComponent::MaxDistance() const {
  return Fixed::Max(Fixed::SmallNumber, ToFixed(Stored().saimgroupdata().smaxdistance()));
}

ComponentDescription ZozizEngineComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  const Fixed cooldown = ToFixed(Stored().saimgroupdata().scooldown());
  const Fixed rateOfFire = cooldown == Fixed::Zero ? Fixed::BigNumber : 1 / cooldown;
  const bool isBallistic = static_cast<float>(TrajectoryHeight()) > 0.1F;

  DescriptionWriter writer(unitLevel, statBitfield);
  writer.AddNumber(ComponentStats::Dps, "unitinspector_stat_dps", Stored().sdamagepersecond(), "0.#");
  writer.AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  writer.AddNumber(ComponentStats::RateOfFire, "unitinspector_stat_rateoffire", rateOfFire, rateOfFire, "0.##");
  writer.AddText(ComponentStats::Trajectory, "unitinspector_stat_trajectory",
                 isBallistic ? "unitinspector_stat_trajectory_ballistic" : "unitinspector_stat_trajectory_direct");
  return writer.Description();
}

}  // namespace game

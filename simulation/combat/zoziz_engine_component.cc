#include "simulation/combat/zoziz_engine_component.h"

#include "simulation/entities/description_writer.h"

namespace game {

Fixed ZozizEngineComponent::MaxDistance() const {
  return Fixed::Max(Fixed::SmallNumber, ToFixed(Stored().saimgroupdata().smaxdistance()));
}

void ZozizEngineComponent::Describe(DescriptionWriter* writer) const {
  const Fixed cooldown = ToFixed(Stored().saimgroupdata().scooldown());
  const Fixed rateOfFire = cooldown == Fixed::Zero ? Fixed::BigNumber : 1 / cooldown;
  const bool isBallistic = static_cast<float>(TrajectoryHeight()) > 0.1F;

  writer->AddNumber(ComponentStats::Dps, "unitinspector_stat_dps", Stored().sdamagepersecond(), "0.#");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  writer->AddNumber(ComponentStats::RateOfFire, "unitinspector_stat_rateoffire", rateOfFire, rateOfFire, "0.##");
  writer->AddText(ComponentStats::Trajectory, "unitinspector_stat_trajectory",
                  isBallistic ? "unitinspector_stat_trajectory_ballistic" : "unitinspector_stat_trajectory_direct");
}

}  // namespace game

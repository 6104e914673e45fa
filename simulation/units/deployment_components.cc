#include "simulation/units/deployment_components.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"

namespace game {

Fixed DeployCooldownComponent::GetCooldown(int32_t level) const {
  return ToFixed(LevelComponent::GetValueForLevel(Stored().scooldown(), level));
}

ComponentDescription DeployCooldownComponent::GetDescription(int32_t unitLevel, int32_t statBitfield) const {
  ComponentDescription description;
  if (statBitfield & 1) {
    description.ComponentStats.push_back(
        ComponentStatFixed{{"unitinspector_stat_cooldown_label", "unitinspector_stat_cooldown_description"},
                           GetCooldown(unitLevel),
                           GetCooldown(unitLevel + 1),
                           "0.#",
                           "Components/statunit_time"});
  }
  return description;
}

ComponentDescription InventoryUnitComponent::GetDescription(int32_t, int32_t statBitfield) const {
  ComponentDescription description;
  if (statBitfield & 1) {
    description.ComponentStats.push_back(
        ComponentStatInt{{"unitinspector_stat_deploys_label", "unitinspector_stat_deploys_description"},
                         DeployAmount(),
                         DeployAmount(),
                         "N0",
                         "Components/statunit_count"});
  }
  return description;
}

std::vector<Fixed3> GroupDeployComponent::DeploymentOffsets() const {
  std::vector<Fixed3> offsets;
  for (const core::SFixed3& offset : Stored().sdeploymentoffsets()) offsets.push_back(ToFixed(offset));
  return offsets;
}

Fixed DeployBlockerComponent::Radius() const { return Stored().has_sradius() ? ToFixed(Stored().sradius()) : 1; }

Fixed2 DeployBlockerComponent::Position() const { return GetPosition(Owner()).XZ(); }

}  // namespace game

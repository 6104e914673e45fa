/*
 * Reads the stored deployment settings of an entity as fixed-point values, and adds its cooldown
 * and deploy count to the writer that builds its description.
 */
#include "simulation/units/deployment_components.h"

#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"

namespace game {

Fixed DeployCooldownComponent::GetCooldown(int32_t level) const {
  return LevelComponent::GetValueForLevel(Stored().scooldown(), level);
}

// Passes the cooldown for the writer's level and for the next one. GetValueForLevel clamps the
// level, so at the end of the list both values are the last entry.
void DeployCooldownComponent::Describe(DescriptionWriter* writer) const {
  writer->Add(1, ComponentStatFixed{{"unitinspector_stat_cooldown_label", "unitinspector_stat_cooldown_description"},
                                    GetCooldown(writer->UnitLevel()),
                                    GetCooldown(writer->UnitLevel() + 1),
                                    "0.#",
                                    "Components/statunit_time"});
}

// The amount doesn't depend on the level, so the same number stands for the current and the next
// level.
void InventoryUnitComponent::Describe(DescriptionWriter* writer) const {
  writer->Add(1, ComponentStatInt{{"unitinspector_stat_deploys_label", "unitinspector_stat_deploys_description"},
                                  DeployAmount(),
                                  DeployAmount(),
                                  "N0",
                                  "Components/statunit_count"});
}

std::vector<Fixed3> GroupDeployComponent::DeploymentOffsets() const {
  std::vector<Fixed3> offsets;
  for (const core::SFixed3& offset : Stored().sdeploymentoffsets()) offsets.push_back(ToFixed(offset));
  return offsets;
}

// A stored radius of 0 counts as set and stays 0. Only a missing one becomes 1.
Fixed DeployBlockerComponent::Radius() const { return Stored().has_sradius() ? ToFixed(Stored().sradius()) : 1; }

Fixed2 DeployBlockerComponent::Position() const { return GetPosition(Owner()).XZ(); }

}  // namespace game

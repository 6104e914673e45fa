// How a unit or a power is put on the battlefield.
#pragma once

#include <vector>

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

/// How long the player has to wait after deploying this unit or power.
class DeployCooldownComponent final : public ComponentOf<DeployCooldownComponent, core::DeployCooldownComponent>,
                                      public IComponentDescription {
 public:
  Fixed GetCooldown(int32_t level) const;
  void Describe(DescriptionWriter* writer) const override;
};

/// Marks a blueprint as a unit that players can own.
class InventoryUnitComponent final : public ComponentOf<InventoryUnitComponent, core::InventoryUnitComponent>,
                                     public IComponentDescription {
 public:
  /// How often it can be deployed in one battle.
  int32_t DeployAmount() const { return Stored().deployamount(); }
  /// Only players who own the unit see it.
  bool IsHidden() const { return Stored().ishidden(); }
  void Describe(DescriptionWriter* writer) const override;
};

/// Makes one deployment spawn a squad of several copies of the unit.
class GroupDeployComponent final : public ComponentOf<GroupDeployComponent, core::GroupDeployComponent> {
 public:
  /// Each copy's offset from the deployment point.
  std::vector<Fixed3> DeploymentOffsets() const;
};

/// Keeps deployments out of a circle around the entity.
class DeployBlockerComponent final : public ComponentOf<DeployBlockerComponent, core::DeployBlockerComponent> {
 public:
  Fixed Radius() const;
  Fixed2 Position() const;
};

}  // namespace game

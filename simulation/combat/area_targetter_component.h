#pragma once

#include <string>
#include <vector>

#include "schemas/weapons.pb.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/physics/physics_system.h"

namespace game {

/// Finds the targets for its entity's area effects, within a radius around the entity.
class AreaTargetterComponent final : public ComponentOf<AreaTargetterComponent, core::AreaTargetterComponent>,
                                     public IAreaEffect,
                                     public IComponentDescription,
                                     public IObservable,
                                     public IPhysicsInteractor,
                                     public IViewComponent {
 public:
  struct ComponentStats {
    enum : int32_t { Radius = 1, TargetArea = 2 };
  };

  // The results of the last RefreshTargets.
  Fixed CachedRadius() const { return cachedRadius_; }
  const std::vector<std::string>& Targets() const { return targets_; }  // ids

  /// Multiplied by the entity's scale.
  Fixed GetRadius(int32_t level) const override;

  /// Finds the current targets. If the entity has no faction, returns an empty list and doesn't raise Changed.
  std::vector<Entity*> RefreshTargets();

  /// The targets that the area would find at another position. Previews call this on blueprints, which aren't in a
  /// match.
  std::vector<Entity*> GetTargets(const game::PhysicsSystem& physics, const Fixed3& position, Fixed radius,
                                  const Faction& faction) const;

  void Describe(DescriptionWriter* writer) const override;
  void Check(DataCheck* check) const override;

 private:
  game::PhysicsSystem::Colliders GetPotentialTargets(const game::PhysicsSystem& physics, const Faction& faction) const;
  void CopyRuntime(const AreaTargetterComponent& from) override;

  Fixed cachedRadius_;
  std::vector<std::string> targets_;
};

}  // namespace game

#pragma once

#include <string>
#include <vector>

#include "schemas/weapons.pb.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/physics/physics_system.h"

namespace game {

/// The area around its entity in which the area effects of that entity find their targets.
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

  // Of the last refresh.
  Fixed CachedRadius() const { return cachedRadius_; }
  const std::vector<std::string>& Targets() const { return targets_; }  // ids

  /// Grows with the entity's scale.
  Fixed GetRadius(int32_t level) const override;

  /// Finds the targets of the moment. Without a faction there are none, and nobody is told.
  std::vector<Entity*> RefreshTargets();

  /// Whom the area would find somewhere else. Previews ask this of blueprints, which have no match of their own.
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

#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"

namespace game {

/// Decides whom a unit or turret attacks.
class BaseTargetFinder : public Component, public IComponentDescription, public IObservable, public IViewComponent {
 public:
  struct ComponentStats {
    enum : int32_t { AttackTarget = 1 };
  };

  using TargetList = google::protobuf::RepeatedPtrField<core::Target>;
  virtual const TargetList& Targets() const = 0;
  /// How many updates pass from one search to the next.
  virtual int32_t TargetUpdateInterval() const = 0;
  virtual core::TargetFinderType FactionType() const = 0;

  Entity* CurrentTarget() const;
  /// Empty without a target.
  const std::string& CurrentTargetID() const;

  /// Called by the unit's brain when it wants to know its target, which may then change.
  void Update();

  void Describe(DescriptionWriter* writer) const override;

 protected:
  using Component::Component;
};

/// The finders store the same, each in a message of its own.
template <class Class, class Message>
class TargetFinderOf : public ComponentOf<Class, Message, BaseTargetFinder> {
 public:
  const BaseTargetFinder::TargetList& Targets() const override { return this->Stored().stargets(); }
  int32_t TargetUpdateInterval() const override { return this->Stored().updateinterval(); }
  core::TargetFinderType FactionType() const override { return this->Stored().factiontype(); }
};

class MeleeUnitTargetFinderComponent final
    : public TargetFinderOf<MeleeUnitTargetFinderComponent, core::MeleeUnitTargetFinderComponent> {};

class WallDestroyMeleeUnitTargetFinderComponent final
    : public TargetFinderOf<WallDestroyMeleeUnitTargetFinderComponent,
                            core::WallDestroyMeleeUnitTargetFinderComponent> {};

class RangedUnitTargetFinderComponent final
    : public TargetFinderOf<RangedUnitTargetFinderComponent, core::RangedUnitTargetFinderComponent> {};

class TurretTargetFinderComponent final
    : public TargetFinderOf<TurretTargetFinderComponent, core::TurretTargetFinderComponent> {};

class ProximityTargetFinderComponent final
    : public TargetFinderOf<ProximityTargetFinderComponent, core::ProximityTargetFinderComponent> {};

}  // namespace game

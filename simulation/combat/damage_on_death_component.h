#pragma once

#include "simulation/abilities/capabilities.h"
#include "simulation/combat/damage_component.h"
#include "simulation/match/departure_observer.h"

namespace game {

/// Makes its entity explode when it dies. Adding a second one replaces the first.
class DamageOnDeathComponent final : public ComponentOf<DamageOnDeathComponent, core::DamageOnDeathComponent>,
                                     public DepartureObserver<DamageOnDeathComponent>,
                                     public IComponentDescription,
                                     public IHideableComponent,
                                     public ILevelable,
                                     public IRandomizer,
                                     public IRecordable,
                                     public ISpawner,
                                     public IViewComponent {
 public:
  struct ComponentStats {
    enum : int32_t { PowerPercentage = 1, Piercing = 2, CriticalHitChance = 4, DamageData = 8 };
  };

  // At the component's own level, which it gets from the entity that gave it.
  Fixed PowerPercentage() const;  // of the entity's maximum health
  Fixed ArmorPiercing() const;
  Fixed CriticalHitChance() const;

  void Check(DataCheck* check) const override;
  void Update() override;
  void Dispose() override { SetSceneEntities(nullptr); }

  bool ShouldBeHidden() const override { return Stored().hide(); }
  void Describe(DescriptionWriter* writer) const override;

 private:
  void OnDeparture() override;

  void Load() override { *damageData_.MutableStored() = Stored().sdamagedata(); }
  void CopyRuntime(const DamageOnDeathComponent&) override { Load(); }

  DamageComponent damageData_;  // for the inspector
  bool hasReplacedOlder_ = false;
};

}  // namespace game

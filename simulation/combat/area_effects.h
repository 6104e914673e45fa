// Effects that an area applies to the targets found by its AreaTargetterComponent. The area isn't cleaned up until all
// its effects have finished.
#pragma once

#include <memory>

#include "schemas/weapons.pb.h"
#include "simulation/abilities/timed_components.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/entities/ordered_table.h"
#include "simulation/match/departure_observer.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Damages all current targets, once or several times.
class DamageOnAreaComponent final : public ComponentOf<DamageOnAreaComponent, core::DamageOnAreaComponent>,
                                    public IAtomicBehaviour,
                                    public IComponentDescription,
                                    public IRecordable {
 public:
  struct ComponentStats {
    enum : int32_t { Power = 1, Piercing = 2 };
  };

  /// The time before the first shot, and between shots.
  Fixed Delay() const { return ToFixed(Stored().sdelay()); }

  // At the area's level.
  int32_t Shots() const;  // at least one
  Fixed Power() const;
  Fixed ArmorPiercing() const;

  void Check(DataCheck* check) const override;
  void Update() override;

  void Describe(DescriptionWriter* writer) const override;

 private:
  void Shoot(bool isLast);

  bool isRecorded_ = false;
};

/// Heals all current targets, once.
class HealOnAreaComponent final : public ComponentOf<HealOnAreaComponent, core::HealOnAreaComponent>,
                                  public IAtomicBehaviour,
                                  public IComponentDescription,
                                  public IRecordable {
 public:
  struct ComponentStats {
    enum : int32_t { HealAmount = 1 };
  };

  Fixed Delay() const { return ToFixed(Stored().sdelay()); }
  /// At the area's level.
  Fixed Amount() const;

  void Check(DataCheck* check) const override;
  void Update() override;

  void Describe(DescriptionWriter* writer) const override;

 private:
  void HealTargets();

  bool isRecorded_ = false;
};

/// Adds a copy of a component to each target, once, while the area lasts. The copies can optionally be removed when the
/// target leaves or the area ends.
class AddComponentOnAreaComponent final
    : public ComponentOf<AddComponentOnAreaComponent, core::AddComponentOnAreaComponent, ExpiringComponent>,
      public DepartureObserver<AddComponentOnAreaComponent>,
      public IAtomicBehaviour,
      public IComponentDescription {
 public:
  struct ComponentStats {
    enum : int32_t { Duration = 1, ComponentValue = 2 };
  };

  /// At the area's level.
  Fixed Duration() const override;

  void Check(DataCheck* check) const override;

  void Update() override;
  void Dispose() override;

  void Describe(DescriptionWriter* writer) const override;

 private:
  void ServeTargets();
  Component* AddComponent(Entity* target);
  void TakeBackFromAllBut(const std::vector<Entity*>& targets);
  void OnDeparture() override { Dispose(); }

  OrderedTable<Entity*, Component*> addedComponents_;  // each target, with the copy that it received
};

}  // namespace game

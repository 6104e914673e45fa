// Abilities that give a unit a benefit for the damage that it deals.
#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/abilities/capabilities.h"
#include "simulation/abilities/hit_observer.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"
#include "simulation/units/level_component.h"

namespace game {

class BaseLeechComponent : public Component,
                           public HitObserver,
                           public ILevelable,
                           public IObservable,
                           public IRecordable,
                           public IViewComponent {
 public:
  /// The total damage dealt so far, in health points, including overkill.
  Fixed LeechedAmount() const { return leechedAmount_; }

  void Update() override { FollowHits(Owner()); }
  void Dispose() override { StopFollowingHits(); }

 protected:
  using Component::Component;

  /// Whether damage to this target counts.
  virtual bool Filter(const Entity*) const { return true; }
  /// Called for each impact, with the damage that it dealt.
  virtual void OnLeeched(Fixed) {}

  void CopyBase(const BaseLeechComponent& from);

 private:
  void OnImpact(IDamageDealer* source, const ImpactData& data) override;

  Fixed leechedAmount_;
};

/// Increases the unit's damage in proportion to the damage that it has dealt.
class DamageLeechComponent final
    : public ComponentOf<DamageLeechComponent, core::DamageLeechComponent, BaseLeechComponent>,
      public IDamageModifier {
 public:
  /// The damage bonus per health point leeched.
  Fixed Modifier() const { return LevelComponent::GetValueForLevel(Stored().smodifier(), Level()); }
  Fixed MaxBoost() const { return ToFixed(Stored().smaxboost()); }
  Fixed DamageMultiplier() const { return Fixed::Min(LeechedAmount() * Modifier(), MaxBoost()); }
  Fixed ModifyDamage(Entity*, Fixed damage) const override { return damage * (1 + DamageMultiplier()); }
};

/// Heals the unit by a fraction of the damage that it deals.
class HealthLeechComponent final
    : public ComponentOf<HealthLeechComponent, core::HealthLeechComponent, BaseLeechComponent> {
 public:
  Fixed HealPercentage() const { return LevelComponent::GetValueForLevel(Stored().shealpercentage(), Level()); }

  void Check(DataCheck* check) const override;

 private:
  bool Filter(const Entity* target) const override;
  void OnLeeched(Fixed amount) override;
};

}  // namespace game

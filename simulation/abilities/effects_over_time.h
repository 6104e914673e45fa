// Status effects that damage or heal their unit at regular intervals.
#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/abilities/timed_components.h"
#include "simulation/match/capabilities.h"

namespace game {

/// Ticks when it starts, and then once every GameConfig::EffectOverTimeInterval. Ticks that are still pending when it
/// ends are dropped.
class EffectOverTime : public BaseStatusEffect, public IConfigObserver {
 public:
  void Update() override;

 protected:
  using BaseStatusEffect::BaseStatusEffect;

  virtual Fixed TickDelay() const { return 0; }
  virtual void Tick() = 0;

 private:
  Fixed nextTickTime_;
};

class DamageOverTimeStatusEffect : public EffectOverTime {
 public:
  virtual Fixed DamagePerSecond() const = 0;
  virtual Fixed ArmorPiercing() const = 0;

 protected:
  using EffectOverTime::EffectOverTime;

 private:
  Fixed TickDelay() const final { return Fixed(1) / 10; }
  void Tick() final;
};

class BleedingComponent final
    : public StatusEffectOf<BleedingComponent, core::BleedingComponent, DamageOverTimeStatusEffect>,
      public IComponentDescription {
 public:
  struct ComponentStats {
    enum : int32_t { Duration = 1, DamagePerSecond = 2 };
  };

  Fixed DamagePerSecond() const override {
    return LevelComponent::GetValueForLevel(Stored().sdamagepersecond(), Level());
  }
  Fixed ArmorPiercing() const override { return 1; }
  void Describe(DescriptionWriter* writer) const override;
};

/// Also scales its unit's speed.
class BurningComponent final
    : public StatusEffectOf<BurningComponent, core::BurningComponent, DamageOverTimeStatusEffect>,
      public IComponentDescription,
      public ITimeModifier {
 public:
  struct ComponentStats {
    enum : int32_t { Duration = 1, DamagePerSecond = 2 };
  };

  Fixed DamagePerSecond() const override {
    return LevelComponent::GetValueForLevel(Stored().sdamagepersecond(), Level());
  }
  Fixed ArmorPiercing() const override { return 0; }
  Fixed ModifyTimeScale(Fixed timeScale) const override;
  void Describe(DescriptionWriter* writer) const override;
};

/// Also weakens its unit's armour.
class DecayComponent final : public StatusEffectOf<DecayComponent, core::DecayComponent, DamageOverTimeStatusEffect>,
                             public IArmorModifier,
                             public IComponentDescription {
 public:
  struct ComponentStats {
    enum : int32_t { Duration = 1, ArmorModifier = 2, DamagePerSecond = 4 };
  };

  Fixed ArmorModifier() const { return LevelComponent::GetValueForLevel(Stored().sarmormodifier(), Level()); }
  Fixed DamagePerSecond() const override {
    return LevelComponent::GetValueForLevel(Stored().sdamagepersecond(), Level());
  }
  Fixed ArmorPiercing() const override { return 1; }
  Fixed ModifyArmor(Entity*, Fixed armor) const override { return armor * ArmorModifier(); }
  void Describe(DescriptionWriter* writer) const override;
};

/// Never expires.
class HealthDegenerationComponent final
    : public ComponentOf<HealthDegenerationComponent, core::HealthDegenerationComponent, DamageOverTimeStatusEffect> {
 public:
  Fixed DamagePerSecond() const override {
    return LevelComponent::GetValueForLevel(Stored().sdamagepersecond(), Level());
  }
  Fixed ArmorPiercing() const override { return 1; }
  Fixed Duration() const override { return Fixed::MaxValue; }
  bool ShouldBeHidden() const override { return true; }
};

class RegenerationComponent final
    : public StatusEffectOf<RegenerationComponent, core::RegenerationComponent, EffectOverTime>,
      public IComponentDescription {
 public:
  struct ComponentStats {
    enum : int32_t { Duration = 1, HealPercentagePerSecond = 2 };
  };

  /// As a fraction of the maximum health.
  Fixed HealPercentagePerSecond() const {
    return LevelComponent::GetValueForLevel(Stored().shealpercentagepersecond(), Level());
  }
  void Describe(DescriptionWriter* writer) const override;

 private:
  void Tick() override;
};

}  // namespace game

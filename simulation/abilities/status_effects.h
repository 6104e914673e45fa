#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/abilities/timed_components.h"

namespace game {

/// Stops its unit from acting.
class StunnedComponent final : public StatusEffectOf<StunnedComponent, core::StunnedComponent>,
                               public IComponentDescription {
 public:
  void Describe(DescriptionWriter* writer) const override { DescribeDuration(writer); }
};

/// Slows down everything that its unit does.
class SlowedComponent final : public StatusEffectOf<SlowedComponent, core::SlowedComponent>,
                              public IComponentDescription,
                              public ITimeModifier {
 public:
  struct ComponentStats {
    enum : int32_t { Duration = 1, SpeedScale = 2 };
  };

  Fixed SpeedScale() const { return LevelComponent::GetValueForLevel(Stored().sspeedscale(), Level()); }
  Fixed ModifyTimeScale(Fixed timeScale) const override { return timeScale * SpeedScale(); }
  void Describe(DescriptionWriter* writer) const override;
};

/// Makes its unit treat its own faction as opponents too.
class FrenziedComponent final : public StatusEffectOf<FrenziedComponent, core::FrenziedComponent>,
                                public IComponentDescription {
 public:
  void Describe(DescriptionWriter* writer) const override { DescribeDuration(writer); }
};

/// Makes every hit on its unit critical. Always shown: the message's `hide` field is ignored.
class UnluckyComponent final : public StatusEffectOf<UnluckyComponent, core::UnluckyComponent>,
                               public IComponentDescription {
 public:
  bool ShouldBeHidden() const override { return false; }
  void Describe(DescriptionWriter* writer) const override { DescribeDuration(writer); }
};

/// Reduces the damage that its unit takes.
class DenseComponent final : public StatusEffectOf<DenseComponent, core::DenseComponent>,
                             public IComponentDescription,
                             public ITakenDamageModifier {
 public:
  struct ComponentStats {
    enum : int32_t { Duration = 1, TakenDamageModifier = 2 };
  };

  Fixed TakenDamageModifier() const {
    return LevelComponent::GetValueForLevel(Stored().stakendamagemodifier(), Level());
  }
  Fixed ModifyTakenDamage(Entity*, Fixed damage) const override { return damage * TakenDamageModifier(); }
  void Describe(DescriptionWriter* writer) const override;
};

/// Speeds up everything that its unit does.
class RageComponent final : public StatusEffectOf<RageComponent, core::RageComponent>,
                            public IComponentDescription,
                            public ITimeModifier {
 public:
  struct ComponentStats {
    enum : int32_t { Duration = 1, TimescaleModifier = 2 };
  };

  Fixed Modifier() const { return LevelComponent::GetValueForLevel(Stored().smodifier(), Level()); }
  Fixed ModifyTimeScale(Fixed timeScale) const override { return timeScale * Modifier(); }
  void Describe(DescriptionWriter* writer) const override;
};

/// Kills its unit when it expires.
class TachyonTerminationComponent final
    : public ComponentOf<TachyonTerminationComponent, core::TachyonTerminationComponent, BaseStatusEffect>,
      public IComponentDescription {
 public:
  struct ComponentStats {
    enum : int32_t { KillTime = 1 };
  };

  Fixed KillTime() const { return LevelComponent::GetValueForLevel(Stored().skilltime(), Level()); }
  Fixed Duration() const override { return KillTime(); }
  bool ShouldBeHidden() const override { return false; }
  void Describe(DescriptionWriter* writer) const override;

 private:
  void OnExpired() override;
};

}  // namespace game

// Multipliers for a unit's stats.
#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/abilities/component_filter.h"
#include "simulation/abilities/timed_components.h"
#include "simulation/entities/data_check.h"

namespace game {

/// The base of the modifiers, which differ only in the stat that they change.
template <class Class, class Message>
class StatModifierOf : public ComponentOf<Class, Message, BaseStatModifier> {
 public:
  Fixed Modifier() const { return LevelComponent::GetValueForLevel(this->Stored().smodifier(), this->Level()); }
  Fixed Duration() const override {
    const Message& stored = this->Stored();
    return stored.limitedtime() ? LevelComponent::GetValueForLevel(stored.sduration(), this->Level()) : Fixed::MaxValue;
  }
  bool ShouldBeHidden() const override { return this->Stored().hide(); }

  void Check(DataCheck* check) const override {
    if constexpr (requires(const Message& stored) { stored.scomponentfilter(); }) {
      check->AdviseTypeName("sComponentFilter", this->Stored().scomponentfilter());
    }
  }

 protected:
  /// Applies the modifier if the other entity in the hit passes the component filter.
  Fixed Modify(const Entity* other, Fixed value) const {
    return PassesComponentFilter(other, this->Stored().scomponentfilter()) ? value * Modifier() : value;
  }
};

class ArmorModifierComponent final : public StatModifierOf<ArmorModifierComponent, core::ArmorModifierComponent>,
                                     public IArmorModifier {
 public:
  Fixed ModifyArmor(Entity* source, Fixed armor) const override { return Modify(source, armor); }
};

class ArmorPiercingModifierComponent final
    : public StatModifierOf<ArmorPiercingModifierComponent, core::ArmorPiercingModifierComponent>,
      public IArmorPiercingModifier {
 public:
  Fixed ModifyArmorPiercing(Entity* target, Fixed armorPiercing) const override {
    return Modify(target, armorPiercing);
  }
};

class CritChanceModifierComponent final
    : public StatModifierOf<CritChanceModifierComponent, core::CritChanceModifierComponent>,
      public ICritChanceModifier {
 public:
  Fixed ModifyCritChance(Entity* target, Fixed critChance) const override { return Modify(target, critChance); }
};

class DamageModifierComponent final : public StatModifierOf<DamageModifierComponent, core::DamageModifierComponent>,
                                      public IDamageModifier {
 public:
  Fixed ModifyDamage(Entity* target, Fixed damage) const override { return Modify(target, damage); }
};

class TakenDamageModifierComponent final
    : public StatModifierOf<TakenDamageModifierComponent, core::TakenDamageModifierComponent>,
      public ITakenDamageModifier {
 public:
  Fixed ModifyTakenDamage(Entity* source, Fixed damage) const override { return Modify(source, damage); }
};

class TimeModifierComponent final : public StatModifierOf<TimeModifierComponent, core::TimeModifierComponent>,
                                    public ITimeModifier {
 public:
  Fixed ModifyTimeScale(Fixed timeScale) const override { return timeScale * Modifier(); }
};

}  // namespace game

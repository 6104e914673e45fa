#pragma once

#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

/// A weapon that deals damage. Stats are for the owner's level, without modifiers.
class IAttacker {
 public:
  virtual Fixed DamagePerSecond() const = 0;
  virtual Fixed ArmorPiercing() const = 0;
};

/// The base of the weapons that deal damage, with the fields that their messages share.
template <class Class, class Message>
class AttackerOf : public ComponentOf<Class, Message>, public IAttacker, public IDamageDealer {
 public:
  Fixed DamagePerSecond() const override { return GetValueForLevel(this->Owner(), this->Stored().sdamagepersecond()); }
  Fixed ArmorPiercing() const override { return GetValueForLevel(this->Owner(), this->Stored().sarmorpiercing()); }
  /// For melee and ranged units, this is the chance per second of attack duration.
  Fixed CriticalHitChance() const { return GetValueForLevel(this->Owner(), this->Stored().scriticalhitchance()); }

 protected:
  /// A handler that forwards the impacts of explosions and projectiles as the attacker's own.
  template <class Source>
  void ReportImpact(Source*, const ImpactData& data) {
    this->Impact.Raise(this, data);
  }
};

}  // namespace game

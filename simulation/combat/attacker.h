#pragma once

#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

/// What game data calls a weapon that hurts.
class IAttacker {};

/// The base of the weapons that hurt: what their messages have in common. The stats are those of the owner's level,
/// without modifiers.
template <class Class, class Message>
class AttackerOf : public ComponentOf<Class, Message>, public IAttacker, public IDamageDealer {
 public:
  Fixed DamagePerSecond() const { return GetValueForLevel(this->Owner(), this->Stored().sdamagepersecond()); }
  Fixed ArmorPiercing() const { return GetValueForLevel(this->Owner(), this->Stored().sarmorpiercing()); }
  /// For melee and ranged units it is the chance for each second of an attack.
  Fixed CriticalHitChance() const { return GetValueForLevel(this->Owner(), this->Stored().scriticalhitchance()); }

 protected:
  /// Handles the impacts of explosions and projectiles: they count as those of the attacker.
  template <class Source>
  void ReportImpact(Source*, const ImpactData& data) {
    this->Impact.Raise(this, data);
  }
};

}  // namespace game

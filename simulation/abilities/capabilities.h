// Interfaces for effects, modifiers and other components that units give to each other.
#pragma once

#include "simulation/math/fixed.h"

namespace game {

class Entity;

/// A component with its own level, taken from the unit that gave it.
class ILevelable {
 public:
  int32_t Level() const { return level_; }
  void SetLevel(int32_t level) { level_ = level; }

 private:
  int32_t level_ = 0;
};

/// Receives the entity that gave the component. May be null.
class ISourceEntityObserver {
 public:
  Entity* SourceEntity() const { return sourceEntity_; }
  virtual void SetSourceEntity(Entity* source) { sourceEntity_ = source; }

 private:
  Entity* sourceEntity_ = nullptr;
};

/// A component that can ask the view not to show it.
class IHideableComponent {
 public:
  virtual bool ShouldBeHidden() const = 0;
};

class IProgressComponent {
 public:
  /// From 0 to 1.
  virtual Fixed GetProgress(Fixed currentTime) const = 0;
};

// Modifiers are applied in the order of the entity's components. `source` or `target` is the other entity in the hit.

class IArmorModifier {
 public:
  virtual Fixed ModifyArmor(Entity* source, Fixed armor) const = 0;
};
class IArmorPiercingModifier {
 public:
  virtual Fixed ModifyArmorPiercing(Entity* target, Fixed armorPiercing) const = 0;
};
class ICritChanceModifier {
 public:
  virtual Fixed ModifyCritChance(Entity* target, Fixed critChance) const = 0;
};
class IDamageModifier {
 public:
  virtual Fixed ModifyDamage(Entity* target, Fixed damage) const = 0;
};
class ITakenDamageModifier {
 public:
  virtual Fixed ModifyTakenDamage(Entity* source, Fixed damage) const = 0;
};
class ITimeModifier {
 public:
  virtual Fixed ModifyTimeScale(Fixed timeScale) const = 0;
};

}  // namespace game

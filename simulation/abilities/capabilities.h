// What effects, modifiers and other components that units hand to each other have in common.
#pragma once

#include "simulation/math/fixed.h"

namespace game {

class Entity;

/// Has a level of its own, that of the unit from which it comes.
class ILevelable {
 public:
  int32_t Level() const { return level_; }
  void SetLevel(int32_t level) { level_ = level; }

 private:
  int32_t level_ = 0;
};

/// Knows the entity from which it comes, or none.
class ISourceEntityObserver {
 public:
  Entity* SourceEntity() const { return sourceEntity_; }
  virtual void SetSourceEntity(Entity* source) { sourceEntity_ = source; }

 private:
  Entity* sourceEntity_ = nullptr;
};

/// May be left out by the view.
class IHideableComponent {
 public:
  virtual bool ShouldBeHidden() const = 0;
};

class IProgressComponent {
 public:
  /// From 0 to 1.
  virtual Fixed GetProgress(Fixed currentTime) const = 0;
};

// Modifiers change a value in the order of the entity's components. Where there is another side to a hit, they get it.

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

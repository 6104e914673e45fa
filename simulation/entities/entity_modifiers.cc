// Each function applies an entity's modifiers to a stat, in component order.
#include "simulation/abilities/capabilities.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

Fixed GetModifiedArmor(const Entity* defender, Entity* source, Fixed armor) {
  for (const auto* modifier : defender->GetComponents<IArmorModifier>()) armor = modifier->ModifyArmor(source, armor);
  return armor;
}

Fixed GetModifiedArmorPiercing(const Entity* attacker, Entity* target, Fixed armorPiercing) {
  for (const auto* modifier : attacker->GetComponents<IArmorPiercingModifier>()) {
    armorPiercing = modifier->ModifyArmorPiercing(target, armorPiercing);
  }
  return armorPiercing;
}

Fixed GetModifiedCritChance(const Entity* attacker, Entity* target, Fixed critChance) {
  for (const auto* modifier : attacker->GetComponents<ICritChanceModifier>()) {
    critChance = modifier->ModifyCritChance(target, critChance);
  }
  return critChance;
}

Fixed GetModifiedDamage(const Entity* attacker, Entity* target, Fixed damage) {
  for (const auto* modifier : attacker->GetComponents<IDamageModifier>()) {
    damage = modifier->ModifyDamage(target, damage);
  }
  return damage;
}

Fixed GetModifiedTakenDamage(const Entity* defender, Entity* source, Fixed damage) {
  for (const auto* modifier : defender->GetComponents<ITakenDamageModifier>()) {
    damage = modifier->ModifyTakenDamage(source, damage);
  }
  return damage;
}

Fixed GetTimeScale(const Entity* entity) {
  Fixed timeScale = 1;
  for (const auto* modifier : entity->GetComponents<ITimeModifier>()) timeScale = modifier->ModifyTimeScale(timeScale);
  return timeScale;
}

}  // namespace game

#pragma once

namespace game {

// Each folder registers its component classes in its own file, so that changing one class doesn't recompile them all.
void RegisterEntityComponents();
void RegisterPhysicsComponents();
void RegisterMatchComponents();
void RegisterUnitComponents();
void RegisterCombatComponents();
void RegisterNavigationComponents();
void RegisterAbilityComponents();
void RegisterSiegeComponents();

}  // namespace game

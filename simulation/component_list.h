#pragma once

namespace game {

// Each folder registers its component classes in its own list, so that a change of one doesn't compile all of them
// again.
void RegisterEntityComponents();
void RegisterPhysicsComponents();
void RegisterMatchComponents();
void RegisterUnitComponents();
void RegisterCombatComponents();
void RegisterNavigationComponents();
void RegisterAbilityComponents();
void RegisterSiegeComponents();

}  // namespace game

/*
 * Enters the navigation components in the component registry, one call for each concrete type.
 * Registration happens when the function is called and not through static initialisers, so it
 * doesn't depend on the order in which those run.
 */
#include "simulation/component_list.h"

#include "simulation/entities/component_registry.h"
#include "simulation/navigation/activation_delay_component.h"
#include "simulation/navigation/brain_components.h"
#include "simulation/navigation/flock_member_component.h"
#include "simulation/navigation/jump_component.h"
#include "simulation/navigation/navigation_agent_component.h"
#include "simulation/navigation/navigation_blocker_component.h"
#include "simulation/navigation/target_components.h"
#include "simulation/navigation/target_finder_components.h"

namespace game {

// BaseBrainComponent has no entry because it is abstract. UnitBrainComponent and
// TriggerBrainComponent, which derive from it, are registered instead; a further kind of brain
// component would need its own line.
void RegisterNavigationComponents() {
  RegisterComponent<NavigationAgentComponent>();
  RegisterComponent<NavigationBlockerComponent>();
  RegisterComponent<JumpComponent>();
  RegisterComponent<FlockMemberComponent>();
  RegisterComponent<UnitBrainComponent>();
  RegisterComponent<TriggerBrainComponent>();
  RegisterComponent<ActivationDelayComponent>();
  RegisterComponent<TauntComponent>();
  RegisterComponent<NonTargetableComponent>();
  RegisterComponent<MeleeUnitTargetFinderComponent>();
  RegisterComponent<WallDestroyMeleeUnitTargetFinderComponent>();
  RegisterComponent<RangedUnitTargetFinderComponent>();
  RegisterComponent<TurretTargetFinderComponent>();
  RegisterComponent<ProximityTargetFinderComponent>();
}

}  // namespace game
